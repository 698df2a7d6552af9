import { html } from "lit-html";
import type { Emitter } from "../../../runtime/emitter";
import type { Sandbox } from "../../../runtime/sandbox";
import { settings } from "../../../runtime/settings";
import { t } from "../../../runtime/text/translate";
import { showOverHost } from "../../hostScreen";
import { card, closeButton } from "../../ui/dialogs/template";
import { hasNotComeBack, reboot } from "../reboot";

/**
 * A failure that only a restart can mend; no request of the app counts as one at present. `FATALERRORRESPONSE` follows
 * the restart, and never comes if the user declines it.
 */
export interface FatalError {
  event: Emitter;
  /** How often this error has been shown before */
  hasShownFatalErrorCount: number;
}

const reportName = "defaultConnectivity";

/** Offers a restart of the router; when that did not help before, a way to begin afresh. */
export function showFatalError(sandbox: Sandbox, { event, hasShownFatalErrorCount }: FatalError): void {
  const { connectivity, dialog, mintReport, util } = sandbox;
  const hasRestarted = hasShownFatalErrorCount > 1;

  const dismiss = () => mintReport.logEvent(`Error Dismiss: ${reportName}`);

  async function restart(): Promise<void> {
    mintReport.logEvent("Send Machine: FATAL ERROR: REBOOTING");
    try {
      if (!(await reboot({ sandbox }))) return dismiss();
    } catch (failure) {
      if (hasNotComeBack(failure) && connectivity.getCredentials().loginType === "local") return;
      mintReport.logEvent("Send Machine: FATAL ERROR: DONE");
    }
    event.emit("FATALERRORRESPONSE");
    dismiss();
  }

  function explainReset(): void {
    mintReport.logEvent("Send Machine: FATAL ERROR: NEEDS TO RESET");
    util.inAppBrowser.open(
      `${settings.website}/us/support-article?articleNum=${settings.factoryResetArticle}`,
    );
  }

  new dialog.Alert({
    title: t("Restart Router"),
    message: hasRestarted
      ? t(
          "We're sorry. Restarting the router did not fix the detected issue. Unfortunately, the next step is to factory reset your router. We're very sorry for the inconvenience.",
        )
      : t(
          "We've encountered a problem. Please use the button below to restart your network. Once your network is back online, we'll try to fix the problem for you.",
        ),
    classes: { main: "fatalError nodePopup smallPopup" },
    baseTemplate: (areas) => html`
      ${closeButton()} ${card(areas)}
      <div class="buttons">
        <button class="button primary go">
          ${hasRestarted ? t("Factory reset instructions") : t("Restart Network")}
        </button>
      </div>
    `,
    customEvents: [{ el: ".go", cb: () => (hasRestarted ? explainReset() : void restart()) }],
    cancelCallback: dismiss,
  }).open();
  showOverHost();
  mintReport.logEvent(`Error displayed: ${reportName}`);
}
