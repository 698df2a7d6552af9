/** Back-key commands. Screens and dialogs never call the controller: they dispatch these document events. */

export interface BackButtonCommand {
  key: string;
  callback?: (() => void) | undefined;
  /** A command is removed after it has run, unless this says that its owner is still on screen. */
  isShown?: (() => boolean) | undefined;
}

declare global {
  interface DocumentEventMap {
    addBackButtonCommand: CustomEvent<BackButtonCommand>;
    removeBackButtonCommand: CustomEvent<{ key: string }>;
    /** The phone's back key, or a back arrow on screen. */
    backbutton: Event;
    /** The key's command ran, or there was none. */
    "backbutton:finished": CustomEvent<{ answered: boolean }>;
  }
}

export function addBackButtonCommand(key: string, callback?: () => void, isShown?: () => boolean): void {
  document.dispatchEvent(new CustomEvent("addBackButtonCommand", { detail: { key, callback, isShown } }));
}

export function removeBackButtonCommand(key: string): void {
  document.dispatchEvent(new CustomEvent("removeBackButtonCommand", { detail: { key } }));
}

/** What the hardware key does, for the back arrows on screen. */
export function pressBack(): void {
  document.dispatchEvent(new CustomEvent("backbutton", { detail: { key: "back" } }));
}
