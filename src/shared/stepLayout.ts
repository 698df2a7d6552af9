import arrowBack from "icon:arrow_back";
import chevronRight from "icon:chevron_right";
import close from "icon:close";
import { html, nothing } from "lit-html";
import { header } from "../partials/header";
import { icon } from "../partials/icon";
import { unbroken } from "../partials/unbroken";
import { t } from "../runtime/text/translate";
import { controls } from "./machinePage";
import { progressBar } from "./progressBar";
import "./stepLayout.css";

/** A button that sends its event. With `waits` it shows a spinner until the machine has answered. */
type Action<Event> = readonly [event: Event, label: string, options?: { waits: true }];

/** One step of a guided flow, from top to bottom. Texts are translated already; a falsy entry is left out. */
export interface Step<Event extends string = never> {
  /** The header's control: an arrow that presses the back key, a cross that sends `BACK`, or an arrow with an event */
  leave?: "back" | "close" | { event: Event } | undefined;
  /** Stands in place of that control. */
  headerStart?: unknown;
  headerAction?: unknown;
  /** Above the title: "Step 2", or a notice */
  lead?: unknown;
  title: unknown;
  lines?: readonly unknown[];
  picture?: string | undefined;
  /** They share the picture's width equally. */
  labels?: readonly unknown[];
  body?: unknown;
  /** Above the buttons */
  note?: unknown;
  /** The text above a progress bar */
  progress?: string | undefined;
  main?: Action<Event> | false;
  others?: readonly (Action<Event> | false)[];
  /** Below the buttons */
  footnote?: unknown;
}

const { action, actions } = controls<string>();

const cross = () => html`<button data-event="BACK" aria-label=${t("Close")}>${icon(close)}</button>`;

const arrow = (event: string) =>
  html`<button data-event=${event} aria-label=${t("Back")}>${icon(arrowBack, { directed: true })}</button>`;

const paragraph = (content: unknown, name = "") =>
  content ? html`<p class=${name}>${unbroken(content)}</p>` : nothing;

const figure = ({ picture, labels }: Step<string>) =>
  picture
    ? html`
      <figure class="stepPicture">
        <img src=${picture} alt="" />
        ${labels ? html`<figcaption>${labels.map((label) => html`<span>${label}</span>`)}</figcaption>` : nothing}
      </figure>
    `
    : nothing;

function footer({ note, progress, main, others = [], footnote }: Step<string>, isBusy: boolean) {
  const buttons = [main, ...others].filter((button) => !!button);
  if (!note && !progress && !footnote && buttons.length === 0) return nothing;
  return actions(
    note || nothing,
    progress ? [paragraph(progress), progressBar()] : nothing,
    buttons.map((button) => {
      const [event, label, { waits = false } = {}] = button;
      return action(event, label, { isMain: button === main, waits, isBusy: waits && isBusy });
    }),
    paragraph(footnote, "footnote"),
  );
}

export const stepLayout = (step: Step<string>, banners: unknown, isBusy = false) => html`
  ${header({
    title: nothing,
    dark: true,
    back: step.leave === "back",
    start: step.headerStart ?? (typeof step.leave === "object" ? arrow(step.leave.event) : undefined),
    action: step.leave === "close" ? cross() : step.headerAction,
  })}
  ${banners}
  <section class="content step">
    <div class="group" aria-live="polite">
      ${step.lead || nothing}
      <h1 class="claim">${unbroken(step.title)}</h1>
      ${step.lines?.map((line) => paragraph(line, "subline"))}
    </div>
    ${figure(step)} ${step.body || nothing}
  </section>
  ${footer(step, isBusy)}
`;

const items = (entries: readonly unknown[]) =>
  entries.filter(Boolean).map((entry) => html`<li>${unbroken(entry)}</li>`);

/** Things to do one after the other */
export const numbered = (...entries: unknown[]) =>
  html`<ol class="card padded numbered">${items(entries)}</ol>`;

export const bulleted = (...entries: unknown[]) =>
  html`<ul class="card padded bulleted">${items(entries)}</ul>`;

/** A text whose `<a>` words send the event */
export const linked = (event: string, text: unknown) => html`<span data-link=${event}>${text}</span>`;

/** One of several ways on, in a box of its own */
export const option = (event: string, title: string, subtitle?: string) => html`
  <button class="card row choice" data-event=${event}>
    <span class="text">
      <span class="title">${title}</span>
      ${subtitle ? html`<span class="subtitle">${subtitle}</span>` : nothing}
    </span>
    ${icon(chevronRight, { directed: true })}
  </button>
`;
