/*
 * Describes edits to devices, address reservations, parental controls and network security as rows
 * for the test runner. The small readers at the top fetch the live router settings at each call,
 * so a probe sees the state after the latest write. Rows about pauses and websites share the
 * bedtime scene and the steps that open one tablet, and add their own steps to these. Where a save
 * leads to another screen, shows accepts either the edit before it or the result after it.
 */
import { orders } from "../../simulator/orders";
import { accessOf } from "../../simulator/router/rules";
import type { World } from "../../simulator/world";
import { leo } from "../parentalControls";
import { enters, flips, type Save, type Saves, showing, switched, toggle, until } from "./row";

/**
 * The path is followed again at each call, so a list that a write has replaced is not read in its
 * old form.
 */
const reservations = ({ router }: World) => router.settings.lan.dhcpSettings.reservations;
const rules = ({ router }: World) => router.settings.parentalControl.rules;
/**
 * Asks for the rules as they apply to one device, so a site blocked on another device does not
 * count.
 */
const sites = ({ router }: World) => accessOf(router, leo).blockedSites;
const bedtime = { scene: "bedtime" } as const;
const tablet = [/Leo's tablet/, until("Schedule a Pause")];
/**
 * Extends the steps for the tablet instead of repeating them, so a change in how the tablet is
 * opened reaches the schedule rows too.
 */
const schedules = [...tablet, "Schedule a Pause"];

/**
 * Stores a template for Saturday from 13:00 to 15:00, which the row for previous schedules later
 * picks by its text "1:00 pm". It has to run before the steps that open the list of templates.
 */
async function rememberSaturday(): Promise<void> {
  const { addTemplate } = await import("../../src/shared/dbManager");
  addTemplate({
    days: ["saturday"],
    startHour: 13,
    startMinutes: 0,
    endHour: 15,
    endMinutes: 0,
    endNextDay: false,
  });
}

/**
 * Builds the same row for two screens, since the page and the tile change one setting and can
 * share one probe.
 */
const parentalSwitch = (screen: Save["screens"][0]): Save => ({
  start: bedtime,
  screens: [screen],
  ...flips("Parental Controls", false),
  isSaved: ({ router }) => !router.settings.parentalControl.isParentalControlEnabled,
});

export const deviceSaves: Saves = {
  "a device's name": {
    screens: ["vantrel_devicelist", "vantrel_devicelist/detail"],
    reach: ["Printer"],
    ...enters(/name/i, "Inkwell"),
    // Returns the device found under its new name, or nothing, and the runner takes that as true
    // or false.
    isSaved: ({ router }) => router.devices.find("Inkwell"),
    confirms: "Saved",
  },
  "reserving an address": {
    screens: ["vantrel_devicelist"],
    reach: ["Printer"],
    save: ["Reserve DHCP"],
    // The row expects one reservation in total, so its start must have none.
    isSaved: (world) => reservations(world).length === 1,
    shows: showing("Reserved IP"),
    confirms: "Reserved IP",
    // Gives the record that another phone changes and the change itself. Reservations sit inside
    // the same LAN settings, so a save that wrote back an older copy of them would lose the host
    // name, and the runner checks that it survives.
    meanwhile: ({ router }) => [router.settings.lan, { hostName: "Lighthouse" }],
  },
  "a reserved address": {
    screens: ["vantrel_devicelist", "vantrel_devicelist/reserved"],
    reach: ["Printer", "Reserve DHCP", (app) => app.wait(30), "Reserved IP"],
    ...enters(/address/i, "192.168.1.77"),
    // The reservation is made within reach, so the list already has an entry whose address this
    // row can change.
    isSaved: (world) => reservations(world)[0]?.ipAddress === "192.168.1.77",
  },
  "clearing an offline device": {
    screens: ["vantrel_devicelist/offline"],
    edit: ["Edit", toggle("Old phone")],
    save: ["Clear"],
    isSaved: ({ router }) => !router.devices.find("Old phone"),
    // The marked tile stands for the edit before the save, and the missing name for the result
    // after it.
    shows: (app) => switched("Old phone", true)() || !showing("Old phone")(app),
  },
  "the switch of parental controls": parentalSwitch("vantrel_parental_controls"),
  "the tile of parental controls": parentalSwitch("vantrel_homescreen"),
  "a pause": {
    start: bedtime,
    screens: ["vantrel_parental_controls"],
    reach: tablet,
    save: ["Pause Internet Access"],
    isSaved: ({ router }) => accessOf(router, leo).isBlocked,
    shows: showing("Internet paused"),
  },
  "the switch of the schedules": {
    start: bedtime,
    screens: ["vantrel_parental_controls"],
    reach: schedules,
    ...flips("SCHEDULED PAUSES", false),
    // A "0" in a day's string marks paused time, so the schedules are off once Monday holds none.
    isSaved: (world) => !rules(world)[0]?.wanSchedule.monday.includes("0"),
  },
  "a schedule of pauses": {
    start: bedtime,
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/editSchedule"],
    reach: [...schedules, /8:00 pm/],
    edit: ["Thurs"],
    // The pause begins at 8:00 pm and runs past midnight, so Friday's zeros belong to the night
    // that starts on Thursday. Unmarking Thursday is therefore checked on Friday.
    isSaved: (world) => !rules(world)[0]?.wanSchedule.friday.includes("0"),
    // While editing, four days remain pressed. In the list, "Wed" is then the last day named and
    // has no comma after it, whereas with Thursday still in the range a comma would follow.
    shows: (app) =>
      app.all(".day[aria-pressed=true]").length === 4 || /Wed(?!,)/.test(app.texts(".range").join()),
    confirms: "SAVED",
  },
  "a previous schedule": {
    start: bedtime,
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/previousSchedules"],
    reach: [rememberSaturday, ...schedules, "Add internet schedule", "Select from previous schedules"],
    edit: [toggle(/1:00 pm/)],
    // The template covers Saturday alone, so a zero there shows that it was applied.
    isSaved: (world) => rules(world)[0]?.wanSchedule.saturday.includes("0"),
    // In the list, the second range is the one that the template added to the existing one.
    shows: (app) => switched(/1:00 pm/, true)() || app.texts(".range").length === 2,
    confirms: "SAVED",
  },
  "a schedule that merges with the week": {
    start: bedtime,
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/adjacentSchedules"],
    reach: [...schedules, "Add internet schedule"],
    edit: ["Save"],
    save: ["Save"],
    // Asks for forty zeros in a row, so shorter blocks with a gap between them do not count as
    // merged. The first Save belongs to the edit and must leave the router unchanged; only the
    // second one writes.
    isSaved: (world) => rules(world)[0]?.wanSchedule.friday.includes("0".repeat(40)),
    shows: showing("11:00 pm"),
    confirms: "SAVED",
  },
  "the time zone before a new schedule": {
    start: {
      ...bedtime,
      arrange({ router }) {
        // Starts from a zone that differs from the one the app will send, so that the probe can
        // recognise the update by the change alone.
        router.settings.clock = { timeZoneID: "PST8", autoAdjustForDST: true };
      },
    },
    screens: ["vantrel_parental_controls"],
    reach: schedules,
    save: ["Add internet schedule", "Update router time"],
    isSaved: ({ router }) => router.settings.clock.timeZoneID !== "PST8",
    shows: showing("Router time:"),
  },
  "removing a device from parental controls": {
    start: bedtime,
    screens: ["vantrel_parental_controls"],
    reach: tablet,
    save: ["Remove from parental controls", "Remove"],
    // Needs the list to be empty, which holds because the tablet's rule is the only one in this
    // scene.
    isSaved: (world) => rules(world).length === 0,
    shows: (app) => !showing("Internet pauses on")(app),
  },
  "a blocked website": {
    start: bedtime,
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/editWebsites"],
    reach: [...tablet, "Block Specific Websites"],
    ...enters("Enter site address", "games.example"),
    isSaved: (world) => sites(world).length === 1,
  },
  "another device's websites": {
    start: {
      ...bedtime,
      // The console receives a rule with the site first, so that there is an address to choose
      // from. The probe then reads the tablet's own list, where the site must arrive.
      arrange: (world) => orders.deviceGetsRule(world, { name: "Game console", sites: ["games.example"] }),
    },
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/selectOtherDeviceRules"],
    reach: [...tablet, "Block Specific Websites", "Choose from sites already entered"],
    edit: [toggle("games.example")],
    isSaved: (world) => sites(world).length === 1,
    // The site is marked in the list of choices before the save, and stands among the tablet's own
    // sites afterwards.
    shows: (app) => switched("games.example", true)() || app.texts(".site bdi").includes("games.example"),
  },
  "the content filter": {
    start: { scene: ["contentFilter", "bedtime"] },
    screens: ["vantrel_parental_controls", "vantrel_parental_controls/setBastionFilters"],
    reach: [...tablet, (app) => app.open("vantrel_parental_controls/setBastionFilters")],
    edit: ["Next"],
    isSaved: ({ router }) => accessOf(router, leo).blockedCategories.length > 0,
    // An enabled save button shows that a choice is waiting, and the name of the filter shows the
    // result once that button has gone.
    shows: (app) => app.all(".save:enabled").length > 0 || showing("Child")(app),
  },
  "network security": {
    start: { scene: "networkSecurity" },
    screens: ["vantrel_network_security/networkSecuritySettings"],
    ...flips("Network Security", false),
    isSaved: ({ router }) => !router.settings.networkSecurity.isThreatDetectionEnabled,
  },
};
