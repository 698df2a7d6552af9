import type { Application } from "../../runtime/application";

/**
 * Small helpers that every screen reaches through its sandbox. Each says in its own file what it adds:
 * `declare module "./utilities" { interface Utilities { keyboard: Keyboard } }`
 */
export interface Utilities {}

declare module "../../runtime/sandbox" {
  interface Sandbox {
    util: Utilities;
  }
}

export function addUtilities({ sandbox }: Application, added: Partial<Utilities>): void {
  sandbox.util = { ...sandbox.util, ...added };
}
