/** How the phone talks to the new node */
export const method = { BT: 0, WIFI: 1 } as const;

/** Whether the parent or a child is being set up */
export const mode = { MASTER: 0, SLAVE: 1 } as const;

/** Whether a resumed setup begins anew or returns to its resume point */
export const stage = { START: 0, RESUME: 1 } as const;
