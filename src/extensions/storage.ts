import { hasSecureStore, secureStore } from "../plugins/secure-store";
import type { Application } from "../runtime/application";
import { reportFailure } from "../runtime/failures";
import { parseJson, type Schema } from "../runtime/schema";
import { local } from "../runtime/store";
import { Failure } from "../vrex-js/failure";

declare module "../runtime/sandbox" {
  interface Sandbox {
    storage: StorageService;
  }
}

/** Records that a browser without a key store may keep in the clear. Any other counts as a secret. */
const plainRecords = new Set([
  ...[
    "eula",
    "categoryBlockingIntroSeen",
    "notificationNativeAlertSeen",
    "motionNotificationNativeAlertSeen",
  ],
  ...["timeSinceLastMotionNotification", "lookupKeyParentNodeOffline"],
  ...["notifications.notificationsStack", "notifications.notificationsPayload"],
]);
const isPlain = (key: string) => plainRecords.has(key) || key.startsWith("optin-");

/**
 * Small records that outlive the app's run, in the phone's key store. Where there is none, secrets live in memory
 * and the other records in web storage.
 */
export class StorageService {
  /** What this run has read from the key store or told it; null for what is removed. The store answers late. */
  readonly #known = new Map<string, string | null>();
  /** Keys for which the key store gave no answer. New values stay in memory, so that the stored ones survive. */
  readonly #unread = new Set<string>();

  /** `expire`: milliseconds for which the record is good. `callback`: the record has been written. */
  set(key: string, value: unknown, expire?: number, callback?: () => void): void {
    const text = JSON.stringify(stamped(value, expire));
    if (usesWebStorage(key)) {
      local.set(key, text);
      callback?.();
    } else {
      this.#known.set(key, text);
      if (this.#unread.has(key)) callback?.();
      else void secureStore.setObject(key, text).then(() => callback?.());
    }
  }

  /** Fails as `missing`, also for a record that does not fit its schema, or as `lost` when the key store is silent. */
  async get<Value>(key: string, schema: Schema<Value>): Promise<Value> {
    const value = this.#parse(key, schema, await this.#read(key));
    if (value === undefined) throw new Failure("missing", { error: "not found" });
    if (isRecord(value) && typeof value.expire === "number" && value.expire < Date.now()) {
      this.remove(key);
      throw new Failure("missing", { error: "expired" });
    }
    return value;
  }

  remove(key: string): void {
    if (usesWebStorage(key)) local.remove(key);
    else {
      this.#known.set(key, null);
      this.#unread.delete(key);
      void secureStore.removeObject(key);
    }
  }

  readonly delete = this.remove;

  /** The next value is meant to replace the stored one, whether or not that could be read. */
  allowOverwrite(key: string): void {
    this.#unread.delete(key);
  }

  async #read(key: string): Promise<string | null> {
    if (usesWebStorage(key)) return local.get(key);
    if (!this.#known.has(key)) {
      const text = await secureStore.getObject(key).catch(() => {
        this.#unread.add(key);
        throw new Failure("lost", { error: "no answer" });
      });
      this.#unread.delete(key);
      // A value written meanwhile is newer.
      if (text && !this.#known.has(key)) this.#known.set(key, text);
    }
    return this.#known.get(key) ?? null;
  }

  #parse<Value>(key: string, schema: Schema<Value>, text: string | null): Value | undefined {
    if (text === null) return undefined;
    const value = parseJson(schema, text);
    if (value === undefined) {
      reportFailure(`stored record "${key}" is broken and was dropped`, "");
      this.remove(key);
    }
    return value;
  }
}

const usesWebStorage = (key: string) => !hasSecureStore() && isPlain(key);

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** A copy with the time of writing. The caller's own record stays as it is, and an older `expire` goes. */
function stamped(value: unknown, expire?: number): unknown {
  if (!isRecord(value)) return value;
  const { expire: _older, ...record } = value;
  const timestamp = Date.now();
  return expire ? { ...record, timestamp, expire: timestamp + expire } : { ...record, timestamp };
}

export const storage = {
  initialize(app: Application): void {
    app.sandbox.storage = new StorageService();
  },
};
