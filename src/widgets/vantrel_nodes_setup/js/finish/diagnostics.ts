/*
 * Shows the consent checkbox and, when the user goes on, does the last chores before the next
 * state. The choice lives in the shared setup context, where the last screen reads it. NEXT is
 * held back until the time zone has been looked up, while other events pass straight through.
 */
import { html } from "lit-html";
import diagnostics from "../../../../assets/setup/diagnostics.svg?no-inline";
import { timeZoneModel } from "../../../../extensions/models/routerAdminModel";
import { session } from "../../../../runtime/store";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { splunkMachineLogging } from "../../../../shared/machines/splunkMachineLogging";
import { getLocalTZInfo } from "../../../../shared/sharedFunctions/phoneZone";
import { linked, type Step } from "../../../../shared/stepLayout";
import { pleaseWait } from "../dialogs";
import { SetupPage } from "../setupPage";

/** A router that cannot be asked, or that lacks the phone's zone, keeps its own. */
async function setPhonesTimeZone(): Promise<void> {
  // The supported zones come from the router, so they must be fetched before the phone's zone can
  // be matched with them.
  await timeZoneModel.fetch({ isQuiet: true });
  const zone = getLocalTZInfo(timeZoneModel.get("supportedTimeZones"));
  // The model reports a failure.
  if (zone) timeZoneModel.save(zone).catch(() => {});
}

/** Asks for the consent to diagnostic data. The last screen sends it to the router. */
export class Diagnostics extends SetupPage {
  override events = {
    "change input": (_: Event, input: HTMLElement) => {
      // Written at each change, so the choice survives a visit to the linked texts. Until the
      // first change it stays undefined, which is drawn as ticked.
      this.context.userConsent = (input as HTMLInputElement).checked;
    },
  };

  step(): Step<SetupEvent> {
    return {
      title: t("Help us help you"),
      lines: [
        linked(
          "PRIVACYPLEDGE",
          markup(
            "Automatically send error reports to Vantrel. We won't use any information you submit for purposes other than providing customer care and improving our products. Read our <a>Privacy Pledge</a>",
          ),
        ),
      ],
      picture: diagnostics,
      body: html`
        <div class="card consent">
          <label><input type="checkbox" aria-labelledby="${this.cid}-consent" .checked=${this.context.userConsent ?? true} /></label>
          <p id="${this.cid}-consent">${linked("REPORTCRASHES", markup("Send <a>diagnostic data</a> to Vantrel"))}</p>
        </div>
      `,
      main: ["NEXT", t("Next")],
    };
  }

  override send(event: SetupEvent): void {
    if (event === "NEXT") void this.#goOn();
    else super.send(event);
  }

  async #goOn(): Promise<void> {
    // A failed lookup is swallowed here, so it cannot keep the user on this screen. The save is
    // started but not awaited.
    await this.sandbox.uiInterface.during(pleaseWait(), () => setPhonesTimeZone().catch(() => {}));
    splunkMachineLogging.stopTimer();
    session.clear();
    // Calls the parent's send, as this class's own would catch NEXT again and start over.
    super.send("NEXT");
  }
}
