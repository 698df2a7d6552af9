import trash from "icon:delete";
import { html, type SVGTemplateResult } from "lit-html";
import { icon } from "../../partials/icon";
import { t } from "../../runtime/text/translate";
import "./deletableList.css";

interface DeletableRow {
  title: unknown;
  subtitle?: unknown;
  picture?: SVGTemplateResult;
  /** Tells the screen which row it is, as `data-id`. */
  id?: string;
}

/**
 * A row that can be deleted in two taps. It stands in an entry of a list. The page hears `"tap .deletableItem .delete"`
 * and calls `deleteDevice`, and `"tap .deletableItem .cancel"` for `cancelDeleteDevice`.
 */
export const deletableRow = ({ title, subtitle = "", picture, id = "" }: DeletableRow) => html`
  <div class="deletableItem row" data-id=${id}>
    ${picture && html`<span class="disc">${icon(picture)}</span>`}
    <span class="text"><span class="title"><bdi>${title}</bdi></span><span class="subtitle">${subtitle}</span></span>
    <button class="delete trash" aria-label=${t("Remove")}></button>
    <span class="slidingButtons">
      <button class="cancel">${t("Cancel")}</button>
      <button class="delete"><span>${t("Remove")}</span></button>
    </span>
    ${icon(trash)}
  </div>
`;

const slideTime = 200;
const stagger = 25;
const topOf = (element: Element): number => element.getBoundingClientRect().top;

/**
 * The first tap asks. At the second one `remove` takes the row out of the screen at once, and what stood below slides
 * into the gap: the later rows, and `below`, which follows the list. True when the row goes.
 */
export function deleteDevice(
  control: HTMLElement,
  remove: () => unknown,
  below?: HTMLElement | null,
): boolean {
  const row = control.closest(".deletableItem");
  const entry = row?.closest("li");
  if (!row || !entry) return false;
  if (!row.classList.contains("confirm")) {
    row.classList.add("confirm");
    row.querySelector<HTMLElement>(".slidingButtons .delete")?.focus();
    return false;
  }

  const entries = [...(entry.parentElement?.children ?? [])];
  const moving = [...entries.slice(entries.indexOf(entry) + 1), ...(below ? [below] : [])];
  const places = moving.map((element) => ({ element, top: topOf(element) }));
  row.classList.remove("confirm");
  // Not after the movement: a save may come before that has ended.
  remove();
  if (window.matchMedia?.("(prefers-reduced-motion: reduce)").matches) return true;
  for (const [index, { element, top }] of places.entries()) {
    const gap = top - topOf(element);
    if (gap === 0) continue;
    const frames = [{ transform: `translateY(${gap}px)` }, { transform: "none" }];
    element.animate(frames, {
      duration: slideTime,
      delay: index * stagger,
      easing: "ease-out",
      fill: "backwards",
    });
  }
  return true;
}

/** The row stays. */
export function cancelDeleteDevice(control: HTMLElement): void {
  control.closest(".deletableItem")?.classList.remove("confirm");
}
