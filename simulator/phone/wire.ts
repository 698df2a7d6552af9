import type { NativeShell, ShellDevice } from "../../src/runtime/globals";

/**
 * What the page and the simulated phone say to each other. The page posts its calls, and the phone takes them in the
 * order in which they were made. Every answer and every event comes back on one stream, so a slow plugin holds up no
 * other.
 *
 *   GET  /__home/phone.js           the in-page script, run before the app's own (`pageScript(phone)`)
 *   POST /__home/exec               a `Calls` record; answered at once with 204
 *   GET  /__home/events?page=<id>   an event stream, each `data:` one `PhoneMessage`
 */
export const paths = {
  script: "/__home/phone.js",
  exec: "/__home/exec",
  events: "/__home/events",
} as const;

/** The app's page with the phone in it. Its script loads beside the app's own ones and runs before them. */
export const withPhone = (page: string): string =>
  page.replace("<script", `<script defer src="${paths.script}"></script><script`);

/** What the in-page script is started with. */
export interface PageSetup {
  /** Names this load of the page. */
  page: string;
  device: ShellDevice;
  appVersion: NativeShell["appVersion"];
  /** The plugins that this phone has. */
  services: readonly string[];
  /** An iPhone with its native host: the page gets a `Bridge`. */
  hasHost: boolean;
  paths: typeof paths;
}

export interface PluginCall {
  /** Counts up within one page. */
  id: number;
  /**
   * A plugin; or "Bridge" for the iPhone's native host; or "Page" for what a page does on the phone's glass:
   * `focus` (a text field has the focus or not), `back`, `closeBrowser`, `ping`.
   */
  service: string;
  action: string;
  args: readonly unknown[];
}

export interface Calls {
  page: string;
  calls: readonly PluginCall[];
}

/** How many calls a page has made, and how many messages it has received */
export interface Traffic {
  page: string;
  calls: number;
  messages: number;
}

export type PhoneMessage =
  /** `more`: the call goes on answering. */
  | { call: number; answer?: unknown; more?: boolean }
  | { call: number; error: unknown }
  /** A document event of the shell (`pause`, `resume`, `backbutton`) or, on an iPhone, of its native host. */
  | { event: string; fields: Record<string, unknown>; from: "shell" | "host" }
  /** The soft keyboard's height in pixels; 0 when it is down. */
  | { keyboard: number }
  /** What lies over the app, such as a web page; empty when it is closed. */
  | { browser: string; fields?: string[]; buttons?: string[] }
  /** The app has been left. */
  | { closed: true };
