import { cache } from "../database";
import { outputOf } from "./wireTypes";

/** Stores a cloud answer in the database under an id, in the shape of a router's answer. */
export const storeModel = (id: string, answer: unknown): Promise<void> =>
  cache.put(id, { output: outputOf(answer) });

/** Stores a list from the cloud: its members by position, under its output key. */
export const storeList = (id: string, outputKey: string, members: unknown[]): Promise<void> =>
  cache.put(id, outputKey ? { [outputKey]: { ...members } } : {});
