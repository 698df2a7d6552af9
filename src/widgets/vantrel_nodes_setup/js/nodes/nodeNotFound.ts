/*
 * Lists what to check after a failed search and offers a new one when every box is ticked. A
 * change to a box reads the state of all of them into one flag and redraws, and the flag decides
 * whether the main button is there. The links for a reset and for a call name their events in the
 * markup.
 */
import { html, nothing } from "lit-html";
import { row } from "../../../../partials/row";
import { t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { SetupPage } from "../setupPage";

/** What to check before the phone searches again */
export class NodeNotFound extends SetupPage {
  #isChecked = false;

  override events = {
    "change input": () => {
      // Read anew from the page each time, not counted: one of two boxes gives false, and clearing
      // a box later takes the button away again.
      this.#isChecked = this.$$<HTMLInputElement>("input").every(({ checked }) => checked);
      this.update();
    },
  };

  override beforeRender(): void {
    // Without this, a second showing could offer the search before a box has been ticked.
    this.#isChecked = false;
  }

  step(): Step<SetupEvent> {
    // Each text here becomes a row with its own box, so a text added here is also one more box to
    // tick before the button appears.
    const steps = [
      t("Keep your phone near the router you're setting up."),
      t("Make sure your router's light is solid. Blinking means it's still starting up."),
    ];
    const help = html`
      <h2>${t("Having trouble? We'd love to help!")}</h2>
      <button class="link" data-event="CALL">${t("Give us a call")}</button>
    `;
    return {
      leave: "back",
      title: t("We couldn't find your router"),
      lines: [t("Tap the boxes as you complete these steps.")],
      body: html`
        <div class="card">${steps.map((title) => row({ title, control: html`<input type="checkbox" />` }))}</div>
        <div class="aside">
          <h2>${t("Other reasons a router can't be found")}</h2>
          <p>
            ${t("Your router belongs to an existing network. If you're trying to add it to a new network, factory reset it.")}
          </p>
          <button class="link" data-event="RESETWITHBACK">${t("Show me how")}</button>
          ${this.context.showNotFoundHelp ? help : nothing}
        </div>
      `,
      main: this.#isChecked && ["SCAN", t("Search again")],
    };
  }
}
