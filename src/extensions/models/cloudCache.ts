import { cache } from "../database";
import { outputOf } from "./wireTypes";

interface Stored {
  isCloud: boolean;
  cache?: { id: string } | false;
}

/** Stores a cloud answer in the shape of a router's, for those who look it up in the database by its id. */
export function storeModel({ isCloud, cache: entry }: Stored, answer: unknown): void {
  if (isCloud && entry) cache.put(entry.id, { output: outputOf(answer) });
}

/** Stores a list from the cloud: its members by position, under its output key. */
export function storeList({ isCloud, cache: entry }: Stored, outputKey: string, members: unknown[]): void {
  if (isCloud && entry) cache.put(entry.id, outputKey ? { [outputKey]: { ...members } } : {});
}
