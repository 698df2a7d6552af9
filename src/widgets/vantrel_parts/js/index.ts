import "../css/parts.css";
import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import { ProgressBar } from "../../../shared/progressBar";
import { type Hardship, hardships, named, say, toggle } from "./hardships";
import { openings } from "./openings";
import { samples } from "./samples";

const switches: Record<Hardship, string> = {
  isRightToLeft: "Right to left",
  isLong: "Texts 40 % longer",
  isHostile: "Hostile names",
};

const heralds = {
  "Node is back": () => globalEvent.emit("heralds:successNodeBackOnline", { friendlyName: named("Kitchen") }),
  "Node removed": () => globalEvent.emit("heralds:successRemoveNode", { friendlyName: named("Kitchen") }),
  "Update available": () => globalEvent.emit("heralds:fwUpdate"),
  "Account not verified": () => globalEvent.emit("heralds:validateAccount"),
  "Prioritization failed": () => globalEvent.emit("heralds:devPriError"),
};

export class PartsPage extends PageBaseView {
  override viewName = "partsPage";
  #buttons: Record<string, () => unknown> = {};

  override events = {
    "change [data-hardship]": (_: Event, element: HTMLElement) => {
      toggle(element.dataset["hardship"] as Hardship);
      this.update();
    },
    "tap [data-open]": (_: Event, element: HTMLElement) => this.#buttons[element.dataset["open"] ?? ""]?.(),
  };

  override beforeRender(): void {
    this.#buttons = { ...openings(this.sandbox), ...heralds };
  }

  override afterRender(): void {
    new ProgressBar(this.el, [], { duration: 60 }).start();
    new this.sandbox.HeraldsManager(this).init();
  }

  override title(): string {
    return say("Parts");
  }

  override content(): unknown {
    const section = (title: string, content: unknown) =>
      html`<h2 class="sectionTitle">${title}</h2>${content}`;
    return html`
      <div class="card">
        ${Object.entries(switches).map(([hardship, title]) => {
          const isOn = hardships[hardship as Hardship];
          const control = html`<input class="switch" type="checkbox" role="switch" data-hardship=${hardship} .checked=${isOn} />`;
          return row({ title, class: hardship, control });
        })}
      </div>
      <div class="card">
        ${row({ title: say("Form to read"), view: "vantrel_parts/form" })} ${row({ title: say("Form to fill in"), view: "vantrel_parts/openForm" })}
        ${row({ title: say("Long form"), view: "vantrel_parts/longForm" })}
      </div>
      ${Object.entries(samples).map(([title, sample]) => section(title, sample()))}
      ${section(
        "Dialogs, spinners and heralds",
        html`
          <div class="stack">
            ${Object.keys(this.#buttons).map((name) => html`<button class="button" data-open=${name}>${name}</button>`)}
          </div>
        `,
      )}
    `;
  }
}
