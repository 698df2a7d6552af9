import trash from "icon:delete";
import { html, type SVGTemplateResult } from "lit-html";
import { icon } from "../../partials/icon";
import { t } from "../../runtime/text/translate";
import "./deletableList.css";

interface DeletableRow {
  title: unknown;
  subtitle?: unknown;
  drawing?: SVGTemplateResult;
  /** Tells the screen which row it is, as `data-id`. */
  id?: string;
}

/**
 * A row that can be deleted in two taps. It stands in an entry of a list. The page hears `"tap .deletableItem .delete"`
 * and calls `deleteDevice`, and `"tap .deletableItem .cancel"` for `cancelDeleteDevice`.
 */
export const deletableRow = ({ title, subtitle = "", drawing, id = "" }: DeletableRow) => html`
  <div class="deletableItem row" data-id=${id}>
    ${drawing && icon(drawing)}
    <span class="text"><span class="title">${title}</span><span class="subtitle">${subtitle}</span></span>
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

/**
 * The first tap asks, the second one takes the entry out of its list: it fades, what stands below closes the gap, and
 * `remove` deletes it for good. `below` is what follows the list. True when the entry goes.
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

  const entries = [...(entry.parentElement?.children ?? [])] as HTMLElement[];
  const moving = [...entries.slice(entries.indexOf(entry) + 1), ...(below ? [below] : [])];
  const { height } = entry.getBoundingClientRect();
  entry.classList.add("leavingEntry");
  moving.forEach((element, index) => {
    element.style.transition = `transform ${slideTime}ms var(--circular-out) ${index * stagger}ms`;
    element.style.transform = `translateY(${-height}px)`;
  });
  setTimeout(
    () => {
      for (const { style } of moving) style.transition = style.transform = "";
      entry.classList.remove("leavingEntry");
      row.classList.remove("confirm");
      remove();
    },
    slideTime + moving.length * stagger,
  );
  return true;
}

/** The row stays. */
export function cancelDeleteDevice(control: HTMLElement): void {
  control.closest(".deletableItem")?.classList.remove("confirm");
}
