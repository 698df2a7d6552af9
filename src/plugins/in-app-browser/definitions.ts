import type { Emitter } from "../../runtime/emitter";

/** `exit`: the user has closed the page. */
export type BrowserHandle = Emitter<{ exit: [] }>;

export interface InAppBrowserPlugin {
  /** `_blank` opens the page over the app, `_system` in the phone's own browser. Gives nothing outside the shell. */
  open(url: string, target: string, options: string): BrowserHandle | undefined;
}
