import type { Application } from "../../runtime/application";
import type { Sandbox } from "../../runtime/sandbox";

/**
 * What the error handler asks of other services. Some of them are built later: until a service stands on the
 * sandbox, a call to it is silent.
 */
interface Neighbours {
  sendFeedback?: { openEmailForFeedback(): void };
}

let sandbox: (Sandbox & Neighbours) | undefined;

export function useSandbox(app: Application): void {
  sandbox = app.sandbox as Sandbox & Neighbours;
}

export const services = (): Partial<Sandbox & Neighbours> => sandbox ?? {};
