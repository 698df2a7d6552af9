import { vrex } from "../../../corvex-lib/corvex-vrex";
import { devPriSpeedTestModel } from "../../../extensions/models/account/speedTest";
import { globalEvent } from "../../../runtime/globalEvent";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { shown } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { Menu } from "../../../shared/vantrel_menu/shared";
import { menuRows } from "./rows";

const isHomeScreen = (path: string): boolean => path === "" || path.includes("vantrel_homescreen");

/** The menu of the dashboard: it can be opened only there. */
export class SideMenu extends Menu {
  override menu = () => menuRows(this.sandbox);

  override initialize(options: ViewOptions): void {
    super.initialize(options);
    for (const event of ["login", "editing:stop", "menu:on"] as const) globalEvent.on(event, this.on, this);
    for (const event of ["logout", "editing", "menu:off"] as const) globalEvent.on(event, this.off, this);
    globalEvent.on("goTo:triggered", ({ path }) => {
      if (!isHomeScreen(path)) this.off();
    });
    globalEvent.on("onPause", this.closeMenu, this);
    globalEvent.on("menu:toggle", this.triggerToggleMenu, this);
    globalEvent.on("menu:setHamburgerState", this.setHamburgerState, this);
    devPriSpeedTestModel.on("change:running", this.setSpeedNav, this);
    this.on();
  }

  override openMenu(): void {
    super.openMenu();
    void this.getAssociatedNetworks();
  }

  on(): void {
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

  /** Without them the menu does without the way to another network. */
  async getAssociatedNetworks(): Promise<void> {
    const { loginType, token } = this.sandbox.connectivity.getCredentials();
    if (loginType !== "cloud" || !token || this.networks > 0) return;
    const { associatedNetworks } = await import("../../../extensions/models/account");
    await associatedNetworks.fetch({ isQuiet: true }).catch(() => {});
    this.networks = associatedNetworks.length;
    this.update();
  }
}
