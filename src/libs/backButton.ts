/** The back key's commands. Screens and dialogs never call the controller: they raise these document events. */

export interface BackButtonCommand {
  key: string;
  callback?: () => void;
}

declare global {
  interface DocumentEventMap {
    addBackButtonCommand: CustomEvent<BackButtonCommand>;
    removeBackButtonCommand: CustomEvent<{ key: string }>;
    backbutton: Event;
  }
}

export function addBackButtonCommand(key: string, callback?: () => void): void {
  document.dispatchEvent(new CustomEvent("addBackButtonCommand", { detail: { key, callback } }));
}

export function removeBackButtonCommand(key: string): void {
  document.dispatchEvent(new CustomEvent("removeBackButtonCommand", { detail: { key } }));
}

/** What the hardware key does, for the back arrows on screen. */
export function pressBack(): void {
  document.dispatchEvent(new CustomEvent("backbutton", { detail: { key: "back" } }));
}
