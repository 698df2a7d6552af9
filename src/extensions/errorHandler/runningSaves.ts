/** A save whose caller reports the outcome. `isReported`: the error handler has shown a message of its own. */
export interface RunningSave {
  isReported: boolean;
}

/** While one runs, a lost request starts no connection check: the save first finds out what became of it. */
export const runningSaves = new Set<RunningSave>();

export function markReported(): void {
  for (const save of runningSaves) save.isReported = true;
}
