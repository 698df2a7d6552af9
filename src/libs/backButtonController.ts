import type { BackButtonCommand } from "../runtime/backButton";

/**
 * The stack of back commands: the open dialog's answers the back key, else the newest one.
 * It stands before any screen has loaded and knows nothing of them.
 */
class BackButtonController {
  /** In the order of registration. */
  readonly #commands = new Map<string, BackButtonCommand>();
  #suspended = false;

  listen(): void {
    document.addEventListener("addBackButtonCommand", ({ detail }) => this.add(detail));
    document.addEventListener("removeBackButtonCommand", ({ detail }) => this.remove(detail.key));
    document.addEventListener("backbutton", () => this.#answer());
  }

  /** A key that is known already moves to the top and takes the new callback. */
  add(command: BackButtonCommand): void {
    this.#commands.delete(command.key);
    this.#commands.set(command.key, command);
  }

  /** Removes that key; `widget-view-` removes all of that view's, a bare key the same key of every view. */
  remove(key: string): void {
    for (const listed of [...this.#commands.keys()]) {
      const isSame =
        listed === key || (key.endsWith("-") ? listed.startsWith(key) : listed.endsWith(`-${key}`));
      if (isSame) this.#commands.delete(listed);
    }
  }

  /** While a speed check runs, the back key does nothing. */
  suspend(suspended: boolean): void {
    this.#suspended = suspended;
  }

  #answer(): void {
    const dialog = this.#commands.get("openDialog");
    const command = dialog?.callback ? dialog : [...this.#commands.values()].at(-1);
    if (this.#suspended || !command?.callback) {
      console.warn("there are no back button commands.");
      // After every listener of the key: the router sets its back flag in one of them.
      setTimeout(() => finished(false), 0);
      return;
    }
    // One turn later, so that everyone else has heard the key before its effects. A second press in between
    // finds the command used up.
    setTimeout(() => {
      if (this.#commands.get(command.key) !== command) return finished(true);
      this.#commands.delete(command.key);
      try {
        command.callback?.();
      } finally {
        if (command.isShown?.() && !this.#commands.has(command.key)) this.add(command);
        finished(true);
      }
    }, 0);
  }
}

const finished = (answered: boolean) =>
  document.dispatchEvent(new CustomEvent("backbutton:finished", { detail: { answered } }));

export const backButtonController = new BackButtonController();
