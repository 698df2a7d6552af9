/*
 * Describes, as data, the changes a user can save on the administration and storage screens. An
 * entry says which screens to open, what to tap or type, and how to tell that it worked: `isSaved`
 * reads the simulated router, while `shows` reads the app's own screen. Entries that spread a
 * helper such as `flips` or `enters` take the missing steps from it. Both sides count, since a
 * screen can show a value that the router never got.
 */
import { storageOf } from "../../simulator/router/actions/storage";
import { changesPassword, chosen, enters, flips, type Saves, showing, toggle, type } from "./row";

const mesh = { scene: "meshOfEight" } as const;

export const administrationSaves: Saves = {
  "automatic updates": {
    screens: ["vantrel_router_admin"],
    ...flips("Automatic Firmware Update", false),
    // The second argument of `flips` is the state after the tap: false goes with "Manual" here,
    // and true goes with `Enable` at the night switch.
    isSaved: ({ router }) => router.settings.firmwareUpdate.updatePolicy === "Manual",
  },
  "the HomeKit switch": {
    screens: ["vantrel_router_admin"],
    ...flips("HomeKit Integration", false),
    isSaved: ({ router }) => !router.settings.homekit.isEnabled,
  },
  "the router's password hint": {
    screens: ["vantrel_router_admin/routerPassword"],
    ...enters("Router Password Hint", "the lamp"),
    isSaved: ({ router }) => router.account.hint === "the lamp",
    confirms: "Change was saved.",
  },
  "the router's password": {
    screens: ["vantrel_router_admin/routerPassword"],
    ...changesPassword("Router Password", "Lantern-4471!", "Change was saved."),
    // There is no `confirms` here, as `changesPassword` is given the message itself.
    isSaved: ({ router }) => router.account.password === "Lantern-4471!",
  },
  "the time zone": {
    screens: ["vantrel_router_admin", "vantrel_router_admin/timeZoneSettings"],
    reach: ["Time Zone"],
    edit: ["Fiji"],
    // Only the beginning of the ID is compared, so whatever follows the zone's letters does not
    // matter.
    isSaved: ({ router }) => router.settings.clock.timeZoneID.startsWith("FJT"),
    // The selector takes a checked choice as well as a `.timeZone` element, so either way of
    // showing the zone will do.
    shows: (app) => app.texts('[aria-checked="true"], .timeZone').join().includes("Fiji"),
    confirms: "Saved",
  },
  "the scheduled restart": {
    screens: ["vantrel_router_admin/scheduledRestart"],
    edit: [toggle("Scheduled Restart"), "Monthly"],
    isSaved: ({ router }) => router.settings.scheduledReboot.rebootInterval === "Monthly",
    shows: chosen("Monthly"),
    confirms: "Saved.",
  },
  "the consent to error reports": {
    screens: ["vantrel_router_admin/diagnostics"],
    ...flips("Diagnostic Information", false),
    isSaved: ({ router }) => !router.settings.userConsent,
  },
  "a single router's name": {
    start: { scene: "plainRouter" },
    screens: ["vantrel_router_admin", "vantrel_router_admin/routerDetails"],
    reach: ["Living room"],
    ...enters("Name", "Hallway"),
    // This gives the device found or nothing, not a boolean, so the result has to be read as
    // truthy or falsy.
    isSaved: ({ router }) => router.devices.find("Hallway"),
    confirms: "Saved",
  },
  "a node's name": {
    screens: ["vantrel_router_admin/nodeNames", "vantrel_router_admin/editNodeName"],
    reach: ["Office"],
    ...enters("Name", "Loft"),
    isSaved: ({ router }) => router.devices.find("Loft"),
    confirms: "Saved",
  },
  "the night switch of the lights": {
    screens: ["vantrel_router_admin/nodeLight"],
    ...flips("Night mode", true),
    isSaved: ({ router }) => router.settings.leds.Enable,
  },
  "the mode of the lights": {
    start: mesh,
    screens: ["vantrel_router_admin/nodeLightNew"],
    edit: ["Always off"],
    isSaved: ({ router }) => router.settings.leds.EndingTime === 24,
    shows: chosen("Always off"),
    confirms: "Node light setting changed",
  },
  "the arrangement of the nodes": {
    start: mesh,
    screens: ["vantrel_router_admin/nodeArrangement"],
    edit: ["Custom", /^Boathouse/, "Garage"],
    save: ["Save", "Continue"],
    // The router's side proves only that the mode changed. That Boathouse now hangs on Garage is
    // checked through `shows`.
    isSaved: ({ router }) => router.settings.topology.configurationMode === "Custom",
    // `includes` works on the list of texts here, so one `.parent` element must read exactly like
    // this; a longer text around it would not match.
    shows: (app) => app.texts(".parent").includes("Boathouse ⟶ Garage"),
    confirms: "Node settings saved",
  },
  "who may open the drives": {
    start: { scene: "usbDrives" },
    screens: ["vantrel_external_storage/authentication"],
    edit: [toggle("Authentication"), type("Username", "maya"), type("Password", "low-tide")],
    // Only the password is compared on the router, and the username is checked on the screen.
    isSaved: ({ router }) => router.settings.smbServer.password === "low-tide",
    shows: showing("maya"),
    confirms: "Saved",
  },
  "ejecting a drive": {
    start: { scene: "usbDrives" },
    screens: ["vantrel_external_storage"],
    save: ["Eject Office"],
    // Exactly two drives must be left, so ejecting one too many fails as well.
    isSaved: ({ router }) => storageOf(router).drives.length === 2,
    // Turned round, because success means that the drive's name has gone from the screen. There is
    // no `edit` either: the tap under `save` is the whole change.
    shows: (app) => !showing("Scans")(app),
    confirms: "can now be safely removed",
  },
};
