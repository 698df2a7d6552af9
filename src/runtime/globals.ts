/**
 * The globals that the native shell, its iOS host or a browser test sets or calls. Whatever only the app itself
 * reads is an ordinary export.
 */

export interface NativeShell {
  /** The plugins that this shell has. */
  services: readonly string[];
  /** Missing where the shell lacks the app-version plugin. */
  appVersion?: { version: string; build: string } | undefined;
  /** One call to a native plugin: answered once through one of the two callbacks, or often for a subscription. */
  exec(
    onSuccess: (answer: unknown) => void,
    onFailure: (error: unknown) => void,
    service: string,
    action: string,
    args: readonly unknown[],
  ): void;
}

/** The shell's device-information record. */
export interface ShellDevice {
  /** "Android", "iOS" or "amazon-fireos" */
  platform: string;
  version: string;
  /** Of an Apple phone an identifier, such as "iPhone14,5" */
  model?: string;
  manufacturer?: string;
  /** The version of the native shell itself */
  shellVersion?: string;
  /** Names this phone for as long as the app is installed. */
  uuid?: string;
}

/** The iOS native host. Every call is one-way. */
export interface HostBridge {
  bindListener(onReceivedEvent: (name: string, fields: Record<string, unknown>) => void): void;
  navigateNativeView(navigation: {
    path: string;
    fromBackButton: boolean;
    options: Record<string, unknown>;
  }): void;
  manageWebview(action: string): void;
  webViewStatusListener(status: string): void;
  receiveWebViewData(message: Record<string, unknown>): void;
  clearWebViewData(what: string): void;
}

declare global {
  interface Window {
    nativeShell?: NativeShell;
    device?: ShellDevice;
    Bridge?: HostBridge | undefined;
    /** Set before the bundle runs: whether the console stays as it is, and nothing is logged. */
    keepLogAsObject?: boolean;
    /** Set before the bundle runs: stopwatch entries in the log. */
    overrideLog?: boolean;
    /** Set before the bundle runs: a debug build. */
    DEBUG?: boolean;
  }
}
