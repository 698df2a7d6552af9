import type { Emitter } from "../../runtime/emitter";

/** A page starts to load, has loaded, or cannot be loaded. `exit`: the window has closed. */
export type BrowserHandle = Emitter<{
  loadstart: [url: string];
  loadstop: [url: string];
  loaderror: [url: string];
  exit: [];
}>;

/** There is one window at a time. The calls about it reject when none is open. */
export interface InAppBrowserPlugin {
  /** `_blank` opens the page over the app, `_system` in the phone's own browser. Gives nothing outside the shell. */
  open(url: string, target: string, options: string): BrowserHandle | undefined;
  /** Runs a script in the loaded page, and gives the value of its last statement. */
  executeScript(code: string): Promise<unknown>;
  insertCSS(code: string): Promise<void>;
  close(): Promise<void>;
  /** Of the site at `url`. Works also after its window has closed. */
  deleteCookies(url: string, names: readonly string[]): Promise<void>;
}
