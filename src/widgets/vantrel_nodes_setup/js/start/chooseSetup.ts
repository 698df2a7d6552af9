/*
 * Draws the question as two options and a link to an explanation, and marks the tapped one through
 * the `data-chosen` attribute. A tap arrives in `send`, which keeps the answer in a private field,
 * redraws so that `step` reads it back, and only then passes it to the machine. A fresh drawing
 * starts with the field empty.
 */
import { html } from "lit-html";
import gateway from "../../../../assets/setup/gateway.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import { option, type Step } from "../../../../shared/stepLayout";
import { withScreenDriven } from "../screenDriven/load";
import { SetupPage } from "../setupPage";

type Event = "SEPARATE" | "SINGLE" | "EXPLAINDIFFERENCE";

/** Asks whether modem and router are two devices or one. */
export class ChooseSetup extends SetupPage<Event> {
  #chosen: Event | undefined;

  step(): Step<Event> {
    return {
      leave: "back",
      title: t("How do you connect to the internet today?"),
      picture: gateway,
      body: html`
        <div class="twoChoices" data-chosen=${this.#chosen ?? ""}>
          ${option("SEPARATE", t("A modem and a router"), t("Two separate devices"))}
          ${option("SINGLE", t("A gateway"), t("Modem and router in one device"))}
        </div>
      `,
      others: [["EXPLAINDIFFERENCE", t("What's the difference?")]],
    };
  }

  override beforeRender(): void {
    this.#chosen = undefined;
  }

  override afterOpen(): void {
    withScreenDriven(this, ({ setupInit }) => setupInit(this.sandbox));
  }

  /** The machine does not wait for the choice's animation. */
  override send(event: Event): void {
    // Must be set before `updateNow`, because `step` reads it while drawing: a tap on SINGLE gives
    // `data-chosen="SINGLE"`.
    this.#chosen = event;
    this.updateNow();
    super.send(event);
  }
}
