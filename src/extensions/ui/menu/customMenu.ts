import logout from "icon:logout";
import menuIcon from "icon:menu";
import { html } from "lit-html";
import { icon } from "../../../partials/icon";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { Menu, type MenuGroup, type MenuPlace } from "./menu";

interface CustomMenuOptions extends Omit<MenuPlace, "hamburger"> {
  /** The offline network that the menu stands for, in place of the signed-in one */
  customMenuData?: { routerName: string; networkId: string | undefined };
}

/** The owner of a `CustomMenu` draws it, and answers its tap with `triggerToggleMenu`. */
export const hamburger = () =>
  html`<button class="menu--hamburger" aria-label=${t("Menu")}>${icon(menuIcon)}</button>`;

/** The menu of a screen that takes over the app while the router is out of reach: log out, or switch networks. */
export class CustomMenu extends Menu<CustomMenuOptions> {
  override isOn = true;
  protected override hasAboutLink = false;

  override menu = (): MenuGroup[] => [
    {
      groupName: "Advanced",
      class: "advanced",
      items: [{ path: "local_logout", title: t("Log Out"), drawing: logout }],
    },
  ];

  override initialize(options: CustomMenuOptions & ViewOptions): void {
    super.initialize(options);
    this.el.classList.add("vantrel_custom_menu");
    options.frame?.prepend(this.el);
    const { connectivity, sharedModels } = this.sandbox;
    this.networks = sharedModels.accountModel?.associatedNetworks.length ?? 0;
    if (!connectivity.blockCloud) void this.getAssociatedNetworks();
  }

  override remove(): void {
    this.closeMenu();
    super.remove();
  }

  protected override place(): MenuPlace {
    const { frame, page } = this.options;
    return { frame, page, hamburger: page?.querySelector(".menu--hamburger") ?? null };
  }

  protected override routerName(): string | undefined {
    return this.options.customMenuData?.routerName ?? super.routerName();
  }

  protected override openNetworkList(): void {
    const offline = this.options.customMenuData;
    if (offline) navigate("vantrel_login/networkSelect", { networkIdOffline: offline.networkId });
    else super.openNetworkList();
  }
}
