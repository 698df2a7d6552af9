/*
 * Draws the lines below the presets: groups that open to show their categories, and special groups
 * with a fixed description. The rows keep no state of their own. They ask the `RowContext` what is
 * blocked, supported and expanded, and report taps back to it or to a callback, so a change shows
 * once the screen draws again.
 */
import info from "icon:info";
import expand from "icon:keyboard_arrow_down";
import { html, nothing } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { icon } from "../../../../partials/icon";
import { afterTap } from "../../../../runtime/idle";
import { markup, t } from "../../../../runtime/text/translate";
import type { Category, CategoryGroup } from "./categories";
import { checkMark } from "./pictures";
import type { SpecialGroup } from "./presets";

/** What the rows need of their screen */
export interface RowContext {
  /**
   * Handed bare to `filter`, as is `isSupported`, so neither may depend on `this`.
   */
  blocks(id: number): boolean;
  /**
   * Has to redraw the screen as well, as does `toggleExpanded`, because nothing here does so after
   * a tap.
   */
  setBlocked(ids: readonly number[], isBlocked: boolean): void;
  isSupported(category: Category): boolean;
  /** A group shows its categories, a category its description. */
  isExpanded(item: CategoryGroup | Category): boolean;
  toggleExpanded(item: CategoryGroup | Category): void;
}

/**
 * The state appears in this markup only as `aria-checked`, which is "true", "false" or "mixed";
 * the drawing inside is the same for all three.
 */
const toggle = (name: string, isBlocked: boolean | "mixed", onTap: () => void) => html`
  <button class="blockToggle" role="checkbox" aria-checked=${String(isBlocked)} aria-label=${t("Block {name}", { name: t(name) })} @click=${onTap}>
    ${checkMark}
  </button>
`;

/** A category that the router does not support has no row, and counts as allowed. */
export function groupBlock(group: CategoryGroup, context: RowContext) {
  const shown = group.categories.filter(context.isSupported);
  const ids = shown.map(({ categoryID }) => categoryID);
  const blocked = ids.filter(context.blocks).length;
  // The count is compared with the whole group, not with the rows shown. With two categories of
  // which one is supported and blocked, 1 of 2 gives "mixed". With no supported category the count
  // is 0, which gives false and "All Allowed".
  const isBlocked = blocked === group.categories.length || (blocked > 0 && "mixed");
  const status = isBlocked === "mixed" ? t("Some Allowed") : isBlocked ? t("All Blocked") : t("All Allowed");
  const isExpanded = context.isExpanded(group);
  // A function, so that the category rows of a closed group are not built.
  const list = () => html`
    <p class="about">${t(group.description)}</p>
    <ul>${shown.map((category) => categoryRow(category, context))}</ul>
  `;
  // A tap on a "mixed" group blocks the rest; only a fully blocked group is allowed again.
  return html`
    <li class="categoryGroup">
      <div class="filterLine">
        ${toggle(group.groupName, isBlocked, () => context.setBlocked(ids, isBlocked !== true))}
        <button class="row" aria-expanded=${isExpanded} @click=${(event: Event) => afterTap(event, () => context.toggleExpanded(group))}>
          <span class="text"><span class="title">${t(group.groupName)}</span> <span class="subtitle">${status}</span></span>
          <span class="value">${shown.length}</span> ${icon(expand)}
        </button>
      </div>
      ${isExpanded ? list() : nothing}
    </li>
  `;
}

function categoryRow(category: Category, context: RowContext) {
  const { categoryID, categoryName, description } = category;
  const isBlocked = context.blocks(categoryID);
  const isExpanded = context.isExpanded(category);
  const draw = () => html`
    <li class="category">
      <div class="filterLine">
        ${toggle(categoryName, isBlocked, () => context.setBlocked([categoryID], !isBlocked))}
        <button class="row" aria-expanded=${isExpanded} @click=${() => context.toggleExpanded(category)}>
          <span class="text">${t(categoryName)}</span> ${icon(info)}
        </button>
      </div>
      ${isExpanded ? html`<p class="about">${t(description)}</p>` : nothing}
    </li>
  `;
  // The row is drawn again only when one of these three values changes. Anything new that `draw`
  // shows must join the array, or it would go stale. The tap handlers keep the `context` of the
  // last drawing, so the screen should pass the same object each time.
  return guard([category, isBlocked, isExpanded], draw);
}

/**
 * Takes a callback instead of the context, because allowing a special group may first need the
 * user's consent.
 */
export const specialRow = (
  { groupName, description }: SpecialGroup,
  isBlocked: boolean,
  onTap: () => void,
) => html`
  <li class="categoryGroup">
    <div class="filterLine">
      ${toggle(groupName, isBlocked, onTap)}
      <div class="row">
        <span class="text">
          <span class="title">${t(groupName)}</span> <span class="subtitle">${isBlocked ? t("Blocked") : t("Allowed")}</span>
        </span>
      </div>
    </div>
    <p class="about">${markup(description)}</p>
  </li>
`;
