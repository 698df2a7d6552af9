const ending = <Name extends string>(emit: Name) => ({ emit, always: { target: "idle" } }) as const;

/** The states in which a run ends. They are left at once, so they are never announced and have no view. */
export const finished = ending("finished");
export const error = ending("error");
export const back = ending("back");
