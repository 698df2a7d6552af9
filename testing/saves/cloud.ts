/*
 * Describes edits made by a user who is signed in to the cloud, one row for each, as data for the
 * test runner. A row gives the state to start from, the screens it passes, the steps to reach and
 * make the edit, and two separate probes. The probe isSaved reads the simulated router, cloud or
 * motion engine, while shows reads the screen, so a test can tell a value that is stored from one
 * that is only displayed. Steps run in the order reach, edit, save; strings and patterns among
 * them are tapped, and functions are called with the app.
 */
import { subscribedTypes } from "../../simulator/cloud/pushes";
import { motionEngine } from "../../simulator/features/motion";
import { orders } from "../../simulator/orders";
import { sensingOf } from "../../simulator/router/sensing";
import type { World } from "../../simulator/world";
import { lastCode, ownerOf } from "../account";
import type { App } from "../startApp";
import { changesPassword, enters, flips, type Saves, showing, switched, toggle, type, until } from "./row";

/**
 * The const assertion keeps "cloud" a literal type, so that spreading this into a row's start
 * still fits a field that takes only certain words.
 */
const account = { signedIn: "cloud" } as const;
/**
 * Gives the motion rows one active schedule to edit. Counted in minutes from the start of Sunday,
 * 1920 is 24 × 60 + 480, Monday at 8:00, and 2520 is Monday at 18:00, which is why those rows look
 * for an entry that begins with "Mon".
 */
const motion = {
  ...account,
  scene: "motionQuiet",
  arrange: (world: World) =>
    Object.assign(motionEngine(world).settings, { schedules: [{ timeInstant: [1920, 2520], active: true }] }),
} as const;

/**
 * Finds the device by name at each call, then looks for its ID among the bots that the router uses
 * for sensing. The rows for adding and removing a device use the same test, one of them negated.
 */
const senses = ({ router }: World, name: string) =>
  sensingOf(router).bots.includes(router.devices.find(name)?.deviceID ?? "");

async function slideToMedium(app: App): Promise<void> {
  for (const slider of app.all<HTMLInputElement>('[type="range"]')) {
    // Assigning a value from a script fires no event, so the input event has to be sent by hand
    // for the page to notice the new position.
    slider.value = "2";
    slider.dispatchEvent(new Event("input"));
  }
  await app.wait(0.5);
}

export const cloudSaves: Saves = {
  "the guest Wi-Fi from away": {
    start: { ...account, away: true },
    screens: ["vantrel_guest_access"],
    edit: [toggle("Guest Access"), type("Wi-Fi Name", "Sea breeze")],
    // Reads the first radio only; the optional access makes a network without radios count as not
    // saved.
    isSaved: ({ router }) => router.settings.guestNetwork.radios[0]?.guestSSID === "Sea breeze",
    shows: showing("Sea breeze"),
    confirms: "Saved.",
  },
  "the account's name": {
    start: account,
    screens: ["vantrel_account"],
    ...enters("First Name", "Maja"),
    isSaved: (world) => ownerOf(world).firstName === "Maja",
    confirms: "Saved",
  },
  "the account's password": {
    start: account,
    screens: ["vantrel_account"],
    ...changesPassword("Password", "Lantern-4471!", "Saved"),
    isSaved: (world) => ownerOf(world).password === "Lantern-4471!",
  },
  "the newsletter": {
    start: account,
    screens: ["vantrel_account"],
    edit: [toggle(/Newsletter/)],
    // The preference is held as text, so the comparison is with the string "true" and not with the
    // boolean.
    isSaved: (world) => ownerOf(world).preferences.newsletterOptIn === "true",
    shows: switched(/Newsletter/, true),
    confirms: "Saved",
  },
  "the phone number": {
    start: {
      ...account,
      arrange(world) {
        // An old number has to exist before the start, because the row changes a number and its
        // save step is "Change Number".
        ownerOf(world).preferences.mobile = { countryCode: "+1", phoneNumber: "2025550143" };
      },
    },
    screens: ["vantrel_account", "vantrel_account/twoSVEnterPhoneNumber"],
    reach: [/Mobile Phone Number/],
    edit: [type("Mobile Phone Number", "2025550177")],
    save: ["Change Number"],
    isSaved: (world) => ownerOf(world).preferences.mobile?.phoneNumber === "2025550177",
    // Either way of writing the number will do, as the field and the text on the page may format
    // it differently.
    shows: (app) => showing("(202) 555-0177")(app) || showing("202 555 0177")(app),
    confirms: "Phone number updated",
  },
  "turning on a two-step method": {
    start: account,
    screens: ["vantrel_account", "vantrel_account/twoSVEnterVerificationCode"],
    reach: [/2-Step/, until("Email"), toggle(/^Email/), (app) => app.wait(2)],
    edit: [(app) => app.type("One-time verification code", lastCode(app.world))],
    save: ["Next"],
    // The account starts with no method in this row, so a length of one means that the new method
    // was stored.
    isSaved: (world) => ownerOf(world).methods.length === 1,
    // Before the save the typed code proves that the edit is still there; afterwards the field may
    // be gone, and the sentence about success takes its place. The code is looked up at each call
    // because it does not exist when the table is built.
    shows: (app) => showing(lastCode(app.world))(app) || showing("is now on")(app),
    confirms: "2-Step Verification is now on.",
  },
  "turning off a two-step method": {
    start: account,
    screens: ["vantrel_account", "vantrel_account/twoStepVerification"],
    reach: [
      async ({ world }) => orders.accountWantsCode(world, { methods: ["sms"] }),
      /2-Step/,
      until("Email"),
    ],
    ...flips(/^Text Message/, false, "Turn off"),
    // The first step of reach gives the account the method "sms", so an empty list means that this
    // one was removed.
    isSaved: (world) => ownerOf(world).methods.length === 0,
  },
  "a notification": {
    start: account,
    screens: ["vantrel_notifications"],
    ...flips("There are key updates", true),
    isSaved: (world) => subscribedTypes(world).includes("VANTREL_PRECURSOR"),
  },
  "the automatic channel finder": {
    start: { ...account, scene: "meshOfEight" },
    screens: ["vantrel_homescreen", "vantrel_wireless/channelOptimizer"],
    reach: [(app) => app.open("vantrel_wireless/channelOptimizer")],
    ...flips("Auto Channel Finder", true),
    // Searches the preferences as JSON text, which finds the flag at whatever depth it is nested.
    isSaved: ({ cloud }) =>
      JSON.stringify(cloud.networks[0]?.preferences).includes('"channelFinderOptIn":true'),
  },
  "motion sensing": {
    start: motion,
    screens: ["vantrel_monitoring/settings"],
    ...flips("Vantrel Vigil", false),
    isSaved: (world) => !motionEngine(world).running,
  },
  "the hidden switch of motion alerts": {
    start: {
      ...motion,
      // Replaces the arrange function that comes with the spread of motion, so the Monday schedule
      // is not set here. The range from 0 to 10,080 covers 7 × 24 × 60 minutes, a whole week, and
      // the schedule is inactive.
      arrange: (world) =>
        orders.anotherPhoneWrites(world, { schedules: [{ timeInstant: [0, 10_080], active: false }] }),
    },
    screens: ["vantrel_monitoring"],
    reach: [
      until("Welcome to"),
      "Close",
      async () => document.querySelector(".motionAlerts")?.removeAttribute("hidden"),
    ],
    ...flips("Motion Alerts", true),
    // Yields the alert flag itself, and undefined while there is no manual schedule; the runner
    // only asks whether the result is truthy.
    isSaved: (world) => motionEngine(world).settings.manualSchedule?.alert,
  },
  "the motion sensitivity": {
    start: motion,
    screens: ["vantrel_monitoring/sensitivity"],
    edit: [slideToMedium],
    isSaved: (world) => motionEngine(world).settings.overallSensitivity === 32,
    shows: showing("Medium"),
    confirms: "Saved",
  },
  "the switch of an alert schedule": {
    start: motion,
    screens: ["vantrel_monitoring/scheduleList"],
    ...flips(/^Mon/, false),
    // The strict comparison with false keeps a missing schedule from passing as one that was
    // switched off.
    isSaved: (world) => motionEngine(world).settings.schedules[0]?.active === false,
  },
  "an alert schedule": {
    start: motion,
    screens: ["vantrel_monitoring/scheduleList", "vantrel_monitoring/scheduleEdit"],
    reach: [/^Mon/],
    edit: ["Friday"],
    // A day takes a start and an end, so adding Friday to Monday turns two numbers into four.
    isSaved: (world) => motionEngine(world).settings.schedules[0]?.timeInstant.length === 4,
    // The first half recognises the pressed day button while editing, and the second the name of
    // the day in the list after the save.
    shows: (app) => app.texts('.days [aria-pressed="true"]').includes("F") || showing("Fri")(app),
  },
  "the interval of alerts": {
    start: motion,
    screens: ["vantrel_monitoring/scheduleList"],
    save: ["an alert will be sent every", "20", "Done"],
    // The menu offers minutes and the engine holds seconds: 20 × 60 = 1200.
    isSaved: (world) => motionEngine(world).settings.notificationInterval === 1200,
    shows: showing("20 min"),
  },
  "adding a motion device": {
    start: motion,
    screens: ["vantrel_monitoring/manageDevices", "vantrel_monitoring/deviceList"],
    reach: ["Add smart home device", until("Devices found:")],
    edit: [toggle("Front door")],
    save: ["Add"],
    isSaved: (world) => senses(world, "Front door"),
    // After a successful save the list with the switch is left, so arriving at the monitoring
    // screen counts as well.
    shows: (app) => switched("Front door", true)() || app.path === "vantrel_monitoring",
  },
  "removing a motion device": {
    start: motion,
    screens: ["vantrel_monitoring/manageDevices"],
    save: ["Thermostat", "Remove device", "Remove device"],
    isSaved: (world) => !senses(world, "Thermostat"),
    // A removal is shown by absence, so this is false until the name has gone from the screen.
    shows: (app) => !showing("Thermostat")(app),
  },
};
