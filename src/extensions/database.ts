import * as v from "valibot";
import type { Application } from "../runtime/application";
import type { Container } from "../runtime/paths";
import { conform, type Schema } from "../runtime/schema";
import { local } from "../runtime/store";
import { Failure } from "../vrex-js/failure";

declare module "../runtime/sandbox" {
  interface Sandbox {
    database: Databases;
    /** For databases of other names. */
    Database: typeof DatabaseInterface;
  }
}

/**
 * JSON values under keys, kept across runs. Nothing stays in memory, so everyone who names the same database
 * sees the same data.
 */
export class DatabaseInterface {
  readonly #name: string;
  /** Used by an operation that names none. */
  readonly #key: string | undefined;

  constructor({ dbName, key }: { dbName: string; key?: string }) {
    this.#name = `db.${dbName}`;
    this.#key = key;
  }

  /** An empty object where there is nothing, or nothing that fits the schema. */
  getSync<T extends object>(schema: Schema<T>, key = this.#key): Partial<T> {
    return conform(schema, this.#read()?.[key ?? ""]) ?? {};
  }

  async get<T>(schema: Schema<T>, key = this.#key): Promise<T | undefined> {
    const values = this.#read();
    if (!values) throw new Failure("missing", { status: 404 });
    return conform(schema, values[key ?? ""]);
  }

  /** Without a key the data goes under the default one, or else each member under its own name. */
  put(data: Container): Promise<void>;
  put(key: string, data: unknown): Promise<void>;
  async put(...args: [Container] | [string, unknown]): Promise<void> {
    const [first, data] = args;
    const key = typeof first === "string" ? first : this.#key;
    const written = key === undefined ? (first as Container) : { [key]: args.length === 1 ? first : data };
    local.set(this.#name, { ...this.#read(), ...written });
  }

  readonly set = this.put;

  async remove(key = this.#key): Promise<void> {
    const { [key ?? ""]: _removed, ...kept } = this.#read() ?? {};
    local.set(this.#name, kept);
  }

  async delete(): Promise<void> {
    local.remove(this.#name);
  }

  #read(): Container | undefined {
    return local.read(this.#name, v.record(v.string(), v.unknown()));
  }
}

/** Keeps what the models say is to be kept of the cloud's answers. */
export const cache = new DatabaseInterface({ dbName: "cache" });

export class Databases {
  readonly cache = cache;
  readonly connectivity = new DatabaseInterface({ dbName: "connectivity" });
  readonly pcSchedules = new DatabaseInterface({ dbName: "pcSchedules" });
  readonly previousPcTemplates = new DatabaseInterface({ dbName: "previousPcTemplates" });

  /** What the next start reads anew goes; what the user made stays. */
  restart(): void {
    this.cache.delete();
    this.connectivity.delete();
  }
}

export const database = {
  initialize(app: Application): void {
    app.sandbox.database = new Databases();
    app.sandbox.Database = DatabaseInterface;
  },
};
