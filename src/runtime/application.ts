import type { Sandbox } from "./sandbox";

/** The running app, as its extensions get it. */
export interface Application {
  /** Extensions put their faces here. */
  sandbox: Sandbox;
}

/** A service that every screen shares. Faces are small; the body of a service comes by `import()` at first use. */
export interface Extension {
  initialize(app: Application): void;
}

/** Installs the extensions in their order: each may use what the earlier ones put on the sandbox. */
export function install(app: Application, extensions: readonly Extension[]): void {
  for (const extension of extensions) extension.initialize(app);
}
