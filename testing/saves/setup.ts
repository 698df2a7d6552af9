/*
 * Builds the table of saves that are made in setup's forms, one row for each form. `at` gives a
 * row its common part: a home with new nodes, a `SetupUser` that answers the screens up to the
 * form, and Next as the save. `replacingRouter` does the same for a signed-in phone that sets up a
 * new router in place of the old one. A row spreads such a part first and then adds its own keys,
 * so a key further down wins. The results are read from the simulated world, mostly from the first
 * new node's router.
 */
import { orders } from "../../simulator/orders";
import { provider } from "../../simulator/router/modem";
import type { World } from "../../simulator/world";
import type { ScreenPath } from "../../src/runtime/screenPaths";
import { SetupUser, withoutAccount } from "../setupUser";
import type { App } from "../startApp";
import { newcomer } from "../throughSetup";
import { chosen, type Save, type Saves, showing, type } from "./row";
import { addsPhoneNumber, createsAccount, resetsAccountPassword } from "./signIn";

/**
 * Setup's writes go to the first new node, whereas the rows of the sign-in and the Wi-Fi read
 * `world.router`. Without a new node this throws instead of counting as not saved.
 */
const parentOf = ({ newNodes }: World) => newNodes[0]!.router;

/**
 * The outer `infer` makes the union a type parameter, so that the inner condition is tried on each
 * path by itself. Without it the union would have to match as a whole, and the result would be
 * `never`. `vantrel_nodes_setup/staticIP` gives `staticIP`, and `vantrel_homescreen` drops out.
 */
type Screen = ScreenPath extends infer Path
  ? Path extends `vantrel_nodes_setup/${infer Name}`
    ? Name
    : never
  : never;

/**
 * Where the road to a form differs from the usual one.
 */
interface Way {
  /**
   * Laid over the usual answers, so only the screens that need another answer are named.
   */
  answers?: SetupUser["answers"];
  /**
   * Runs on the world at the start. `at` drops what it returns, so a promise would not be awaited.
   */
  arrange?(world: World): unknown;
}

/** The row's part for a form of setup: the newcomer answers every screen before it. */
const at = (screen: Screen, { answers = {}, arrange }: Way = {}) => ({
  isBeforeDashboard: true,
  start: { scene: "newHomePluggedIn", arrange: (world: World) => void arrange?.(world) } as const,
  screens: [`vantrel_nodes_setup/${screen}`] as Save["screens"],
  reach: [(app: App) => new SetupUser(app, answers).goTo(screen), (app: App) => app.wait(2)],
  save: ["Next"],
});

/** The text is in the form, or setup has come to one of the screens that follow a save. */
const showingUntil = (text: string, next: RegExp) => (app: App) => showing(text)(app) || next.test(app.path);

/**
 * Once the line is saved the form is gone and its text can't be read. Arriving at one of these
 * screens then counts as showing the value.
 */
const afterLine = /signUp|checkCloud|cloudUnavailable/;
const line = (kind: "PPPoE" | "PPPoEWithVLAN" | "Static") => (world: World) => orders.lineIs(world, { kind });
/**
 * Typed from the same `provider` that `isSaved` compares with, so the two cannot drift apart.
 */
const pppoeAccount = [type("Username", provider.pppoe.username), type("Password", provider.pppoe.password)];
const pppoe = {
  sends: /SetWANSettings$/,
  // Before there are any PPPoE settings this compares undefined with the password, which counts as
  // not saved.
  isSaved: (world) => parentOf(world).settings.wan.pppoeSettings?.password === provider.pppoe.password,
  shows: showingUntil(provider.pppoe.password, afterLine),
  fails: /couldn't connect to the internet/,
} satisfies Partial<Save>;

/** After silence setup asks for the phone to join the new Wi-Fi, and only then learns that there is none. */
async function toWifiForm(app: App): Promise<void> {
  // A loss can also leave the user elsewhere, and then there is no such screen to answer.
  if (app.path.includes("connectToNewWifi")) await app.tap("Next");
  await app.until(() => app.path.includes("wifiSettings"));
  await app.wait(1);
}

/** No child joins after the name, so setup comes to rest. */
const withOneNode = (world: World) => orders.nodeIsUnplugged(world, { node: 2 });
/**
 * The part that both naming rows share. The name has to be the one that the row's `edit` picks or
 * types, or `isSaved` looks for a device that nobody named.
 */
const namesNode = (name: string) =>
  ({
    sends: /SetDeviceProperties$/,
    isSaved: (world) => parentOf(world).devices.find(name),
    movesOn: "setup offers one more try, and then leaves the node without a name",
  }) satisfies Partial<Save>;

/**
 * Sets no `save`, as these screens are answered by buttons of their own. A row that leaves it out
 * gets the default tap on Save.
 */
const replacingRouter = (screen: Screen) => ({
  isBeforeDashboard: true,
  start: { scene: "newNodePluggedIn", signedIn: "cloud" } as const,
  screens: [`vantrel_nodes_setup/${screen}`] as Save["screens"],
  reach: [(app: App) => replaceRouter(app, screen)],
});

/**
 * Walks from the running app's menu into setup and stops on the given screen. `goTo` can't do this
 * alone: it only answers screens of setup, and this phone starts signed in.
 */
async function replaceRouter(app: App, screen: Screen): Promise<void> {
  // Needed on the way to `removeOld`. If `askToUpgrade` is itself the goal, `goTo` returns before
  // it answers, and the tap on Yes is left to the row's `save`.
  const user = new SetupUser(app, { askToUpgrade: "Yes" });
  orders.cablesAre(app.world, { node: 1, count: 1 });
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo(screen);
  await app.wait(2);
}

/**
 * The order within a row matters: the PPPoE row with a VLAN sets `shows` after spreading `pppoe`,
 * so it looks for 35 in the form and not for the password.
 */
export const setupSaves: Saves = {
  "a PPPoE account": {
    ...at("pppoeDetected", { arrange: line("PPPoE") }),
    ...pppoe,
    edit: pppoeAccount,
  },
  "a PPPoE account with a VLAN": {
    ...at("pppoeDetected", { arrange: line("PPPoEWithVLAN") }),
    ...pppoe,
    edit: [...pppoeAccount, "Add VLAN ID", type("VLAN ID", "35")],
    shows: showingUntil("35", afterLine),
  },
  "a static address": {
    ...at("staticIP", {
      arrange: line("Static"),
      answers: { restartModem: ["Do you have ISP settings to enter?", /^Static IP/] },
    }),
    edit: [
      ...[type("IP Address", provider.static.ipAddress), type("Subnet mask", provider.static.subnetMask)],
      ...[type("Default gateway", provider.static.gateway), type("DNS 1", "198.51.100.53")],
    ],
    sends: /SetWANSettings$/,
    // The kind of line stands for the whole form. The addresses themselves are not compared.
    isSaved: (world) => parentOf(world).settings.wan.wanType === "Static",
    shows: showingUntil(provider.static.gateway, afterLine),
  },
  "a new account": {
    ...at("signUp"),
    ...createsAccount,
    shows: showingUntil(newcomer.password, /addPhoneNumber/),
  },
  "the new account's phone number": { ...at("addPhoneNumber"), ...addsPhoneNumber },
  "the e-mail for a forgotten password": {
    ...at("forgotPassword", { answers: { signUp: "Log in", login: "Forgot password?" } }),
    ...resetsAccountPassword,
  },
  "the router's password": {
    ...at("routerPassword", { answers: withoutAccount }),
    edit: [type("Router Password", newcomer.adminPassword)],
    sends: /SetAdminPassword$/,
    // This is the password of the new router, reached by skipping the account.
    isSaved: (world) => parentOf(world).account.password === newcomer.adminPassword,
    shows: showingUntil(newcomer.adminPassword, /wifiSettings|askToReplace/),
    fails: /can't reach your router/,
  },
  "the Wi-Fi's name and password": {
    ...at("wifiSettings"),
    edit: [type("Wi-Fi Name", newcomer.ssid), type("Wi-Fi Password", newcomer.passphrase)],
    sends: /SetSimpleWiFiSettings$/,
    // Only the name is compared here. The passphrase is what `shows` looks for in the form.
    isSaved: (world) => parentOf(world).networkName === newcomer.ssid,
    shows: showingUntil(newcomer.passphrase, /nodeLocation/),
    wayBack: [toWifiForm],
  },
  "the password of the Wi-Fi that is replaced": {
    ...at("askToReplace", { arrange: (world) => orders.phoneJoinsWifi(world, { name: "Quayside Café" }) }),
    edit: [type("Wi-Fi Password", newcomer.passphrase)],
    sends: /SetSimpleWiFiSettings$/,
    // The name is not typed in this row. It is that of the Wi-Fi which the phone joins in
    // `arrange`, so the new router has to take it over.
    isSaved: (world) => parentOf(world).networkName === "Quayside Café",
    shows: showingUntil(newcomer.passphrase, /nodeLocation/),
    wayBack: [toWifiForm, (app) => app.back()],
  },
  "the Wi-Fi of the router that is upgraded": {
    ...replacingRouter("askToUpgrade"),
    save: ["Yes"],
    sends: /SetRadioSettings$/,
    // No step types this name, so the write itself has to bring it to the new router.
    isSaved: (world) => parentOf(world).networkName === "Harbour Home",
    // The question has no field that could show a value, so only the next screen tells.
    shows: (app) => /nodeLocation|connectToNewWifi/.test(app.path),
    wayBack: [toWifiForm],
    movesOn: "setup asks for the Wi-Fi to be typed instead",
  },
  "a node's room": {
    ...at("nodeLocation", { arrange: withOneNode }),
    ...namesNode("Kitchen"),
    edit: ["Kitchen"],
    // The ending covers both `nodeLocation` and `newNodeLocation`, so a move between these two
    // does not pass for a save.
    shows: (app) => chosen("Kitchen")(app) || !app.path.endsWith("Location"),
  },
  "a node's own name": {
    ...at("newNodeLocation", { answers: { nodeLocation: "Name it something else" }, arrange: withOneNode }),
    ...namesNode("Galley"),
    edit: [type("Name", "Galley")],
    wayBack: ["Name it something else"],
    // A loss can lead back to `nodeLocation`, from where `wayBack` opens this form again. That
    // path has the same ending, so it does not count as showing the name.
    shows: (app) => showing("Galley")(app) || !app.path.endsWith("Location"),
  },
  "the transmit region": {
    ...at("customizePowerTable", { arrange: withOneNode }),
    edit: ["Customize", "Canada"],
    save: ["Save", "Continue"],
    sends: /SetPowerTableSettings$/,
    // The router holds a country code, while the screen offers the country's name.
    isSaved: (world) => parentOf(world).settings.powerTable.country === "CAN",
    shows: (app) => chosen("Canada")(app) || /diagnostics|connectToNewWifi/.test(app.path),
  },
  "removing the replaced network from the account": {
    ...replacingRouter("removeOld"),
    save: ["Remove from my account"],
    sends: /^DELETE .*networks/,
    isSaved: ({ cloud }) => cloud.networks.length === 1,
    // The path alone would not do, because setup goes on after a failure too. The cloud has to
    // have dropped the network as well.
    shows: (app) => app.path.endsWith("disconnectOld") && app.world.cloud.networks.length === 1,
    fails: /was not removed/,
    movesOn: "setup goes on, and leaves it to the list of routers",
  },
};
