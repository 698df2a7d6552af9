import type { Application } from "../runtime/application";
import type { Sandbox } from "../runtime/sandbox";

let sandbox: Sandbox | undefined;

export function useSandbox(app: Application): void {
  sandbox = app.sandbox;
}

/** The services, for code without a sandbox of its own. Until one is installed, a call to it is silent. */
export const services = (): Partial<Sandbox> => sandbox ?? {};
