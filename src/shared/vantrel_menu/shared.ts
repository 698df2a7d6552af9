import { statusBar } from "../../plugins/status-bar";
import { pressBack } from "../../runtime/backButton";
import { globalEvent } from "../../runtime/globalEvent";
import { View, type ViewOptions } from "../../runtime/mvc/view";
import { manager, type NavigationOptions, shown } from "../../runtime/screens";
import { t } from "../../runtime/text/translate";
import { checkSpeedCheckSupported } from "../sharedFunctions/nodes";
import { routerName } from "./routerName";
import { type MenuGroup, type MenuItem, menuTemplate } from "./template";

declare module "../../runtime/globalEvent" {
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

const slideTime = 300;

/**
 * A menu beside the page: it opens by moving the page aside. Which rows it has, and when it can be opened, its owner
 * says. What it shows is worked out each time it opens.
 */
export abstract class Menu extends View {
  /** The menu can be opened. */
  isOn = false;
  isOpen = false;
  /** More than one: the user can go from one to another. */
  networks = 0;
  readonly #disabled = new Set<string>();
  #openSubMenu: string | undefined;
  /** The page that moves aside */
  #page: HTMLElement | undefined;
  #blocker: HTMLElement | undefined;
  #slide: ReturnType<typeof setTimeout> | undefined;

  override events = {
    "tap .menuItem": (_: Event, row: HTMLElement) => this.visitMenuItem(row.dataset),
    "tap .routerSettings": () => this.goToSelectNetwork(),
  };

  /** The groups with their rows, as things stand now */
  abstract menu(): readonly MenuGroup[];

  override initialize(options: ViewOptions): void {
    this.el.id = "menuComponent";
    this.el.className = "vantrel_menu";
    this.el.hidden = true;
    super.initialize(options);
    globalEvent.on("menu:setNavState", this.setNavState, this);
  }

  override template() {
    if (!this.isOpen) return undefined;
    const isInBridgeMode = this.sandbox.connectivity.isInBridgeMode();
    return menuTemplate({
      groups: this.menu(),
      routerName: routerName(),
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
    this.#page = manager.get(shown.path)?.view?.el;
    if (this.#page) this.#page.inert = true;
    this.#blocker = document.createElement("button");
    this.#blocker.className = "blocker menuBlocker";
    this.#blocker.ariaLabel = t("Close");
    this.#blocker.addEventListener("click", pressBack);
    this.#page?.after(this.#blocker);
    this.addBackButtonCommand("menuOpen", () => this.closeMenu());
    document.getElementById("startWidget")?.classList.add("menuOpen");
    this.$("nav")?.focus({ preventScroll: true });
    this.#slide = setTimeout(() => globalEvent.emit("menu:open"), slideTime);
  }

  closeMenu(): void {
    if (!this.isOpen) return;
    clearTimeout(this.#slide);
    this.isOpen = false;
    this.stopListening();
    void statusBar.show();
    if (this.#page) this.#page.inert = false;
    document.getElementById("hamburgerIcon")?.focus({ preventScroll: true });
    this.#blocker?.remove();
    this.removeBackButtonCommand("menuOpen");
    document.getElementById("startWidget")?.classList.remove("menuOpen");
    globalEvent.emit("menu:close");
    this.#slide = setTimeout(() => {
      this.el.hidden = true;
      this.updateNow();
      globalEvent.emit("menu:close");
    }, slideTime);
  }

  /** A row with rows of its own shows or hides them; any other leads somewhere. */
  visitMenuItem({ path = "", title = "" }: DOMStringMap): void {
    if (path === "showSubMenu") {
      this.#openSubMenu = this.#openSubMenu === title ? undefined : title;
      this.update();
      return;
    }
    this.closeMenu();
    this.finishVisitMenuItem(path, title);
  }

  finishVisitMenuItem(path: string, title: string): void {
    if (path === "local_logout") void this.sandbox.authentication.logout();
    else if (nonBridgeModeFeatures.includes(path) && this.sandbox.connectivity.isInBridgeMode()) {
      navigate("vantrel_bridgemode/index", { title });
    } else if (path === "vantrel_nodes_speed_test") {
      const isBehindRouter = this.sandbox.connectivity.isBehindRouter;
      navigate(speedCheckPath(isBehindRouter), { troubleshooting: false, backButtonPath: shown.path });
    } else navigate(path, path === "vantrel_help" ? { helpOption: "" } : {});
  }

  goToSelectNetwork(): void {
    this.sandbox.connectivity.clearAlerts();
    this.closeMenu();
    navigate("vantrel_login/networkSelectPage");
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
function navigate(path: string, options: NavigationOptions = {}): void {
  globalEvent.emit("load", path, { ...options, ...(manager.has(path) && { removeTransition: true }) });
}

/** The router measures only for a phone that is near; a web page measures the phone's own connection. */
function speedCheckPath(isBehindRouter: boolean): string {
  const isExternal = checkSpeedCheckSupported() === "external";
  const nearby = isExternal ? "introThirdParty" : "selection";
  const afar = isExternal ? "selection" : "intro";
  return `vantrel_nodes_speed_test/${isBehindRouter ? nearby : afar}`;
}
