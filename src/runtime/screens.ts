import type { Sandbox } from "./sandbox";
import type { CommonOptions, ScreenPath } from "./screenPaths";

/**
 * A `page` is one of a widget's main screens, from which the back key leads home; an `internalPage` leads back to
 * where the user came from. An `internalPopup` lies over the current screen, which stays open beneath.
 */
export type ViewType = "page" | "internalPage" | "internalPopup";
export type ColorStyle = "light" | "dark";
export type Direction = "left" | "right" | "slideUp" | "slideDown";

/** What the router needs of a screen. `PageBaseView` has it all. */
export interface Page {
  readonly el: HTMLElement;
  options: NavigationOptions;
  initialize(options: PageOptions): void;
  open(): void;
  close(): void;
  update(): void;
  reinitialize(options: NavigationOptions): void;
  /** Called instead of a navigation when the screen is shown already. */
  onReload?(options: NavigationOptions): void;
  /** Called when the app comes back and the screen is to be refreshed. */
  onResume?(): void;
  /** Enter in a field runs this instead of tapping the screen's save button. */
  onEnterKey?(): void;
  whenClosed?(cleanUp: () => void): void;
  afterTransition?(): void;
  afterFinishOpen?(): void;
  fixTextFontSizes?(): void;
  /** The methods that a navigation may name. */
  callable?: Readonly<Record<string, (properties?: string) => void>>;
  restart?: boolean;
  shouldReinitialize?: "always" | "forward" | "back" | undefined;
  /** The screen's path leaves the history when the screen is left. */
  eraseFromHistory?: boolean;
  /** Slides up into the screen and down out of it. */
  pageTransition?: boolean;
  transitionDirection?: Direction | undefined;
  transitionTime?: number | undefined;
  /** While an interruption runs, coming back to the app leaves the screen alone. */
  bypassResumeLogic?: boolean;
  fromBackButton?: boolean;
  keyboardOpts?: KeyboardOptions | undefined;
}

/** How a screen reacts to the soft keyboard. */
export interface KeyboardOptions {
  /** The screen keeps its size while the keyboard is up. */
  dontResizeView?: boolean | (() => boolean);
}

/** What a navigation hands to a screen, and the few keys that the router itself reads. */
export interface NavigationOptions extends CommonOptions {
  [option: string]: unknown;
}

export interface PageOptions extends NavigationOptions {
  sandbox: Sandbox;
  entry: ViewEntry;
  parentElement?: HTMLElement | undefined;
}

export interface ViewListEntry {
  View: { prototype: Page };
  viewType: ViewType;
  /** Colour of the back arrow and the menu icon: `light` ones stand on a dark header. */
  colorStyle?: ColorStyle;
  /** Colour under the display cutout, or "none" for a screen that reaches under it. */
  cutoutBackground?: string;
  /** Key of the screen's product-dependent texts and pictures. */
  screenId?: string;
  /**
   * What may not cover the screen: a notification, or any alert, the offline screens included, where the user takes
   * the network down.
   */
  holds?: "notifications" | "alerts";
  /** Direction of the next transition into the screen, once. */
  transitionDirection?: Direction | undefined;
  /** Milliseconds */
  transitionTime?: number;
}

export interface ViewList {
  /** Key of the view whose path is the widget's name alone. */
  defaultView: string;
  views: Readonly<Record<string, ViewListEntry>>;
}

/** One registered screen. */
export interface ViewEntry extends ViewListEntry {
  path: ScreenPath;
  sandbox: Sandbox;
  view?: Page;
}

/** Every screen of every loaded widget, by view path. */
export const manager = new Map<string, ViewEntry>();

/** The path on display and the one before it. */
export const shown: Record<"path" | "last", ScreenPath | ""> = { path: "", last: "" };

export const getActiveView = (): ViewEntry | undefined => manager.get(shown.path);
export const getLastView = (): ViewEntry | undefined => manager.get(shown.last);

/** As on a first visit, with the same options */
export function drawAfresh(screen: Page): void {
  screen.close();
  screen.reinitialize(screen.options);
  screen.open();
}

export const viewPath = (widget: string, view: string, defaultView?: string) =>
  (view === "" || view === defaultView ? widget : `${widget}/${view}`) as ScreenPath;
