/** A save whose caller reports the outcome */
export interface RunningSave {
  /** The error handler has shown a message of its own. */
  isReported: boolean;
  /** The phone has lost its network, perhaps through this very save. */
  interrupt(): void;
}

/** While one runs, a lost request starts no connection check: the save first finds out what became of it. */
export const runningSaves = new Set<RunningSave>();

/** The save then looks for the router itself, and no offline screen opens over it. */
export function interruptSaves(): void {
  for (const save of runningSaves) save.interrupt();
}

export function markReported(): void {
  for (const save of runningSaves) save.isReported = true;
}
