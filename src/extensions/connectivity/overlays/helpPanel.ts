import { html, nothing, render } from "lit-html";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import type { Kind } from "../../ui/dialogs/kinds";
import { Layer } from "../../ui/dialogs/layer";
import "./helpPanel.css";

/** Dialogs open over it and leave it where it is. */
const kind: Kind = { type: "help", classes: "helpPanel", locksScrolling: true };
const slideTime = 600;

export interface HelpPanelOptions {
  title: string;
  steps: readonly unknown[];
  /** Below the steps */
  end?: unknown;
  events?: EventTable;
  onClose?(): void;
  /** The back key has closed the panel. */
  onBack?: (() => void) | undefined;
  /** Opens without the slide. */
  isStill?: boolean;
}

/** A page of help that slides in from below, over everything else. */
export class HelpPanel {
  readonly #layer: Layer;
  readonly #onClose: (() => void) | undefined;

  constructor({ title, steps, end = nothing, events = {}, onClose, onBack, isStill }: HelpPanelOptions) {
    this.#onClose = onClose;
    this.#layer = new Layer(kind, `troubleShooting ${isStill ? "still" : ""}`, () => {});
    render(
      html`
        <header class="panelHeader">
          <h1>${title}</h1>
          <button class="linkButton close">${t("Close")}</button>
        </header>
        <div class="body">
          <ol class="card padded numbered">${steps.map((step) => html`<li>${step}</li>`)}</ol>
          ${end}
        </div>
      `,
      this.#layer.element,
    );
    // Links within translated texts have no address, so keyboards and screen readers would pass them by.
    for (const link of this.#layer.element.querySelectorAll<HTMLElement>("a:not([href])")) {
      link.setAttribute("role", "button");
      link.tabIndex = 0;
    }
    this.#layer.back = () => {
      this.close();
      onBack?.();
    };
    this.#layer.show({
      ...events,
      "tap .close": () => this.close(),
      "keydown a[role=button]": (event, link) => {
        if ((event as KeyboardEvent).key === "Enter") link.click();
      },
    });
  }

  /** Slides out. */
  close(): void {
    if (!this.#layer.element.classList.contains("showing")) return;
    this.#layer.element.classList.remove("showing");
    this.#layer.after(slideTime, () => this.#layer.end());
    this.#onClose?.();
  }

  /** Removes the panel without the slide, when another replaces it. */
  remove(): void {
    this.#layer.end();
  }
}
