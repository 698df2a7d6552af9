import type { Application } from "../../runtime/application";
import type { Sandbox } from "../../runtime/sandbox";

/**
 * What the error handler asks of other services. Some of them are built later: until a service stands on the
 * sandbox, a call to it is silent.
 */
interface Neighbours {
  connectivity?: {
    /** A setup runs. */
    readonly isSetup?: boolean;
    readonly isLoggingOut?: boolean;
    failureToCommunicate?(): void;
    openConnectivityPopup?(name: "unexpectedErrorPopup"): void;
    /** Forgets every kept answer of the protocol client. */
    clearCache?(): void;
    /** Without a serial number: what is kept of all routers. */
    deleteRouterCache?(serialNumber?: string): void;
    fixMasterMode?(location: string): Promise<unknown>;
    checkEnvMismatch?(): Promise<{ appEnv: string; gatewayEnvironment: string; match: boolean }>;
  };
  sendFeedback?: { openEmailForFeedback(): void };
}

let sandbox: (Sandbox & Neighbours) | undefined;

export function useSandbox(app: Application): void {
  sandbox = app.sandbox as Sandbox & Neighbours;
}

export const services = (): Partial<Sandbox & Neighbours> => sandbox ?? {};
