/*
 * Draws the menu from a plain state object: an optional router entry on top, the groups of rows,
 * and an About button at the end. It keeps no state and attaches no handlers; most buttons carry a
 * `data-path` that tells a listener elsewhere what was tapped. `menuTemplate` hands the two checks
 * and the open title on to `row`, which calls itself for the sub-rows of the open row.
 */
import chevronRight from "icon:chevron_right";
import chevron from "icon:keyboard_arrow_down";
import routerIcon from "icon:router";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import { icon } from "../../../partials/icon";
import { symbol } from "../../../partials/logo";
import type { PlainPath } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";

export interface MenuItem {
  /** The screen that a tap opens; `showSubMenu` shows the rows below it, `local_logout` signs out. */
  path: PlainPath | "showSubMenu" | "local_logout";
  /** Already translated */
  title: string;
  drawing?: SVGTemplateResult;
  /** A smaller line below the title */
  bastionText?: string;
  /** Something new waits there. */
  hasRedDot?: boolean;
  /**
   * An empty array still counts as a sub-menu: the row gets its chevron and `aria-expanded`, and
   * opens an empty list.
   */
  subMenu?: readonly MenuItem[];
}

export interface MenuGroup {
  /** Shown as it is in every language */
  groupName: string;
  /**
   * Also forms the heading's id, which `aria-labelledby` refers to, so it must be unique among the
   * groups and hold no spaces.
   */
  class: string;
  /**
   * When empty, the heading is left out too.
   */
  items: readonly MenuItem[];
}

interface MenuState {
  groups: readonly MenuGroup[];
  /**
   * Only undefined leaves the entry out; an empty string would draw it without a name.
   */
  routerName: string | undefined;
  canSwitch: boolean;
  hasAboutLink: boolean;
  /** The title of the row whose sub-rows show */
  openSubMenu: string | undefined;
  isDisabled(item: MenuItem): boolean;
  /**
   * Changes the look alone: the button still takes taps unless `isDisabled` holds as well.
   */
  isUnavailable(item: MenuItem): boolean;
}

export function menuTemplate({ groups, routerName, canSwitch, hasAboutLink, ...state }: MenuState) {
  return html`
    <nav aria-label=${t("Menu")} tabindex="-1">
      ${routerName === undefined ? nothing : dropdown(routerName, canSwitch)}
      ${groups.map(({ groupName, class: name, items }) => {
        if (items.length === 0) return nothing;
        return html`
          <h2 id="menu-${name}">${groupName}</h2>
          <ul class=${name} aria-labelledby="menu-${name}">
            ${items.map((item) => row(item, state))}
          </ul>
        `;
      })}
      <button class="menuItem about" data-path="vantrel_help/about" ?disabled=${!hasAboutLink}>
        ${symbol()} <span class="text">About</span>
      </button>
    </nav>
  `;
}

function dropdown(name: string, canSwitch: boolean) {
  const inside = html`${icon(routerIcon)} <bdi class="name">${name}</bdi>`;
  if (!canSwitch) return html`<div class="router">${inside}</div>`;
  return html`<button class="router routerSettings">${inside} ${icon(chevronRight, { directed: true })}</button>`;
}

type RowState = Pick<MenuState, "openSubMenu" | "isDisabled" | "isUnavailable">;

function row(item: MenuItem, state: RowState): unknown {
  const { path, title, drawing, bastionText, hasRedDot, subMenu } = item;
  // Rows are matched by title, so two rows with sub-menus and equal titles would open together.
  // Without a sub-menu this is undefined, hence the separate check before `aria-expanded`.
  const isOpen = subMenu && state.openSubMenu === title;
  return html`
    <li>
      <button
        class="menuItem ${state.isUnavailable(item) ? "disabled_menu_item" : ""}"
        data-path=${path}
        data-title=${title}
        aria-expanded=${subMenu ? String(isOpen) : nothing}
        ?disabled=${state.isDisabled(item)}
      >
        ${drawing ? icon(drawing) : nothing}
        <span class="text">
          <span class="title">${title}</span>
          ${bastionText ? html`<span class="bastionText">${bastionText}</span>` : nothing}
        </span>
        ${hasRedDot ? html`<span class="redDot" role="img" aria-label=${t("New")}></span>` : nothing}
        ${subMenu ? icon(chevron) : nothing}
      </button>
      ${isOpen ? html`<ul class="subMenu">${subMenu.map((sub) => row(sub, state))}</ul>` : nothing}
    </li>
  `;
}
