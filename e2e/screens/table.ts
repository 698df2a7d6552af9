/*
 * Lists tours, each a start for the simulated home and the rows of screens to visit from it.
 * `visit.ts` walks a tour's rows in their written order with one person and one world, so what a
 * row's `before` changes lasts into the rows after it: in troubleshooting, `contactISP` takes the
 * line down and the next row brings it back up. The functions here serve as `arrange` and fill the
 * world with the entries and long texts that the screens display. A tour's position decides which
 * share runs it, and a setup tour with the same name as a home tour would replace it.
 */
import { orders } from "../../simulator/orders";
import type { World } from "../../simulator/world";
import { table as monitorTable } from "../../src/shared/machines/iceMachine/table";
import { hostile, hostileSsid } from "./hostileHome";
import { statesOf, type Tour } from "./row";
import { setupTours } from "./setupTours";

/**
 * Matches by the end of `data-view`, so `link("mtuView")` finds a link whether or not a widget's
 * name stands before the view. Any other value with that ending matches too, and `reach` taps the
 * first match, so the view must be distinctive on the screen it is tapped on.
 */
const link = (view: string) => `[data-view$="${view}"]`;

/**
 * The node that the troubleshooting screens are told about. They get it through their options, so
 * it need not exist in the simulated router.
 */
const offlineNode = { friendlyName: hostile("Node"), ssid: hostileSsid, modelNumber: "QX300" };
/**
 * Used at two depths. The child troubleshooting rows take it as their options, with
 * `networkDevice` at the top level, while `offlineTips` nests it under a key of the same name. A
 * change of shape here reaches both, and the parent rows below as well.
 */
const additionalData = { networkDevice: offlineNode };
/**
 * Options for both parent troubleshooting rows. The node sits one level down here, beside
 * `backButton` and `path`, unlike in the child rows.
 */
const offlineParent = {
  additionalData: { ...additionalData, backButton: true, path: "vantrel_router_admin" },
};
/**
 * The outcome of a channel search, handed to `channelOptimizerResult` and `channelDetails` as an
 * option so that neither has to run a search first. The radio moves from channel 36 to 149, so the
 * old and the new value can be told apart on the screen.
 */
const selectedChannels = [
  {
    deviceID: "1",
    deviceName: hostile("Node"),
    isOptimized: true,
    channels: [{ radioID: "RADIO_5GHz", band: "5GHz", channel: 36, optimizedChannel: 149 }],
  },
];
/**
 * Called with the name of a state, it gives the row for that state's screen. The six connectivity
 * rows made this way share this device and these credentials; `retryConnection` is a plain row and
 * gets neither.
 */
const monitor = statesOf(monitorTable, {
  device: { routerName: hostileSsid, modelNumber: "QX300" },
  credentials: { loginType: "local" },
});

/**
 * Reserves an address for each connection of each device. The tour reaches `reserved` by tapping
 * the first `.device` and then `.reserved`, so reserving for all of them keeps the row from
 * depending on which device is listed first. A device with two connections gets two reservations,
 * and one without connections gets none.
 */
function reserveAddresses({ router: { devices, settings } }: World): void {
  // Replaces the whole list, so earlier reservations are gone. The default for `ipAddress` covers
  // a connection that has none, and such a connection is still reserved, by its MAC address.
  settings.lan.dhcpSettings.reservations = devices.entries.flatMap(({ connections }) =>
    connections.map(({ macAddress, ipAddress = "" }) => ({
      macAddress,
      ipAddress,
      description: "W".repeat(63),
    })),
  );
}

/**
 * Gives the Wi-Fi tour a guest network that is on and a filter with an entry, since a feature that
 * is off or empty may show less to measure.
 */
function switchOnGuestsAndFilter({ router: { settings } }: World): void {
  settings.guestNetwork.isGuestNetworkEnabled = true;
  // Merges into the existing filter object, so its other fields keep their values, while the list
  // of addresses is replaced by this single one.
  Object.assign(settings.macFilter, { macFilterMode: "Deny", macAddresses: ["02:AB:00:00:00:01"] });
}

/** Only a router with a sign-in page for its guests counts them. */
function limitGuests({ router: { settings } }: World): void {
  // The current limit has to be one of the values on offer, as 5 is here, for the options screen
  // to have a selected choice.
  const limits = { maxSimultaneousGuests: 5, maxSimultaneousGuestsValues: [5, 10, 50] };
  // Merged in place, so the `radios` used in the next line are still those of the simulated
  // router.
  Object.assign(settings.guestNetwork, { isGuestNetworkEnabled: true, ...limits });
  // Each radio holds its own guest password, so setting it on one would leave the others as they
  // were.
  for (const radio of settings.guestNetwork.radios) radio.guestPassword = "welcome";
}

/**
 * Prepares the router for the tour of internet, ports and speed in one go. Its rows share one
 * world, so these settings must suit all of them together: a connection type with further
 * settings, a rule to open and a device with priority.
 */
function fillSettings(world: World): void {
  const { devices, settings } = world.router;
  orders.lineIs(world, { kind: "any" });
  // The connection type and `tpSettings` belong together. The rows for the connection mode, the
  // PPTP address and the MTU are all reached by links on the additional settings, which are opened
  // from this connection's screen.
  settings.wan.wanType = "PPTP";
  // The server's address comes from a block reserved for documentation, so it belongs to no real
  // host. `KeepAlive` goes with the 30 seconds after which to reconnect.
  settings.wan.tpSettings = {
    useStaticSettings: false,
    server: "198.51.100.7",
    username: hostile("User"),
    password: hostile("key"),
    behavior: "KeepAlive",
    reconnectAfterSeconds: 30,
  };
  // The row `singlePortForwardingRuleView` taps an existing `.rule`, and `protocolView` continues
  // from there, so both depend on this entry. The two port range screens open theirs with
  // `.addRule` and need none prepared. The rule sends outside port 8080 to port 80 of the first
  // address that DHCP hands out, which keeps it inside the local network if the simulator's range
  // changes.
  settings.singlePorts.rules = [
    {
      isEnabled: true,
      description: hostile("Server", 32),
      protocol: "TCP",
      internalServerIPAddress: settings.lan.dhcpSettings.firstClientIPAddress,
      externalPort: 8080,
      internalPort: 80,
    },
  ];
  // Looked up by name, so renaming the device in the simulator breaks the link. A missing device
  // or one without interfaces does not throw here; the rule below would then carry an empty
  // address.
  const macAddress = devices.find("Game console")?.knownInterfaces[0]?.macAddress ?? "";
  settings.qos.isQoSEnabled = true;
  // Replaces all device rules, leaving one device with priority. `prioritizeDevices` is reached
  // from the index by `.addDevices`.
  settings.qos.deviceRules = [{ macAddress, description: "", priority: "High", trafficType: "Video" }];
}

/**
 * Runs of one wide letter without a space offer no place to break a line between words, so a
 * heading or body that neither wraps inside words nor shortens its text sticks out. The body has
 * 200 letters, the other texts 64 each.
 */
const publishNews = (world: World) =>
  orders.newsAre(world, {
    subject: "W".repeat(64),
    contents: [{ category: "W".repeat(64), items: [{ title: "W".repeat(64), body: "W".repeat(200) }] }],
  });

/**
 * Gives two devices a rule each, so that whichever one `.openRule` opens, there is another device
 * with sites of its own for `selectOtherDeviceRules`.
 */
function blockSites(world: World): void {
  // Each site is made from the device's name, which keeps the two apart. "Game console" gives
  // "gam", padded with 19 letters to 22, and the ending makes 30 characters without a space. The
  // ending is a top-level domain reserved for examples, so no real site is named.
  for (const name of ["Leo's tablet", "Game console"])
    orders.deviceGetsRule(world, {
      name,
      sites: [`${name.slice(0, 3).toLowerCase().padEnd(22, "w")}.example`],
    });
}

/**
 * `reach` follows `via` back through the rows of the same tour, then taps its way forward. For
 * `previousSchedules` it goes back over `adjacentSchedules`, `scheduledPause` and `deviceHandle`
 * to the widget's first screen, then taps `.openRule`, `.schedulePause`, `.addSchedule`, an
 * unpressed day, `.save`, `.accept`, `.addSchedule` and `.previous`. A changed selector in an
 * early row therefore fails each row that builds on it. A first entry without a row in its own
 * tour is opened directly by its path, without `via` or options, so rows that build on each other
 * belong in one tour.
 */
const homeTours = {
  "dashboard, devices and help": {
    start: { signedIn: "local", scene: ["bedtime", "usbDrives"], arrange: reserveAddresses },
    rows: {
      vantrel_homescreen: { stays: "the app starts here" },
      "vantrel_homescreen/helpInfo": {},
      "vantrel_homescreen/internetSlow": { stays: "the app starts here" },
      vantrel_devicelist: {},
      "vantrel_devicelist/detail": { via: ["vantrel_devicelist", ".device"] },
      "vantrel_devicelist/editDeviceIcon": { via: ["vantrel_devicelist/detail", ".changeIcon"] },
      "vantrel_devicelist/helpInfo": {},
      "vantrel_devicelist/offline": {},
      "vantrel_devicelist/reserved": { via: ["vantrel_devicelist/detail", ".reserved"] },
      vantrel_external_storage: {},
      "vantrel_external_storage/authentication": {},
      "vantrel_external_storage/helpInfo": {},
      "vantrel_external_storage/networkFileSharing": {},
      vantrel_help: {},
      "vantrel_help/about": {},
      "vantrel_help/legal": {},
      "vantrel_help/privacyPledge": {},
      vantrel_store: {},
      vantrel_add_devices: {},
      "vantrel_add_devices/factoryResetSystem": {},
      "vantrel_add_devices/multipleNetworks": {},
      "vantrel_add_devices/replaceSystemInfo": {},
      "vantrel_add_devices/setupSelection": {},
      "vantrel_add_devices/turnOffDfs": {},
      "vantrel_bridgemode/index": {},
      vantrel_parts: {},
      "vantrel_parts/form": {},
      "vantrel_parts/openForm": {},
      "vantrel_parts/longForm": {},
    },
  },
  "Wi-Fi": {
    start: { signedIn: "local", scene: ["everyService", "triBand"], arrange: switchOnGuestsAndFilter },
    rows: {
      vantrel_wireless: {},
      "vantrel_wireless/advancedSettings": { via: ["vantrel_wireless", ".advancedSettings"] },
      "vantrel_wireless/advancedSettingsOptions": { via: ["vantrel_wireless/advancedSettings", ".option"] },
      "vantrel_wireless/security": { via: ["vantrel_wireless/advancedSettings", link("security")] },
      "vantrel_wireless/bandSteeringMode": { via: ["vantrel_wireless", ".bandSteeringMode"] },
      "vantrel_wireless/dfs": {},
      "vantrel_wireless/mlo": {},
      "vantrel_wireless/wps": {},
      "vantrel_wireless/wpsPin": {},
      "vantrel_wireless/helpInfo": {},
      "vantrel_wireless/channelOptimizer": {},
      "vantrel_wireless/channelOptimizerResult": { options: { selectedChannels } },
      "vantrel_wireless/channelDetails": { options: { selectedChannels } },
      vantrel_guest_access: {},
      "vantrel_guest_access/helpInfo": {},
      vantrel_mac_filtering: {},
      "vantrel_mac_filtering/macFilterModeView": {
        via: ["vantrel_mac_filtering", ".startEditing", link("macFilterModeView")],
      },
      "vantrel_mac_filtering/deviceListView": { via: ["vantrel_mac_filtering", link("deviceListView")] },
      vantrel_advanced_settings: {},
      "vantrel_advanced_settings/helpInfo": {},
    },
  },
  "internet, ports and speed": {
    start: { signedIn: "local", scene: "everyService", arrange: fillSettings },
    rows: {
      vantrel_node_internet_settings: {},
      "vantrel_node_internet_settings/connectionTypeView": {
        via: ["vantrel_node_internet_settings", ".connectionType"],
      },
      "vantrel_node_internet_settings/ipv6WanTypesView": { via: ["vantrel_node_internet_settings", ".ipv6"] },
      "vantrel_node_internet_settings/additionalSettingsView": {
        via: ["vantrel_node_internet_settings", ".additional"],
      },
      "vantrel_node_internet_settings/connectionModeView": {
        via: ["vantrel_node_internet_settings/additionalSettingsView", link("connectionModeView")],
      },
      "vantrel_node_internet_settings/pptpIPAddressView": {
        via: ["vantrel_node_internet_settings/additionalSettingsView", link("pptpIPAddressView")],
      },
      "vantrel_node_internet_settings/mtuView": {
        via: ["vantrel_node_internet_settings/additionalSettingsView", link("mtuView")],
      },
      "vantrel_node_internet_settings/helpInfo": {},
      vantrel_local_network_settings: {},
      "vantrel_local_network_settings/dnsMode": { via: ["vantrel_local_network_settings", link("dnsMode")] },
      "vantrel_local_network_settings/linkAggregation": {},
      vantrel_safe_browsing: {},
      vantrel_port_settings: {},
      "vantrel_port_settings/singlePortForwardingView": {},
      "vantrel_port_settings/portRangeForwardingView": {},
      "vantrel_port_settings/portRangeTriggeringView": {},
      "vantrel_port_settings/singlePortForwardingRuleView": {
        via: ["vantrel_port_settings/singlePortForwardingView", ".rule"],
      },
      "vantrel_port_settings/portRangeForwardingRuleView": {
        via: ["vantrel_port_settings/portRangeForwardingView", ".addRule"],
      },
      "vantrel_port_settings/portRangeTriggeringRuleView": {
        via: ["vantrel_port_settings/portRangeTriggeringView", ".addRule"],
      },
      "vantrel_port_settings/protocolView": {
        via: ["vantrel_port_settings/singlePortForwardingRuleView", ".protocol"],
      },
      "vantrel_port_settings/deviceListView": {
        via: ["vantrel_port_settings/portRangeForwardingRuleView", ".optional-link"],
      },
      vantrel_prioritization: {},
      "vantrel_prioritization/index": {},
      "vantrel_prioritization/videoCalls": {},
      "vantrel_prioritization/prioritizeDevices": { via: ["vantrel_prioritization/index", ".addDevices"] },
      "vantrel_prioritization/helpInfo": {},
      "vantrel_prioritization/manualSpeedTest": {},
      vantrel_nodes_speed_test: {},
      "vantrel_nodes_speed_test/helpInfo": {},
      "vantrel_nodes_speed_test/intro": {},
      "vantrel_nodes_speed_test/introThirdParty": {},
      "vantrel_nodes_speed_test/selection": {},
    },
  },
  administration: {
    start: { signedIn: "local", scene: ["everyService", "meshOfEight", "updateAvailable"] },
    rows: {
      vantrel_router_admin: {},
      "vantrel_router_admin/helpInfo": {},
      "vantrel_router_admin/nodes": {},
      "vantrel_router_admin/routerDetails": { via: ["vantrel_router_admin/nodes", ".tree button"] },
      "vantrel_router_admin/signalStrengthOverview": {},
      "vantrel_router_admin/mloDescription": {},
      "vantrel_router_admin/nodeSettings": {},
      "vantrel_router_admin/nodeNames": {},
      "vantrel_router_admin/editNodeName": { via: ["vantrel_router_admin/nodeNames", ".nodeNameCell"] },
      "vantrel_router_admin/nodeArrangement": {},
      "vantrel_router_admin/nodeLight": {},
      "vantrel_router_admin/nodeLightNew": {},
      "vantrel_router_admin/lightGuide": {},
      "vantrel_router_admin/advanced": {},
      "vantrel_router_admin/routerPassword": {},
      "vantrel_router_admin/scheduledRestart": {},
      "vantrel_router_admin/diagnostics": {},
      "vantrel_router_admin/reportPreview": {},
      "vantrel_router_admin/reportPreviewHelp": {},
      "vantrel_router_admin/cloudError": {},
      "vantrel_router_admin/report": {},
      "vantrel_router_admin/reportTopics": {
        options: {
          title: hostile("Topic"),
          requestId: "1",
          selections: [{ optVal: "a", value: hostile("Issue") }],
        },
      },
      "vantrel_router_admin/chooseRegion": {},
      "vantrel_router_admin/selectedCountry": { options: { selectedCountry: "US" } },
      "vantrel_router_admin/timeZoneSettings": {},
      "vantrel_router_admin/powerTableSettings": {},
    },
  },
  "parental controls and security": {
    start: { signedIn: "cloud", scene: "networkSecurity", arrange: blockSites },
    rows: {
      vantrel_parental_controls: {},
      "vantrel_parental_controls/deviceList": {},
      "vantrel_parental_controls/scheduledPause": {
        via: ["vantrel_parental_controls/deviceHandle", ".schedulePause"],
      },
      "vantrel_parental_controls/editSchedule": {
        via: ["vantrel_parental_controls/scheduledPause", ".range"],
      },
      "vantrel_parental_controls/previousSchedules": {
        via: ["vantrel_parental_controls/adjacentSchedules", ".accept", ".addSchedule", ".previous"],
      },
      "vantrel_parental_controls/adjacentSchedules": {
        via: [
          "vantrel_parental_controls/scheduledPause",
          ".addSchedule",
          '.day[aria-pressed="false"]',
          ".save",
        ],
      },
      "vantrel_parental_controls/deviceHandle": { via: ["vantrel_parental_controls", ".openRule"] },
      "vantrel_parental_controls/editWebsites": {
        via: ["vantrel_parental_controls/deviceHandle", ".websites"],
      },
      "vantrel_parental_controls/selectOtherDeviceRules": {
        via: ["vantrel_parental_controls/editWebsites", link("selectOtherDeviceRules")],
      },
      "vantrel_parental_controls/setBastionFilters": {},
      "vantrel_parental_controls/bastionFilterBlockingIntro": {},
      vantrel_network_security: {},
      "vantrel_network_security/networkSecuritySettings": {},
      "vantrel_network_security/networkThreatsDetails": {},
      "vantrel_network_security/maliciousWebsitesDetails": {},
    },
  },
  "motion and account": {
    start: { signedIn: "cloud", scene: "motion", arrange: publishNews },
    rows: {
      vantrel_monitoring: {},
      "vantrel_monitoring/helpInfo": {},
      "vantrel_monitoring/tips": {},
      "vantrel_monitoring/historical": {},
      "vantrel_monitoring/calendar": {},
      "vantrel_monitoring/settings": {},
      "vantrel_monitoring/sensitivity": {},
      "vantrel_monitoring/scheduleList": {},
      "vantrel_monitoring/scheduleEdit": { via: ["vantrel_monitoring/scheduleList", ".create"] },
      "vantrel_monitoring/manageDevices": {},
      "vantrel_monitoring/deviceList": {},
      "vantrel_monitoring/addDeviceTips": {},
      "vantrel_monitoring/addDeviceHelp": {},
      "vantrel_monitoring/addDevicesIntroOneNode": {},
      "vantrel_monitoring/lonelyDevice": { options: { lonelyViewType: "noCompatibleDevices" } },
      vantrel_account: {},
      "vantrel_account/helpInfo": {},
      "vantrel_account/selectCountryCode": {},
      "vantrel_account/twoStepVerification": {},
      "vantrel_account/twoSVEnabled": {},
      "vantrel_account/twoSVEnterPhoneNumber": {},
      "vantrel_account/twoSVEnterVerificationCode": {},
      vantrel_notifications: {},
      "vantrel_notifications/helpInfo": {},
      vantrel_tallyo: {},
      // Last, since going back signs in anew.
      "vantrel_login/confirmRouterAssociation": {},
    },
  },
  troubleshooting: {
    start: { signedIn: "local" },
    rows: {
      "vantrel_troubleshooting/startCheckYourSetup": {},
      "vantrel_troubleshooting/unplugYourModem": {},
      "vantrel_troubleshooting/restartModem": {},
      "vantrel_troubleshooting/connected": {},
      // It leaves by itself once the line is back.
      "vantrel_troubleshooting/contactISP": { before: orders.internetDown },
      "vantrel_troubleshooting/offlineTips": {
        before: orders.internetUp,
        options: { deviceName: offlineNode.friendlyName, additionalData },
      },
      "vantrel_troubleshooting/troubleshooter": {},
      "vantrel_troubleshooting/confirmNotNetwork": {},
      "vantrel_troubleshooting/checkDevice": {},
      "vantrel_troubleshooting/stillHaveIssues": {},
      "vantrel_troubleshooting/externalSpeedTest": {},
      vantrel_nodes_child_troubleshooting: { options: additionalData },
      "vantrel_nodes_child_troubleshooting/troubleSolution": {
        options: { ...additionalData, templateToRender: "moveNode" },
      },
      vantrel_nodes_parent_troubleshooting: { options: offlineParent },
      "vantrel_nodes_parent_troubleshooting/contactISP": { options: offlineParent },
      "vantrel_connectivity/deviceOffline": monitor("deviceOffline"),
      "vantrel_connectivity/errorNoData": monitor("errorNoData"),
      "vantrel_connectivity/localNotBehindRouter": monitor("localNotBehindRouter"),
      "vantrel_connectivity/offline": monitor("offline"),
      "vantrel_connectivity/offlineTroubleshooting": monitor("offlineTroubleshooting"),
      "vantrel_connectivity/retryConnection": {},
      "vantrel_connectivity/routerRestart": monitor("routerRestart"),
      "vantrel_troubleshooting/tryToReconnect": { before: (world) => orders.internetDown(world, {}) },
    },
  },
  "signing in": {
    start: {},
    rows: {
      vantrel_login: { stays: "the app starts here" },
      "vantrel_login/addPhoneNumber": { stays: "it only leads on" },
      "vantrel_login/adminLogin": {},
      "vantrel_login/asociateNetwork": {},
      "vantrel_login/checkLocalConnection": {},
      "vantrel_login/cloudLogin": {},
      "vantrel_login/createNodePassword": {},
      "vantrel_login/enterNodePin": {},
      "vantrel_login/forgotPassword": {},
      "vantrel_login/login2": {},
      "vantrel_login/login2/showLocal": { shows: "vantrel_login/login2" },
      "vantrel_login/nativeSetup": { stays: "the app starts here" },
      "vantrel_login/nodesLogin": { shows: "vantrel_login", stays: "the app starts here" },
      "vantrel_login/notifyAccountHolder": {},
      "vantrel_login/resetRouterPassword": {},
      "vantrel_login/routerAssociation": {},
      "vantrel_login/routerTips": {},
      "vantrel_login/selectLogin": {},
      "vantrel_login/signup": {},
      "vantrel_login/twoSVChooseDeliveryMethod": {},
      "vantrel_login/twoSVEnterVerificationCode": {},
    },
  },
  "two homes, two routers": {
    start: { signedIn: "cloud", scene: ["twoHomes", "secondRouter"] },
    rows: {
      "vantrel_login/localSelect": {},
      "vantrel_login/networkSelectPage": {},
      "vantrel_login/noAssociatedNetworks": { stays: "it only leads on" },
      "vantrel_login/networkSelect": {},
    },
  },
  "a single router": {
    start: { signedIn: "local", scene: "plainRouter", arrange: limitGuests },
    rows: {
      "vantrel_guest_access/guestsOptions": { via: ["vantrel_guest_access", ".guestsOptions"] },
      "vantrel_setup/successSetup": {},
    },
  },
  "an older router": {
    start: { scene: "olderRouter" },
    rows: {
      vantrel_setup: { stays: "the app starts here" },
    },
  },
  "an iPhone": {
    start: { signedIn: "cloud", platform: "iPhone" },
    rows: {
      vantrel_debug: {},
      vantrel_homekit: {},
      "vantrel_homekit/chooseHome": {},
      "vantrel_homekit/combineRadios": {},
    },
  },
} satisfies Record<string, Tour>;

/** Every screen of the app, and how to get there. `table.test.ts` fails for a screen without a row. */
export const tours: Record<string, Tour> = { ...homeTours, ...setupTours };
