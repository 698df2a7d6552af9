/*
 * Builds the table of saves for the Wi-Fi's screens and the guest tile on the dashboard. Forms
 * have an `edit` that is entered once, while switches that save at once put everything into
 * `save`. What arrived is read from the settings of `world.router`.
 */
import { chosen, enters, flips, type Save, type Saves, showing, switched, toggle, type, until } from "./row";

/**
 * For the two forms that ask a question after Save. The other forms here use the default tap on
 * Save.
 */
const save = ["Save", "Continue"];

/** Its screen makes way for the advanced settings after a save, and after a lost connection. */
const radioFeature = (name: string, screen: Save["screens"][0]): Omit<Save, "isSaved"> => ({
  screens: ["vantrel_wireless/advancedSettings", screen],
  save: [async (app) => app.path === screen || app.tap(`(${name})`), toggle(name), "Continue"],
  // Either place will do: the switch on the feature's own screen, or its line in the advanced
  // settings, such as "(DFS) On".
  shows: (app) => switched(name, true)() || showing(`(${name}) On`)(app),
  confirms: "Saved",
});

export const wifiSaves: Saves = {
  "the Wi-Fi's name": {
    screens: ["vantrel_wireless"],
    ...enters("Wi-Fi Name", "Sea breeze"),
    save,
    isSaved: ({ router }) => router.networkName === "Sea breeze",
    confirms: "Saved",
    // The channel lies beside the name in the same radio's settings. If another phone sets it to 6
    // during the edit, saving the name must not bring the old channel back.
    meanwhile: ({ router }) => [router.settings.radios.radios[0]?.settings ?? {}, { channel: 6 }],
  },
  "a radio's channel": {
    start: { scene: "plainRouter" },
    screens: ["vantrel_wireless", "vantrel_wireless/advancedSettings"],
    reach: [/^Advanced/],
    edit: [/^Channel\s+Auto/, /^6 - /],
    // The `^` in the edit keeps the tap from landing on a channel such as 36, whose text also
    // contains "6 - ".
    isSaved: ({ router }) => router.settings.radios.radios[0]?.settings.channel === 6,
    shows: showing("6 - 2.437 GHz"),
    confirms: "Saved",
  },
  DFS: {
    ...radioFeature("DFS", "vantrel_wireless/dfs"),
    isSaved: ({ router }) => router.settings.dfs.isDFSEnabled,
  },
  MLO: {
    start: { scene: "multiLink" },
    ...radioFeature("MLO", "vantrel_wireless/mlo"),
    isSaved: ({ router }) => router.settings.mlo.isMLOEnabled,
  },
  WPS: {
    screens: ["vantrel_wireless/wps"],
    ...flips("WPS", false),
    // Negated because this row turns the feature off, so WPS has to be on at the start.
    isSaved: ({ router }) => !router.settings.wps.enabled,
  },
  "the guest Wi-Fi": {
    screens: ["vantrel_guest_access"],
    edit: [toggle("Guest Access"), type("Wi-Fi Name", "Sea breeze")],
    isSaved: ({ router }) => router.settings.guestNetwork.radios[0]?.guestSSID === "Sea breeze",
    shows: showing("Sea breeze"),
    confirms: "Saved.",
    // The other phone hides the guest network's name in the same record that receives the new one.
    meanwhile: ({ router }) => [router.settings.guestNetwork.radios[0] ?? {}, { broadcastGuestSSID: false }],
  },
  "the guest Wi-Fi's tile": {
    screens: ["vantrel_homescreen"],
    ...flips("Guest Access", true),
    isSaved: ({ router }) => router.settings.guestNetwork.isGuestNetworkEnabled,
  },
  "the MAC filter": {
    screens: ["vantrel_mac_filtering"],
    edit: ["Edit", type("MAC address", "AA:BB:CC:DD:EE:01"), "Add a Rule"],
    // Counts on an empty list at the start: one rule makes the length 1.
    isSaved: ({ router }) => router.settings.macFilter.macAddresses.length === 1,
    shows: showing("AA:BB:CC:DD:EE:01"),
    confirms: "Saved",
  },
  "the transmit region": {
    screens: ["vantrel_router_admin/powerTableSettings"],
    edit: [until("Canada"), "Canada"],
    save,
    isSaved: ({ router }) => router.settings.powerTable.country === "CAN",
    shows: chosen("Canada"),
    confirms: "Saved",
  },
};
