import { maskField, maskText } from "../../libs/log/mask";

type Level = "info" | "warn" | "error";

const keptLines = 50;
const kept = new Map<string, string[]>();

/** A function that logs under a key, as "[ setupHelper ] ". `isKept`: what it logs can also be asked for. */
export const setup =
  (key: string, isKept = false) =>
  (level: Level, message: string, ...values: readonly unknown[]): void => {
    console[level](key + message, ...values);
    if (!isKept) return;
    const line = [maskText(message), ...values.map((value) => JSON.stringify(value, maskField))].join(" ");
    kept.set(key, [...(kept.get(key) ?? []), line].slice(-keptLines));
  };

export const getLogKey = (key: string): string => (kept.get(key) ?? []).join("\n");
export const clearLogKey = (key: string): void => void kept.delete(key);
