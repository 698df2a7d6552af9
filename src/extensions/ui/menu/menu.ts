import { statusBar } from "../../../plugins/status-bar";
import { pressBack } from "../../../runtime/backButton";
import { globalEvent } from "../../../runtime/globalEvent";
import { afterTap } from "../../../runtime/idle";
import { View, type ViewOptions } from "../../../runtime/mvc/view";
import { manager, type NavigationOptions } from "../../../runtime/screens";
import { t } from "../../../runtime/text/translate";
import { routerName } from "./routerName";
import { type MenuGroup, type MenuItem, menuTemplate } from "./template";
import "./menu.css";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The menu icon was tapped. */
    "menu:toggle": [];
    "menu:on": [];
    "menu:off": [];
    "menu:open": [];
    /** Comes when a closing begins and again when it ends. */
    "menu:close": [];
    /** Disables rows, or enables them. The ids are their paths. */
    "menu:setNavState": [state: { ids: readonly string[]; action: "disable" | "enable" }];
    "menu:setHamburgerState": [action: "disable" | "enable"];
  }
}

/** What rests while another router does the router's work */
export const nonBridgeModeFeatures: readonly string[] = [
  "vantrel_nodes_speed_test",
  "vantrel_parental_controls",
  "vantrel_prioritization",
  "vantrel_port_settings",
  "vantrel_mac_filtering",
  "vantrel_devicelist",
  "vantrel_local_network_settings",
  "vantrel_network_security",
  "vantrel_safe_browsing",
];

export interface MenuPlace {
  frame: HTMLElement | null;
  page: HTMLElement | null | undefined;
  hamburger: HTMLElement | null;
}

const slideTime = 300;

/**
 * A menu beside the page: it opens by moving the page aside. Which rows it has, and when it can be opened, its owner
 * says. What it shows is worked out each time it opens.
 */
export abstract class Menu<Options extends object = object> extends View<Options> {
  /** The menu can be opened. */
  isOn = false;
  isOpen = false;
  /** More than one: the user can go from one to another. */
  networks = 0;
  protected hasAboutLink = true;
  readonly #disabled = new Set<string>();
  #openSubMenu: string | undefined;
  #place: MenuPlace | undefined;
  #blocker: HTMLElement | undefined;
  #slide: ReturnType<typeof setTimeout> | undefined;

  override events = {
    "tap .menuItem": (event: Event, row: HTMLElement) => this.visitMenuItem(event, row.dataset),
    "tap .routerSettings": () => this.goToSelectNetwork(),
  };

  /** The groups with their rows, as things stand now */
  abstract menu(): readonly MenuGroup[];

  /** A row other than "Log Out" was tapped. */
  protected openRow?(path: string, title: string): void;

  /** The frame holds the menu and the page, and has the class `menuOpen` while the page is aside. */
  protected abstract place(): MenuPlace;

  protected routerName(): string | undefined {
    return routerName();
  }

  override initialize(options: Options & ViewOptions): void {
    this.el.className = "vantrel_menu";
    this.el.hidden = true;
    super.initialize(options);
  }

  override template() {
    if (!this.isOpen) return undefined;
    const isInBridgeMode = this.sandbox.connectivity.isInBridgeMode();
    return menuTemplate({
      groups: this.menu(),
      routerName: this.routerName(),
      hasAboutLink: this.hasAboutLink,
      canSwitch: this.networks > 1,
      openSubMenu: this.#openSubMenu,
      isDisabled: ({ path }) => this.#disabled.has(path),
      isUnavailable: ({ path }) => isInBridgeMode && nonBridgeModeFeatures.includes(path),
    });
  }

  /** Subscriptions for as long as the menu is open */
  listen(): void {
    for (const event of ["bridgeModeEnabled", "bridgeModeDisabled", "slaveDevicesFetched"] as const) {
      this.listenTo(globalEvent, event, () => this.update());
    }
  }

  triggerToggleMenu(): void {
    if (!this.isOn) return;
    this.sandbox.util.keyboard.hide();
    if (this.isOpen) this.closeMenu();
    else this.openMenu();
  }

  openMenu(): void {
    clearTimeout(this.#slide);
    this.isOpen = true;
    this.#openSubMenu = undefined;
    this.updateNow();
    this.listen();
    void statusBar.hide();
    this.el.hidden = false;
    // The page stays in view, but out of reach: a tap on it only closes the menu.
    this.#place = this.place();
    const { frame, page } = this.#place;
    if (page) page.inert = true;
    this.#blocker = document.createElement("button");
    this.#blocker.className = "blocker menuBlocker";
    this.#blocker.ariaLabel = t("Close");
    this.#blocker.addEventListener("click", pressBack);
    page?.after(this.#blocker);
    this.addBackButtonCommand("menuOpen", () => this.closeMenu());
    frame?.classList.add("menuOpen");
    this.$("nav")?.focus({ preventScroll: true });
    this.#slide = setTimeout(() => globalEvent.emit("menu:open"), slideTime);
  }

  closeMenu(): void {
    if (!this.isOpen) return;
    clearTimeout(this.#slide);
    this.isOpen = false;
    this.stopListening();
    void statusBar.show();
    const { frame, page, hamburger } = this.#place ?? {};
    if (page) page.inert = false;
    hamburger?.focus({ preventScroll: true });
    this.#blocker?.remove();
    this.removeBackButtonCommand("menuOpen");
    frame?.classList.remove("menuOpen");
    globalEvent.emit("menu:close");
    this.#slide = setTimeout(() => {
      this.el.hidden = true;
      this.updateNow();
      globalEvent.emit("menu:close");
    }, slideTime);
  }

  /** A row with rows of its own shows or hides them; any other leads somewhere. */
  visitMenuItem(event: Event, { path = "", title = "" }: DOMStringMap): void {
    if (path === "showSubMenu") {
      this.#openSubMenu = this.#openSubMenu === title ? undefined : title;
      this.updateNow();
      this.$("li:has(.subMenu)")?.scrollIntoView?.({ block: "nearest", behavior: "smooth" });
      return;
    }
    this.closeMenu();
    if (path === "local_logout") this.sandbox.authentication.logout();
    else afterTap(event, () => this.openRow?.(path, title));
  }

  /** Without them the menu does without the way to another network. Others may add one to the account at any time. */
  async getAssociatedNetworks(): Promise<void> {
    if (this.sandbox.connectivity.getCredentials().loginType !== "cloud") return;
    const { associatedNetworks } = await import("../../models/account");
    await associatedNetworks.fetch({ isQuiet: true }).catch(() => {});
    this.networks = associatedNetworks.length;
    this.update();
  }

  goToSelectNetwork(): void {
    this.sandbox.connectivity.clearAlerts();
    this.closeMenu();
    this.openNetworkList();
  }

  protected openNetworkList(): void {
    load("vantrel_login/networkSelectPage");
  }

  setNavState({ ids, action }: { ids: readonly string[]; action: "disable" | "enable" }): void {
    for (const id of ids) {
      if (action === "disable") this.#disabled.add(id);
      else this.#disabled.delete(id);
    }
    this.update();
  }
}

export type { MenuGroup, MenuItem };

/** A screen that is ready comes in with the page that slides back; it needs no move of its own. */
export function load(path: string, options: NavigationOptions = {}): void {
  globalEvent.emit("load", path, { ...options, ...(manager.has(path) && { removeTransition: true }) });
}
