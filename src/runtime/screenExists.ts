import { withTools } from "./settings";

/**
 * Every view path that exists. A row, tile, link or button whose screen is not here is not shown;
 * adding a screen adds a line.
 */
const screens = [
  "vantrel_bridgemode/index",
  "vantrel_connectivity/deviceOffline",
  "vantrel_connectivity/errorNoData",
  "vantrel_connectivity/localNotBehindRouter",
  "vantrel_connectivity/offline",
  "vantrel_connectivity/offlineTroubleshooting",
  "vantrel_connectivity/retryConnection",
  "vantrel_connectivity/routerRestart",
  "vantrel_guest_access",
  "vantrel_guest_access/guestsOptions",
  "vantrel_guest_access/helpInfo",
  "vantrel_devicelist",
  "vantrel_devicelist/detail",
  "vantrel_devicelist/editDeviceIcon",
  "vantrel_devicelist/helpInfo",
  "vantrel_devicelist/offline",
  "vantrel_devicelist/reserved",
  "vantrel_homescreen",
  "vantrel_homescreen/helpInfo",
  "vantrel_login",
  "vantrel_login/adminLogin",
  "vantrel_login/asociateNetwork",
  "vantrel_login/checkLocalConnection",
  "vantrel_login/cloudLogin",
  "vantrel_login/confirmRouterAssociation",
  "vantrel_login/createNodePassword",
  "vantrel_login/enterNodePin",
  "vantrel_login/forgotPassword",
  "vantrel_login/localSelect",
  "vantrel_login/login2",
  "vantrel_login/nativeSetup",
  "vantrel_login/networkSelect",
  "vantrel_login/networkSelectPage",
  "vantrel_login/noAssociatedNetworks",
  "vantrel_login/nodesLogin",
  "vantrel_login/notifyAccountHolder",
  "vantrel_login/resetRouterPassword",
  "vantrel_login/routerAssociation",
  "vantrel_login/routerTips",
  "vantrel_login/selectLogin",
  "vantrel_login/signup",
  "vantrel_login/twoSVChooseDeliveryMethod",
  "vantrel_login/twoSVEnterVerificationCode",
  "vantrel_wireless",
  "vantrel_wireless/advancedSettings",
  "vantrel_wireless/advancedSettingsOptions",
  "vantrel_wireless/security",
];

/** Screens for developers. */
const tools = ["vantrel_home_devices", "vantrel_home_devices/device", "vantrel_parts"];

const known: ReadonlySet<string> = new Set([...screens, ...(withTools ? tools : [])]);

export const screenExists = (path: string): boolean => known.has(path);
