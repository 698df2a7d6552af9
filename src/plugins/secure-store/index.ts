import { messageOf } from "../../runtime/failures";
import { inTime, TimedOut } from "../../runtime/inTime";
import { callPlugin, hasPlugin } from "../shell";
import type { SecureStorePlugin } from "./definitions";
import { webSecureStore } from "./web";

export type * from "./definitions";

const service = "SecureStorePlugin";
/** Milliseconds. A slow phone that has just been switched on takes its time to open the key store. */
const longestRead = 8000;

/** Where secrets outlive the app's run. */
export const hasSecureStore = (): boolean => hasPlugin(service);

const shellSecureStore: SecureStorePlugin = {
  async setObject(key, value) {
    try {
      await inTime(callPlugin(service, "setObject", key, value));
      console.log("Object set", key);
      return true;
    } catch (error) {
      return logged("setObject", error, false);
    }
  },
  async getObject(key) {
    try {
      return await inTime(callPlugin<string>(service, "getObject", key), longestRead);
    } catch (error) {
      if (error instanceof TimedOut) throw error;
      return logged("getObject", error, undefined);
    }
  },
  async removeObject(key) {
    try {
      await inTime(callPlugin(service, "removeObject", key));
      console.log("Object removed", key);
    } catch (error) {
      logged("removeObject", error, undefined);
    }
  },
};

function logged<Answer>(action: string, error: unknown, answer: Answer): Answer {
  console.warn(`${service}.${action} failed`, messageOf(error));
  return answer;
}

const store = () => (hasSecureStore() ? shellSecureStore : webSecureStore);

/** Reads that were started early, each kept for its first caller */
const ahead = new Map<string, Promise<string | undefined>>();
/** Changes that the store has not confirmed yet */
const changes = new Set<Promise<unknown>>();

function change<Answer>(key: string, work: Promise<Answer>): Promise<Answer> {
  ahead.delete(key);
  changes.add(work);
  return work.finally(() => changes.delete(work));
}

export const secureStore = {
  /** Asks for what a start needs. The call leaves before the next line runs. */
  async readAhead(...keys: string[]): Promise<void> {
    for (const key of keys) {
      const answer = store().getObject(key);
      // Its reader handles a failure, and there may be none.
      answer.catch(() => {});
      ahead.set(key, answer);
    }
  },
  /** Resolves when all changes are stored, or have failed. */
  async settled(): Promise<void> {
    await Promise.allSettled(changes);
  },
  setObject: (key, value) => change(key, store().setObject(key, value)),
  getObject(key) {
    const answer = ahead.get(key) ?? store().getObject(key);
    ahead.delete(key);
    return answer;
  },
  removeObject: (key) => change(key, store().removeObject(key)),
} satisfies SecureStorePlugin & { readAhead: unknown; settled: unknown };
