/** A recovery that began where a router joins an account goes back there when it is done. */
export const recovery = { isForAssociation: false };
