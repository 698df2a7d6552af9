import { shown } from "../../runtime/screens";

interface Page {
  readonly isOpen: boolean;
  showFailMsg(message: string): void;
  hideFailMsg(): void;
}

/** Whether the screen that opens now was covered by one about a lost connection. */
export const isBackFromOffline = (): boolean => shown.last.startsWith("vantrel_connectivity");

/**
 * The banner of a failed save, for a screen that is no `SettingsPage`. The loss that fails a save often covers its
 * screen too, so the banner returns with the screen.
 */
export class FailureBanner {
  readonly #page: Page;
  #message = "";

  constructor(page: Page) {
    this.#page = page;
  }

  /** Empty removes it. */
  show(message: string): void {
    this.#message = message;
    if (!message) this.#page.hideFailMsg();
    else if (this.#page.isOpen) this.#page.showFailMsg(message);
  }

  /** Call it at each opening of the screen. */
  restore(): void {
    this.show(isBackFromOffline() ? this.#message : "");
  }
}
