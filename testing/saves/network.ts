/*
 * Describes edits to the internet connection, the local network, port rules and priorities as rows
 * for the test runner. Port rules of three kinds share one description, from which both the
 * starting rule and the screen names are derived. Most probes read the router's settings directly,
 * so they hold the new value only after a write has arrived. Rows that carry a meanwhile entry
 * also name a change from another phone, which the save has to leave in place.
 */
import type { World } from "../../simulator/world";
import { click, enters, flips, type Save, type Saves, showing, switched, toggle, type } from "./row";

const confirms = "Settings successfully saved";
/**
 * Two taps make up this save: "Save" first, then "Continue" on the question that follows.
 */
const save = ["Save", "Continue"];

/**
 * The fields that both kinds of forwarding share; a triggered range names no device and does
 * without them.
 */
const device = { isEnabled: true, protocol: "Both", internalServerIPAddress: "192.168.1.20" };
/**
 * The keys are also the names of the lists in the router's settings, and view is the stem of the
 * screen names. For singlePorts the stem gives singlePortForwardingView for the list and
 * singlePortForwardingRuleView for the rule.
 */
const portRules = {
  singlePorts: { view: "singlePortForwarding", rule: { ...device, externalPort: 8080, internalPort: 80 } },
  portRanges: {
    view: "portRangeForwarding",
    rule: { ...device, firstExternalPort: 5000, lastExternalPort: 5010 },
  },
  portTriggers: {
    view: "portRangeTriggering",
    rule: {
      ...{ isEnabled: true, firstTriggerPort: 6000, lastTriggerPort: 6010 },
      ...{ firstForwardedPort: 7000, lastForwardedPort: 7010 },
    },
  },
} as const;
type PortList = keyof typeof portRules;

/**
 * Puts exactly one rule named "Web" into the list, replacing those of the scene, so that the
 * probes can rely on index 0 and on the length.
 */
const withWebRule = (list: PortList) => ({
  arrange: ({ router }: World) =>
    Object.assign(router.settings[list], { rules: [{ ...portRules[list].rule, description: "Web" }] }),
});

/**
 * Builds the row for renaming "Web" to "Porch" in any of the three lists, since only the list and
 * the screens differ.
 */
function renamedRule(list: PortList): Save {
  const { view } = portRules[list];
  return {
    start: withWebRule(list),
    screens: [`vantrel_port_settings/${view}View`, `vantrel_port_settings/${view}RuleView`],
    reach: ["Web"],
    ...enters("Application name", "Porch"),
    // A list without rules yields undefined here and so counts as not renamed.
    isSaved: ({ router }) => router.settings[list].rules[0]?.description === "Porch",
    confirms: "Changes saved.",
  };
}

function withPriority({ router: { devices, settings } }: World): void {
  // A priority rule refers to its device by MAC address, so the address is taken from the first
  // known interface of the console.
  const macAddress = devices.find("Game console")?.knownInterfaces[0]?.macAddress;
  // Switches priority on with one device in the list, which gives the rows below something to turn
  // off, add to or remove.
  Object.assign(settings.qos, {
    ...{ isQoSEnabled: true, downstreamBandwidthbps: 1e8, upstreamBandwidthbps: 1e7 },
    deviceRules: [{ macAddress, description: "Game console", priority: "High", trafficType: "Video" }],
  });
}

export const networkSaves: Saves = {
  "the internet connection": {
    screens: [
      "vantrel_node_internet_settings",
      "vantrel_node_internet_settings/additionalSettingsView",
      "vantrel_node_internet_settings/mtuView",
      "vantrel_node_internet_settings/connectionModeView",
      "vantrel_node_internet_settings/pptpIPAddressView",
    ],
    edit: [
      ...["Connection Type", /^PPTP/, type("Server IP address", "198.51.100.9")],
      ...[type("Username", "maya"), type("Password", "low-tide-42"), "Additional Settings"],
      ...["MTU", "Manual", type("Size", "1400"), "Save"],
      ...["Connection Mode", type("Redial period", "45"), "Save"],
      ...["IP Address", "Back", "Save"],
    ],
    // Checks the type together with the MTU from an inner screen, so a write that drops the
    // additional settings does not pass. The Save taps within the edit only close those inner
    // screens; the router must stay unchanged until the save that follows.
    isSaved: ({ router }) => router.settings.wan.wanType === "PPTP" && router.settings.wan.mtu === 1400,
    shows: showing("198.51.100.9"),
    confirms,
  },
  "the local network": {
    screens: ["vantrel_local_network_settings"],
    ...enters("Client lease time", "777"),
    save,
    // The typed text "777" has to arrive as a number.
    isSaved: ({ router }) => router.settings.lan.dhcpSettings.leaseMinutes === 777,
    confirms,
    // The lease time belongs to the same LAN settings as the host name, so both changes have to
    // survive side by side.
    meanwhile: ({ router }) => [router.settings.lan, { hostName: "Lighthouse" }],
  },
  "link aggregation": {
    start: { scene: "plainRouter" },
    screens: ["vantrel_local_network_settings/linkAggregation"],
    ...flips("Enable Aggregation", true),
    // Returns the flag as it is, since the runner only needs a truthy or falsy value.
    isSaved: ({ router }) => router.settings.linkAggregation.isEnabled,
  },
  "safe browsing": {
    screens: ["vantrel_safe_browsing"],
    save: [toggle("Safe Browsing"), ...save],
    // Any DNS server in the first place counts, so the scene must start without one. The switch is
    // turned as part of the save, which lets the runner expect the old position before it.
    isSaved: ({ router }) => router.settings.lan.dhcpSettings.dnsServer1,
    shows: switched("Safe Browsing", true),
    confirms: "Settings saved",
    meanwhile: ({ router }) => [router.settings.lan, { hostName: "Lighthouse" }],
  },
  "a forwarded port": renamedRule("singlePorts"),
  "a forwarded range": renamedRule("portRanges"),
  "a triggered range": renamedRule("portTriggers"),
  "deleting marked port rules": {
    start: withWebRule("singlePorts"),
    screens: ["vantrel_port_settings/singlePortForwardingView"],
    edit: ["Edit", toggle("Web")],
    save: ["Delete", "Delete"],
    // Holds for an empty list only, and the single arranged rule makes that the result of one
    // deletion.
    isSaved: ({ router }) => router.settings.singlePorts.rules.length === 0,
    // Counts the rules that are not marked. Before the save the only rule is marked, and
    // afterwards there is none, so zero fits both the edit and the result.
    shows: (app) => app.all('.rule:not([aria-checked="true"])').length === 0,
  },
  "priority by device": {
    start: { arrange: withPriority },
    screens: ["vantrel_prioritization/index"],
    ...flips("Prioritize Devices", false),
    isSaved: ({ router }) => !router.settings.qos.isQoSEnabled,
    // The bandwidth is arranged as 1e7 and changed to 2e7, so a save that wrote back the earlier
    // settings would be noticed.
    meanwhile: ({ router }) => [router.settings.qos, { upstreamBandwidthbps: 2e7 }],
  },
  "a device's priority": {
    start: { arrange: withPriority },
    screens: ["vantrel_prioritization", "vantrel_prioritization/prioritizeDevices"],
    reach: ["Add"],
    edit: [toggle("Vacuum")],
    // The console is already in the list, so adding the vacuum makes two.
    isSaved: ({ router }) => router.settings.qos.deviceRules.length === 2,
    // The switch shows the choice before the save, and the list of entries shows it afterwards.
    shows: (app) => switched("Vacuum", true)() || app.texts(".entries").join().includes("Vacuum"),
  },
  "removing a device's priority": {
    start: { arrange: withPriority },
    screens: ["vantrel_prioritization"],
    save: [click(".trash"), click(".slidingButtons .delete")],
    // The first click opens the buttons and the second deletes. Both go by selector, and the only
    // arranged entry leaves an empty list behind.
    isSaved: ({ router }) => router.settings.qos.deviceRules.length === 0,
    shows: showing("Add up to 3 devices"),
  },
  "priority for video calls": {
    start: { scene: "videoCalls" },
    screens: ["vantrel_prioritization/videoCalls"],
    ...flips("Video Calls", true),
    // Reads the setting that the switch writes, and needs the scene to start with it off.
    isSaved: ({ router }) => router.settings.lvvp.isEnabled,
  },
};
