import type { Application } from "../runtime/application";
import type { Sandbox } from "../runtime/sandbox";
import { getActiveView } from "../runtime/screens";
import type { Content } from "./ui/dialogs/template";
import { WaitDialog, type WaitOptions } from "./ui/dialogs/waitDialog";

declare module "../runtime/sandbox" {
  interface Sandbox {
    uiInterface: UiInterface;
  }
}

const whiteTheme = "SetUpSpinner";

/** The app's one spinner: a wait dialog over the whole screen while a long operation runs. */
class UiInterface {
  /** While set, hiding and finishing do nothing: one spinner stays for an operation of several steps. */
  holdSpinner = false;
  /** From opening until it is hidden or finished, also when a dialog kept it from showing. */
  #spinner: WaitDialog | undefined;
  #autoClose: number | undefined;
  #isBlocked = false;
  #sandbox: Sandbox | undefined;

  initialize(app: Application): void {
    this.#sandbox = app.sandbox;
    app.sandbox.uiInterface = this;
  }

  /** Opens nothing while a spinner is up. */
  showSpinner(title: Content = "", options: WaitOptions = {}): this {
    if (this.#spinner || this.#isBlocked || this.#sandbox?.connectivity?.inErrorState) return this;
    const classes = isOnWhiteScreen() ? { ...options.classes, main: whiteTheme } : options.classes;
    this.#autoClose = options.autoClose;
    this.#spinner = new WaitDialog({ title, ...options, ...(classes ? { classes } : {}) });
    this.#spinner.open();
    return this;
  }

  showWhiteThemeSpinner(title: Content = "", classes: WaitOptions["classes"] = {}): this {
    return this.showSpinner(title, { classes: { main: whiteTheme, ...classes } });
  }

  /** Another text on the spinner that is up; without one nothing happens. */
  renameSpinner(title: Content): void {
    this.#spinner?.updateOptions({ title });
  }

  /** A spinner opened with `autoClose` yields only to force. */
  hideSpinner(force = false): void {
    if (this.holdSpinner || !this.#spinner || (this.#autoClose && !force)) return;
    const spinner = this.#spinner;
    this.#spinner = undefined;
    spinner.clear();
  }

  forceHideSpinner(): void {
    this.holdSpinner = false;
    this.hideSpinner();
  }

  /** A check mark in place of the circle, and the new title. The finished spinner closes itself after `autoClose`. */
  finishSpinner(title: Content = "", options: WaitOptions = {}): void {
    if (this.holdSpinner) return;
    this.#spinner?.finish({ ...(title ? { title } : {}), ...options });
    this.#spinner = undefined;
  }

  blockSpinner(): this {
    this.#isBlocked = true;
    return this;
  }

  unblockSpinner(): this {
    this.#isBlocked = false;
    return this;
  }
}

/** A dark flash would be a shock on the white screens of the setup. */
function isOnWhiteScreen(): boolean {
  const { path, view } = getActiveView() ?? {};
  if (!path || !view) return false;
  return (
    path.includes("vantrel_nodes_setup") ||
    view.el.querySelector(".threeRowLayout.dark, .whiteTheme") !== null
  );
}

export type { UiInterface };

/** Made with its module, so that start-up can use it before there is a sandbox. */
export const uiInterface = new UiInterface();
