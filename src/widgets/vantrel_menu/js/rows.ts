/*
 * Builds the menu's groups of rows from the router's services and model, the kind of sign-in and
 * what the phone allows. Conditional rows are made as lists of one or none and spread into their
 * group, so the order in the code is the order of the rows. Nothing is kept between calls: a
 * change of router or sign-in shows only when the rows are built again.
 */
import account from "icon:account_circle";
import addDevice from "icon:add_circle";
import debug from "icon:bug_report";
import dashboard from "icon:dashboard";
import devices from "icon:devices";
import parentcontrols from "icon:family_restroom";
import guest from "icon:group";
import help from "icon:help";
import applehomekit from "icon:home_app_logo";
import nimbra from "icon:hub";
import logout from "icon:logout";
import notification from "icon:notifications";
import router from "icon:router";
import netsecurity from "icon:security";
import vigil from "icon:sensors";
import safebrowsing from "icon:shield_lock";
import prioritize from "icon:sort";
import speedtest from "icon:speed";
import store from "icon:storefront";
import settings from "icon:tune";
import wifi from "icon:wifi";
import type { SVGTemplateResult } from "lit-html";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { hasPriority } from "../../../extensions/models/qos";
import type { MenuGroup, MenuItem } from "../../../extensions/ui/menu/menu";
import type { Sandbox } from "../../../runtime/sandbox";
import { withTools } from "../../../runtime/settings";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";

/**
 * A row without a picture gets no `drawing` key at all, rather than an undefined one. `more` is
 * spread after the path and the title and could replace them.
 */
const item = (
  path: MenuItem["path"],
  title: string,
  drawing?: SVGTemplateResult,
  more: Partial<MenuItem> = {},
) => ({
  ...{ path, title, ...more },
  ...(drawing && { drawing }),
});
/**
 * Gives a list to spread: the row alone if the condition holds, otherwise an empty list that adds
 * nothing. The row is built in either case, so building it must not depend on the condition.
 */
const when = (isTrue: boolean, shown: MenuItem): MenuItem[] => (isTrue ? [shown] : []);
const bastion = { bastionText: "Vantrel Bastion" };

/** What the menu offers for this router, this sign-in and this phone. Rows without a screen are left out later. */
export function menuRows({
  connectivity,
  homeKit,
  notifications,
  productConfig,
}: Sandbox): readonly MenuGroup[] {
  const { isNodesRouter } = connectivity;
  // Any other kind of sign-in counts as local below.
  const isCloud = connectivity.getCredentials().loginType === "cloud";
  const has = (service: string) => vrex.isServiceSupported(service);
  // `deviceInfo` may not be there yet, in which case the check gets an undefined model number.
  const isArdent = isArdentMesh(vrex.cache.deviceInfo?.modelNumber);
  // The row needs both services; one alone is not enough.
  const hasSecurity = has("/networksecurity/NetworkSecurity") && has("/networksecurity/NetworkSecurity3");
  // Decides only the title of the priority row. Whether that row is there at all depends on
  // `hasPriority`.
  const isGaming = has("/gamingprioritization/GamingPrioritization");
  // Without `notifications` in the sandbox this is undefined, and the row is left out.
  const canNotify = notifications?.notificationFunctions.isRouterStatusSupportedAndAllowed();

  const tools = [
    item("vantrel_homescreen", t("Dashboard"), dashboard),
    item("vantrel_devicelist", t("Devices"), devices),
    item("vantrel_safe_browsing", t("Safe Browsing"), safebrowsing),
    item("vantrel_wireless", t("Wi-Fi Settings"), wifi),
    item("vantrel_guest_access", t("Guest Access"), guest),
  ];
  const more = [
    item("vantrel_nodes_speed_test", t("Speed Check"), speedtest),
    ...when(has("/motionsensing/MotionSensing"), item("vantrel_monitoring", t("Vantrel Vigil"), vigil)),
    item(
      "vantrel_parental_controls",
      isArdent ? t("Kinwell") : t("Parental Controls"),
      parentcontrols,
      bastion,
    ),
    ...when(hasSecurity, item("vantrel_network_security", t("Network Security"), netsecurity, bastion)),
    ...when(
      hasPriority(),
      item("vantrel_prioritization", isGaming ? t("Mobile Gaming") : t("Priority"), prioritize),
    ),
    ...when(canNotify, item("vantrel_notifications", t("Notifications"), notification)),
  ];
  // Rows of the second level, which hang on the "Advanced Settings" row below and have no
  // pictures.
  const subMenu = [
    ...when(isNodesRouter, item("vantrel_node_internet_settings", t("Internet Settings"))),
    item("vantrel_port_settings", t("Port Settings")),
    item("vantrel_mac_filtering", t("Wi-Fi MAC Filters")),
    item("vantrel_local_network_settings", t("Local Network Settings")),
  ];
  // Picks only the picture: a nodes router whose model type is not "mesh" gets the hub, and the
  // others get the router.
  const hasNodesOnly = isNodesRouter && productConfig.modelType !== "mesh";
  // My Account and Log Out exclude each other, so exactly one of them is in this group. The Apple
  // Home row needs both a cloud sign-in and a compatible router.
  const advanced = [
    item("vantrel_router_admin", t("Network Administration"), hasNodesOnly ? nimbra : router),
    item("showSubMenu", t("Advanced Settings"), settings, { subMenu }),
    ...when(isCloud, item("vantrel_account", t("My Account"), account)),
    ...when(
      isCloud && homeKit.isHomekitCompatible,
      item("vantrel_homekit", t("Apple Home Integration"), applehomekit),
    ),
    item("vantrel_help", t("Help"), help),
    // Who signed in with an account signs out on the account's screen.
    ...when(!isCloud, item("local_logout", t("Log Out"), logout)),
  ];
  // The dot stays on the store row until something is stored under this key. The comparison is
  // with null, so the stored value itself does not matter.
  const hasRedDot = local.get("newStoreInfoChecked") === null;
  const products = [
    item("vantrel_add_devices", t("Set Up a New Product"), addDevice),
    item("vantrel_store", t("Vantrel Store"), store, { hasRedDot }),
  ];
  // Without the tools the list is empty, but the "Developer" group is still returned below.
  const developer = withTools ? [item("vantrel_debug", t("Debug"), debug)] : [];

  // Group names are handed on as they are, while the titles of the rows have been translated
  // already.
  return [
    { groupName: "Skylane Tools", class: "tools", items: tools },
    { groupName: "More", class: "more", items: more },
    { groupName: "Advanced", class: "advanced", items: advanced },
    { groupName: "Add Devices", class: "add-devices", items: products },
    { groupName: "Developer", class: "developer", items: developer },
  ];
}
