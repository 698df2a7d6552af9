/*
 * Offers to finish setup or to give it up, and puts a dialog between the second answer and the
 * machine. YES passes straight through `send`, while NO opens the dialog. Its confirm button
 * presses this screen's own YES, and its cancel button sends the NO for good.
 */
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { SetupPage } from "../setupPage";

/** Asks whether a setup that was interrupted is to be completed. */
export class ResumeSetup extends SetupPage {
  step(): Step<SetupEvent> {
    return {
      title: t("Ready to complete setup?"),
      picture: productVars("SET_515").imgProduct,
      main: ["YES", t("Complete setup"), { waits: true }],
      others: [["NO", t("I don't want to continue setup")]],
    };
  }

  override send(event: SetupEvent): void {
    if (event === "NO") this.#askToQuit();
    else super.send(event);
  }

  #askToQuit(): void {
    void this.sandbox.dialog.alert({
      title: t("Quit setup?"),
      message: t("If you choose not to complete setup, your network may not work properly."),
      nodesPopup: true,
      onlyClose: true,
      buttonLabels: { confirm: t("Complete setup"), cancel: t("Quit setup") },
      // Pressing the real button takes the same way as a tap by the user. If it is no longer
      // drawn, nothing happens.
      confirmCallback: () => this.$('[data-event="YES"]')?.click(),
      cancelCallback: () => {
        local.set("rootSpinnerText", t("Logging in..."));
        // `this.send` would open the dialog again, so NO goes to the parent's method.
        super.send("NO");
      },
    });
  }
}
