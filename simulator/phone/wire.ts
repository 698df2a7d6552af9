import type { NativeShell, ShellDevice } from "../../src/runtime/globals";

/**
 * What the page and the simulated phone say to each other, on one web socket: the page sends its calls, each a
 * `PluginCall`, and gets every answer and every event as a `PhoneMessage`.
 *
 *   GET  /__home/phone.js       the in-page script, run before the app's own (`pageScript(phone)`)
 *   WS   /__home/phone/<page>
 *   GET  /__home/closed         where the page goes when the app has ended
 */
export const paths = {
  script: "/__home/phone.js",
  phone: "/__home/phone/",
  closed: "/__home/closed",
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
