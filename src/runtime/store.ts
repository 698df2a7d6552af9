import { Emitter } from "./emitter";
import { reportFailure } from "./failures";
import { parseJson, type Schema } from "./schema";

/** One change of web storage, as the iOS host mirrors it. */
export interface StoreChange {
  store: "local" | "session";
  /** null: the whole store was emptied */
  key: string | null;
  /** null: the key was removed */
  value: string | null;
}

/** Emitted just before a change is made, except for changes that came from the host. */
export const storeChanges = new Emitter<{ change: [StoreChange] }>();

interface WriteOptions {
  /** The change came from the host, or is to be kept from it. */
  fromBridge?: boolean;
}

/**
 * All access to the web view's storage goes through here. If storage is disabled or full, values are held in memory
 * for the run.
 */
class WebStore {
  readonly #name: StoreChange["store"];
  readonly #open: () => Storage;
  readonly #memory = new Map<string, string>();
  /** The page is about to be loaded again. What is stored is for the next one, so this one can remove nothing. */
  isForNextPage = false;

  constructor(name: StoreChange["store"], open: () => Storage) {
    this.#name = name;
    this.#open = open;
  }

  get(key: string): string | null {
    return this.#memory.get(key) ?? this.#try((storage) => storage.getItem(key), null);
  }

  /** Writes a text; any other value is written as its JSON text. An unchanged value is not written again. */
  set(key: string, value: unknown, options: WriteOptions = {}): void {
    const text = typeof value === "string" ? value : (JSON.stringify(value) ?? "");
    if (text !== "" && this.get(key) === text) return;
    this.#announce(key, text, options);
    const written = this.#try((storage) => {
      storage.setItem(key, text);
      return true;
    }, false);
    if (written) this.#memory.delete(key);
    else this.#memory.set(key, text);
  }

  remove(key: string, options: WriteOptions = {}): void {
    if (this.isForNextPage) return;
    this.#announce(key, null, options);
    this.#memory.delete(key);
    this.#try((storage) => storage.removeItem(key), undefined);
  }

  clear(options: WriteOptions = {}): void {
    if (this.isForNextPage) return;
    this.#announce(null, null, options);
    this.#memory.clear();
    this.#try((storage) => storage.clear(), undefined);
  }

  /** False for a value that lives in memory alone. */
  isLasting(key: string): boolean {
    return !this.#memory.has(key);
  }

  /** All that is stored, for the log that a user sends. */
  entries(): Record<string, string> {
    const stored = this.#try((storage) => Object.entries<string>(storage), []);
    return Object.fromEntries([...stored, ...this.#memory]);
  }

  /** The stored JSON value. One that does not fit its schema counts as absent and is dropped. */
  read<Value>(key: string, schema: Schema<Value>): Value | undefined {
    const text = this.get(key);
    if (text === null) return undefined;
    const value = parseJson(schema, text);
    if (value === undefined) {
      reportFailure(`stored value of "${key}" is broken and was dropped`, "");
      this.remove(key);
    }
    return value;
  }

  #announce(key: string | null, value: string | null, { fromBridge }: WriteOptions): void {
    if (!fromBridge) storeChanges.emit("change", { store: this.#name, key, value });
  }

  #try<T>(use: (storage: Storage) => T, otherwise: T): T {
    try {
      return use(this.#open());
    } catch (error) {
      reportFailure(`web storage "${this.#name}" refused`, error);
      return otherwise;
    }
  }
}

/** Outlives the app's run. */
export const local = new WebStore("local", () => window.localStorage);
/** Outlives a restart within the app, not the end of its process. */
export const session = new WebStore("session", () => window.sessionStorage);
