/*
 * Ties the general menu to the dashboard and decides where a chosen row leads. `initialize`
 * subscribes to the global events that switch the menu on or off, toggle it or hold some of its
 * rows, then calls `on()` once for the screen already showing. Leaving the dashboard switches it
 * off, which also closes it. A chosen row ends in `openRow`, which picks between the bridge mode
 * page, a speed check screen and the row's own path.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { devPriSpeedTestModel } from "../../../extensions/models/account/speedTest";
import { load, Menu, type MenuPlace, nonBridgeModeFeatures } from "../../../extensions/ui/menu/menu";
import { globalEvent } from "../../../runtime/globalEvent";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { getActiveView, shown } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { checkSpeedCheckSupported } from "../../../shared/sharedFunctions/nodes";
import { menuRows } from "./rows";

/**
 * An empty path counts as the dashboard too, and so does any path that contains its name;
 * "vantrel_wireless" does not.
 */
const isHomeScreen = (path: string): boolean => path === "" || path.includes("vantrel_homescreen");

/** The menu of the dashboard: it can be opened only there. */
export class SideMenu extends Menu {
  /**
   * A function, so that the rows follow the sandbox as it is when they are asked for, such as a
   * login type that changed since creation.
   */
  override menu = () => menuRows(this.sandbox);

  override initialize(options: ViewOptions): void {
    this.el.id = "menuComponent";
    super.initialize(options);
    for (const event of ["login", "editing:stop", "menu:on"] as const) globalEvent.on(event, this.on, this);
    for (const event of ["logout", "editing", "menu:off"] as const) globalEvent.on(event, this.off, this);
    globalEvent.on("goTo:triggered", ({ path }) => {
      if (!isHomeScreen(path)) this.off();
    });
    globalEvent.on("menu:setNavState", this.setNavState, this);
    globalEvent.on("onPause", this.closeMenu, this);
    globalEvent.on("menu:toggle", this.triggerToggleMenu, this);
    globalEvent.on("menu:setHamburgerState", this.setHamburgerState, this);
    devPriSpeedTestModel.on("change:running", this.setSpeedNav, this);
    // The listeners hear only later events, so the present screen is checked here.
    this.on();
  }

  override openMenu(): void {
    super.openMenu();
    // Not awaited: the menu opens at once, and the networks may arrive later.
    void this.getAssociatedNetworks();
  }

  on(): void {
    // A login on another screen must not switch the menu on, so this comes before `isOn` is set.
    if (!isHomeScreen(shown.path)) return;
    this.isOn = true;
    const has = (service: string) => vrex.isServiceSupported(`/networksecurity/${service}`);
    // The page about network security then offers new firmware.
    if (has("NetworkSecurity") && !has("NetworkSecurity3")) local.set("firmwarePhaseOne", "true");
  }

  off(): void {
    this.isOn = false;
    this.closeMenu();
  }

  setHamburgerState(action: "disable" | "enable"): void {
    document.getElementById("hamburgerIcon")?.classList.toggle("disabled", action === "disable");
  }

  /** The router runs one speed check at a time, and prioritization may have started one. */
  setSpeedNav(): void {
    const action = devPriSpeedTestModel.get("running") ? "disable" : "enable";
    this.setNavState({ ids: ["vantrel_nodes_speed_test"], action });
  }

  protected override place(): MenuPlace {
    return {
      frame: document.getElementById("startWidget"),
      page: getActiveView()?.view?.el,
      hamburger: document.getElementById("hamburgerIcon"),
    };
  }

  protected override openRow(path: string, title: string): void {
    const { connectivity } = this.sandbox;
    // Tested first, so in bridge mode a listed feature leads to the explanation whatever its path
    // would otherwise do.
    if (nonBridgeModeFeatures.includes(path) && connectivity.isInBridgeMode()) {
      load("vantrel_bridgemode/index", { title });
    } else if (path === "vantrel_nodes_speed_test") {
      load(speedCheckPath(connectivity.isBehindRouter), {
        troubleshooting: false,
        backButtonPath: shown.path,
      });
    } else load(path, path === "vantrel_help" ? { helpOption: "" } : {});
  }
}

/** The router measures only for a phone that is near; a web page measures the phone's own connection. */
function speedCheckPath(isBehindRouter: boolean): string {
  // For an external check, a phone behind the router gets "introThirdParty" and one elsewhere gets
  // "selection".
  const isExternal = checkSpeedCheckSupported() === "external";
  const nearby = isExternal ? "introThirdParty" : "selection";
  const afar = isExternal ? "selection" : "intro";
  return `vantrel_nodes_speed_test/${isBehindRouter ? nearby : afar}`;
}
