import add from "icon:add";
import remove from "icon:remove";
import { html, nothing } from "lit-html";
import { mintReport } from "../../extensions/reports/mintReport";
import { icon } from "../../partials/icon";
import { linkToExternalWebsite } from "./webPages";
import "./helpItems.css";

interface HelpItem {
  title: unknown;
  /** What unfolds: text, or further items. */
  content: unknown;
  /** Names the item in usage reports. */
  helpitem?: string;
  id?: string;
}

/** One question of a help page; its answer unfolds. A page hears `"tap .itemHeader"` and calls `showContent`. */
export const helpItem = ({ title, content, helpitem = "", id }: HelpItem) => html`
  <details class="helpItem" id=${id ?? nothing}>
    <summary class="itemHeader row" data-helpitem=${helpitem}>
      <span class="text">${title}</span> ${icon(add)} ${icon(remove)}
    </summary>
    <div class="itemContent">${content}</div>
  </details>
`;

/** The browser folds and unfolds the item itself; this is called just before. */
export function showContent(header: HTMLElement): void {
  const item = header.parentElement as HTMLDetailsElement;
  if (item.open) closeSubContent(item);
  else {
    // Its new height counts.
    setTimeout(() => item.scrollIntoView?.({ behavior: "smooth", block: "start" }));
    if (header.dataset["helpitem"]) mintReport.logView(`Help: ${header.dataset["helpitem"]}`);
  }
}

/** A row with `data-url` opens that page over the app; any other is the header of an item. */
export function checkIfWebsiteLink(row: HTMLElement): void {
  if (row.dataset["url"]) linkToExternalWebsite(row);
  else showContent(row);
}

/** What stood open within an item is folded when it opens again, but for a list of features. */
function closeSubContent(item: HTMLElement): void {
  if (item.closest(".featuresList")) return;
  for (const inner of item.querySelectorAll("details")) inner.open = false;
}
