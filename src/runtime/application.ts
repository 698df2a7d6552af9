import type { Sandbox } from "./sandbox";

/** The running app, as its extensions get it. */
export interface Application {
  /** Extensions add their services here. */
  sandbox: Sandbox;
}

/** A service that every screen shares. It installs a small facade; the rest loads by `import()` at first use. */
export interface Extension {
  initialize(app: Application): void;
}

/** Installs the extensions in their order: each may use what the earlier ones put on the sandbox. */
export function install(app: Application, extensions: readonly Extension[]): void {
  for (const extension of extensions) extension.initialize(app);
}
