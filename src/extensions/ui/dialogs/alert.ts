import {
  type StatusBarScreen,
  type StatusBarSettings,
  startVideoListeners,
  updateIOSStatusBar,
} from "../../views/statusBarAndVideo";
import { Dialog, type DialogOptions } from "./dialog";
import { type Kind, kinds } from "./kinds";

export interface AlertOptions extends DialogOptions {
  /** Its element is shown in place of the message. */
  view?: StatusBarScreen & { readonly el: HTMLElement };
  /** With a view: the status bar while the dialog is open. */
  statusBarSettings?: StatusBarSettings;
}

/** A message that the user answers, or one that closes itself. */
export class Alert<Options extends AlertOptions = AlertOptions> extends Dialog<Options> {
  protected readonly kind: Kind = kinds.Alert;
  #stopVideo: (() => void) | undefined;

  protected override afterOpen(): void {
    super.afterOpen();
    const { view, statusBarSettings } = this.options;
    if (view && statusBarSettings) updateIOSStatusBar(view, statusBarSettings);
    const video = this.$template?.querySelector("video");
    if (video) this.#stopVideo = startVideoListeners(video);
  }

  protected override afterEnd(): void {
    const { view, statusBarSettings } = this.options;
    if (view && statusBarSettings) updateIOSStatusBar(view);
    this.#stopVideo?.();
  }
}
