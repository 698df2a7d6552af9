/** The latest firmware operation of this run. Set by each update, and included in the logs that the user sends. */
const latest = { name: "", isRunning: false, hasFailed: false, logs: [] as string[] };

export function beginOperation(name: string): void {
  Object.assign(latest, { name, isRunning: true, hasFailed: false, logs: [] });
}

export const logOperation = (line: string): void => void latest.logs.push(line);

export function failOperation(): void {
  latest.hasFailed = true;
}

export function endOperation(): void {
  latest.isRunning = false;
}

export const getOpInProgress = (): string | false => latest.isRunning && latest.name;
export const getLastOpPerformed = (): string | false => latest.name || false;
export const isLastOpFailed = (): boolean => latest.hasFailed;
export const getLatestCombinedLogs = (): string => latest.logs.join("\n");
