import type { Application } from "../../runtime/application";
import { addUtilities } from "./utilities";

declare module "./utilities" {
  interface Utilities {
    shared: typeof shared;
  }
}

/** A random id (RFC 4122, version 4). The web view offers its own only on pages that it counts as secure. */
export function generateUUID(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
}

let session: string | undefined;

/** Names this run of the app; a new one begins with every sign-in. */
export function sessionId(): string {
  session ??= generateUUID();
  return session;
}

let networkId: string | 0 = 0;

/** The phone's present network connection. Requests carry its id, which is 0 until the first check. */
export const network = {
  get id(): string | 0 {
    return networkId;
  },
  /** The phone has moved to another network. */
  setId(): void {
    networkId = generateUUID();
  },
};

const shared = {
  generateUUID,
  setSession(): void {
    session = undefined;
  },
};

export const sharedUtilities = {
  initialize: (app: Application): void => addUtilities(app, { shared }),
};
