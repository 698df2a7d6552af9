import * as v from "valibot";
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { Sandbox } from "../../runtime/sandbox";
import type { Infer } from "../../runtime/schema";
import { local } from "../../runtime/store";

/** How the user signed in, and everything needed to reach and open the router in use. */
export const UserCredentials = v.partial(
  v.object({
    loginType: v.picklist(["local", "cloud", ""]),
    /** The router's password; sent only to that router. */
    adminPassword: v.string(),
    /** Of the router in use */
    serialNumber: v.string(),
    /** Its network in the cloud */
    networkId: v.string(),
    token: v.string(),
    refresh_token: v.string(),
    /** As the cloud gives it */
    expires_in: v.unknown(),
    /** When the token came, in milliseconds */
    tokenTimestamp: v.number(),
    clientId: v.string(),
    /** Of the cloud account */
    username: v.string(),
    password: v.string(),
    routerFriendlyName: v.string(),
    /** The iPhone's host has checked them. */
    fromNative: v.boolean(),
    /** When they were last written */
    timestamp: v.number(),
  }),
);
export type UserCredentials = Infer<typeof UserCredentials>;

const key = "usercredentials";
/** The sign-in from before a setup, which signs in to the new node */
const originalKey = "originalCredentials";
const secrets = ["adminPassword", "password", "token", "refresh_token"] as const;

/** A copy for the log, with the secrets masked. */
export function masked(credentials: UserCredentials): UserCredentials {
  const hidden = secrets.filter((name) => credentials[name]).map((name) => [name, "xxx"]);
  return { ...credentials, ...Object.fromEntries(hidden) };
}

/** What the iPhone's host sends when it has signed in anew: fields of the event itself */
export type HostCredentials = Pick<UserCredentials, "token" | "refresh_token" | "username" | "password">;

/**
 * The one record of the sign-in, stored only in the phone's secure store. Callers get the record itself, not a
 * copy, so they see each change at once.
 */
export class CredentialStore {
  readonly #sandbox: Sandbox;
  readonly record: UserCredentials = {};
  #isClosed = false;

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox;
  }

  /** Resolves once they are stored. A field given as undefined is removed. */
  async merge(fields: UserCredentials = {}): Promise<void> {
    const { serialNumber } = this.record;
    // The admin password belongs to its serial number, and does not pass to the next one.
    if (serialNumber && "serialNumber" in fields && fields.serialNumber !== serialNumber) {
      delete this.record.adminPassword;
    }
    // A new sign-in replaces the stored one, also one that the key store did not hand out.
    if (fields.loginType) this.#sandbox.storage.allowOverwrite(key);
    Object.assign(this.record, fields);
    await this.#write();
    this.#sandbox.nativeCommunicationsManager.sendToNative("updateCredentials");
  }

  /** Nothing of the sign-in before stays. */
  async replace(credentials: UserCredentials): Promise<void> {
    const isOtherRouter = credentials.serialNumber !== this.record.serialNumber;
    this.clear();
    if (isOtherRouter) vrex.cache.clear();
    await this.merge(credentials);
  }

  /** Keeps the sign-in while a setup uses another. What an interrupted setup has kept already is older, and stays. */
  async setAside(): Promise<void> {
    const { storage } = this.#sandbox;
    const credentials = { ...this.record };
    this.remove("adminPassword");
    const kept = await storage.get(originalKey, UserCredentials).catch(() => undefined);
    if (!kept) storage.set(originalKey, credentials);
  }

  /** Gives back the sign-in that was set aside. Tells whether there was one. */
  async restore(): Promise<boolean> {
    const kept = await this.#sandbox.storage.get(originalKey, UserCredentials).catch(() => undefined);
    if (!kept) return false;
    await this.replace(kept);
    this.dropOriginal();
    return true;
  }

  /** A newer sign-in has taken its place. */
  dropOriginal(): void {
    this.#sandbox.storage.remove(originalKey);
  }

  takeFromHost({ token, refresh_token, username, password }: HostCredentials): void {
    const fields = { token, refresh_token, username, password };
    console.log("SetCredentialsFromNative cloudLogin", masked(fields));
    Object.assign(this.record, fields, { tokenTimestamp: Date.now() });
    void this.#write();
  }

  remove(name: keyof UserCredentials): void {
    delete this.record[name];
    void this.#write();
  }

  async load(): Promise<UserCredentials | undefined> {
    const { storage } = this.#sandbox;
    // An older version of the app kept them in the clear.
    const stored = await storage.get(key, UserCredentials).catch(() => local.read(key, UserCredentials));
    if (!stored) return undefined;
    this.#empty();
    Object.assign(this.record, stored);
    if (local.get(key) !== null) void this.#write();
    return this.record;
  }

  /** Removes the stored record and ignores later writes. The record in memory stays usable until `clear`. */
  close(): void {
    this.#isClosed = true;
    this.#sandbox.storage.remove(key);
    local.remove(key);
  }

  clear(): void {
    this.close();
    this.#empty();
    this.#isClosed = false;
  }

  #empty(): void {
    for (const name of Object.keys(this.record)) delete this.record[name as keyof UserCredentials];
  }

  #write(): Promise<void> {
    if (this.#isClosed) return Promise.resolve();
    this.record.timestamp = Date.now();
    return new Promise((resolve) => {
      this.#sandbox.storage.set(key, this.record, undefined, () => {
        if (local.get(key) !== null) local.remove(key);
        resolve();
      });
    });
  }
}
