import type { Application } from "../../../runtime/application";
import { Alert } from "./alert";
import type { DialogOptions } from "./dialog";
import { lazyDialog } from "./lazyDialog";
import { Progress } from "./progress";
import { WaitDialog } from "./waitDialog";

/** Every kind of dialog. Make one with its options and open it: `new sandbox.dialog.Alert({ title }).open()`. */
export const dialog = {
  /** Asks, and answers true for the confirm button, false for every other end. */
  alert: (options: DialogOptions): Promise<boolean> => new Alert(options).ask(),
  Alert,
  Progress,
  Wait: WaitDialog,
  Timer: lazyDialog(async () => (await import("./timer")).Timer),
  Share: lazyDialog(async () => (await import("./share")).Share),
  Popup: lazyDialog(async () => (await import("./popup")).Popup),
  Modal: lazyDialog(async () => (await import("./modal")).Modal),
  Homekit: lazyDialog(async () => (await import("./homekit")).Homekit),
  ButtonsSheet: lazyDialog(async () => (await import("./buttonsSheet")).ButtonsSheet),
  Feedback: lazyDialog(async () => (await import("./feedback")).Feedback),
};

declare module "../../../runtime/sandbox" {
  interface Sandbox {
    dialog: typeof dialog;
  }
}

export const dialogs = {
  initialize(app: Application): void {
    app.sandbox.dialog = dialog;
  },
};
