import { html, nothing, render, type SVGTemplateResult } from "lit-html";
import { create } from "../../../runtime/create";
import { delegate } from "../../../runtime/mvc/gestures";
import type { Sandbox } from "../../../runtime/sandbox";
import { returnToHost, showOverHost } from "../../hostScreen";
import { CustomMenu, hamburger } from "../../ui/menu/customMenu";
import { notice } from "./notice";
import "./overlays.css";

/** The content of an overlay. `data-action`, and `data-link` for the spans and links inside it, name the action of a tap. */
export interface OverlayContent {
  drawing: SVGTemplateResult;
  title: unknown;
  texts: readonly unknown[];
  ways?: unknown;
  /** The user can log out from here, or switch to another network. */
  hasMenu?: boolean;
  /** No other overlay replaces it. */
  keepOpen?: boolean;
}

export type OverlayActions = Readonly<Record<string, () => unknown>>;

const fadeTime = 200;
const shown = new Set<Overlay>();

/** Covers all screens until it is cleared or the app restarts. */
export class Overlay {
  readonly name: string;
  readonly keepOpen: boolean;
  readonly #el = document.createElement("div");
  readonly #sandbox: Sandbox;
  readonly #undelegate: () => void;
  readonly #menu: CustomMenu | undefined;

  constructor(sandbox: Sandbox, name: string, content: OverlayContent, actions: OverlayActions) {
    this.name = name;
    this.keepOpen = content.keepOpen ?? false;
    this.#sandbox = sandbox;
    this.#el.className = `connectivity overlay ${name}`;
    this.#el.setAttribute("role", "dialog");
    this.#el.setAttribute("aria-modal", "true");
    const run = (action = "") => actions[action]?.();
    this.#undelegate = delegate(this.#el, {
      "tap .menu--hamburger": () => this.#menu?.triggerToggleMenu(),
      "tap [data-action]": (_, element) => run(element.dataset["action"]),
      "tap [data-link] span": (_, element) => run(linkOf(element)),
      "tap [data-link] a": (event, element) => {
        event.preventDefault();
        run(linkOf(element));
      },
      "keydown [data-link] span": (event, element) => {
        if ((event as KeyboardEvent).key === "Enter") run(linkOf(element));
      },
    });
    render(template(content), this.#el);
    if (content.hasMenu) {
      const page = this.#el.querySelector<HTMLElement>(".whole");
      this.#menu = create(CustomMenu, { sandbox, frame: this.#el, page });
    }
    this.#show();
  }

  /** Dismisses the overlay with a fade. */
  clear(): void {
    this.#sandbox.mintReport.logEvent(`Error Dismiss: ${this.name}`);
    this.#el.classList.add("leaving");
    this.#end();
    returnToHost();
    setTimeout(() => this.#el.remove(), fadeTime);
  }

  /** Removes the overlay at once, when another replaces it. */
  remove(): void {
    this.#end();
    this.#el.remove();
  }

  #show(): void {
    for (const span of this.#el.querySelectorAll<HTMLElement>("[data-link] span")) {
      span.setAttribute("role", "link");
      span.tabIndex = 0;
    }
    document.body.append(this.#el);
    shown.add(this);
    settle();
    const title = this.#el.querySelector("h1");
    if (title) {
      title.id = `${this.name}Title`;
      title.tabIndex = -1;
      this.#el.setAttribute("aria-labelledby", title.id);
      title.focus({ preventScroll: true });
    }
    showOverHost();
    this.#sandbox.mintReport.logEvent(`Error displayed: ${this.name}`);
  }

  #end(): void {
    this.#undelegate();
    this.#menu?.remove();
    shown.delete(this);
    settle();
  }
}

const linkOf = (span: HTMLElement) => span.closest<HTMLElement>("[data-link]")?.dataset["link"];

/** What an overlay covers is out of reach, also for the keyboard and for screen readers. */
function settle(): void {
  document.getElementById("startWidget")?.toggleAttribute("inert", shown.size > 0);
}

const template = ({ drawing, title, texts, ways = nothing, hasMenu }: OverlayContent) => html`
  <div class="front">
    <div class="whole">
      <div class="top">${hasMenu ? hamburger() : nothing}</div>
      ${notice(drawing, title, ...texts)}
      <div class="ways">${ways}</div>
    </div>
  </div>
`;
