import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { appleHomeOf } from "../../../../simulator/phone/plugins/appleHome";
import type { World } from "../../../../simulator/world";
import { reported } from "../../../../testing/account";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";

const connect = "Connect to Apple Home";
const linked = "Harbour Home is currently linked";
const failed = "Something went wrong while adding";
type Arrange = (world: World) => void;

async function start(arrange: Arrange = () => {}, options: StartOptions = {}) {
  const app = await startApp({
    signedIn: "cloud",
    platform: "iPhone",
    screen: "vantrel_homekit",
    arrange,
    ...options,
  });
  await app.wait(8);
  await app.seesNo("Please wait...");
  return Object.assign(app, { canConnect: () => app.all("[data-event=link]:enabled").length > 0 });
}

const homes =
  (given: Parameters<typeof orders.appleHomeHas>[1]): Arrange =>
  (world) =>
    orders.appleHomeHas(world, given);
const pairing =
  (given: Parameters<typeof orders.pairingGoes>[1]): Arrange =>
  (world) =>
    orders.pairingGoes(world, given);
const radio =
  (changes: object): Arrange =>
  ({ router }) =>
    void Object.assign(router.settings.radios.radios[1]?.settings ?? {}, changes);
const bridged: Arrange = ({ router }) => void Object.assign(router.settings.wan, { wanType: "Bridge" });
const paired =
  (isEnabled: boolean): Arrange =>
  ({ router }) =>
    void Object.assign(router.settings.homekit, { isPaired: true, isEnabled });

test("links and unlinks, and no log holds the payload or the token", async () => {
  const app = await start((world) => orders.nodeLacksHomeKit(world, { name: "Office" }));
  expect(app.texts(".incompatibleNodes li")).toEqual(["Office"]);
  await app.tap(connect);
  await app.until(linked);
  expect(app.world.router.settings.homekit.isPaired).toBe(true);
  expect(appleHomeOf(app.world.phone)).toMatchObject({ routerHome: "My Home", isLogging: false });
  expect(JSON.stringify([app.log, app.world.log.entries, app.stored()])).not.toMatch(/X-HM|proof-47/);

  await app.tap("Unlink your mesh router");
  await app.wait(14);
  expect(app.world.router.settings.homekit.isPaired).toBe(true);
  await app.until(connect);
  expect(app.world.router.settings.homekit.isPaired).toBe(false);
});

test.each<[string, Arrange | undefined, StartOptions?]>([
  ["needs to restart", orders.homeKitNeedsRestart],
  ["Change security type", radio({ security: "None", ssid: "Other" })],
  ["same Wi-Fi name", radio({ ssid: "harbour home" })],
  ["first put this phone on your Wi-Fi", undefined, { away: true }],
  ["the Home app can't see it", paired(false)],
  [
    "Unexpected error",
    ({ staging }) => staging.add("/homekit/GetSetupPayload", { result: "Error", times: "always" }),
  ],
])("the check says: %s", async (message, arrange, options) => {
  const app = await start(arrange, options);
  await app.sees(message);
  expect(app.canConnect()).toBe(false);
});

test.each<[string, string, boolean, Arrange]>([
  ["no permission", "Allow permission to use Apple Home data", false, homes({ isAllowed: false })],
  ["no Home", "You must have a home added", false, homes({ homes: [] })],
  ["no hub", "You must have a HomePod", true, homes({ withoutHub: ["My Home"] })],
  ["no token", failed, false, pairing({ ending: "noToken" })],
  ["a refusal", failed, false, pairing({ ending: "fails" })],
  ["a failing plugin", failed, false, ({ phone }) => phone.faults.set("AppleHomePlugin", "failing")],
  ["a silent plugin", failed, false, ({ phone }) => phone.faults.set("AppleHomePlugin", "silent")],
])("a link with %s", async (_, message, allowsRetry, arrange) => {
  const app = await start(arrange);
  await app.tap(connect);
  await app.until(message, 320);
  await app.seesNo("Please wait...");
  expect(app.canConnect()).toBe(allowsRetry);
  expect(app.world.router.settings.homekit.isPaired).toBe(false);
});

test("a router that takes 3 s for an answer is linked, too", async () => {
  const action = "/homekit/GetProofOfOwnershipToken";
  const app = await start((world) => orders.answer(world, { action, delay: 3000, times: "always" }));
  await app.tap(connect);
  await app.until(linked);
});

test("a link that has failed can be tried again at once, and its message stays until then", async () => {
  const app = await start(pairing({ ending: "fails" }));
  await app.tap(connect);
  await app.until(failed);
  await app.until(app.canConnect, 15);
  await app.sees(failed);
  await app.tap(connect);
  await app.until(linked);
  await app.seesNo(failed);
});

test("a cancel leaves the screen ready; a stuck service is switched off and on", async () => {
  const app = await start(pairing({ ending: "cancelled" }));
  await app.tap(connect);
  await app.until(() => reported(app.world, "HomeKit - User Cancelled").length > 0);
  await app.seesNo(failed);

  orders.pairingGoes(app.world, { ending: "needsRestart" });
  await app.tap(connect);
  await app.until(() => !app.world.router.settings.homekit.isEnabled);
  await app.until(failed);
  expect(app.world.router.settings.homekit.isEnabled).toBe(true);
});

test("of several Homes the chosen one gets the router; going back links nothing", async () => {
  const cabin = '<b>"Cabin"</b>';
  const app = await start(homes({ homes: ["Town", cabin] }));
  await app.tap(connect);
  await app.until("Which home?");
  await app.tap("Back");
  await app.wait(30);
  expect(appleHomeOf(app.world.phone).routerHome).toBeUndefined();
  await app.tap(connect);
  await app.until("Which home?");
  await app.tap(cabin);
  await app.until(linked);
  expect(appleHomeOf(app.world.phone).routerHome).toBe(cabin);
});

test("a pause in the middle of a link keeps the spinner until it has ended", async () => {
  const app = await start();
  await app.tap(connect);
  app.world.phone.pause();
  await app.wait(1);
  app.world.phone.resume();
  await app.wait(8);
  await app.sees("Please wait...");
  await app.until(linked);
  await app.seesNo("Please wait...");
});

test("the check runs again after a resume", async () => {
  const app = await start(paired(true));
  await app.tap("Open the Apple Home app");
  await app.until(() => app.world.phone.browser);
  app.world.router.settings.homekit.isPaired = false;
  app.world.phone.closeBrowser();
  await app.until(connect, 15);
  await app.seesNo("Please wait...");
});

test("names that were made the same in the web portal are seen after the return", async () => {
  const app = await start(radio({ ssid: "Other" }));
  app.world.phone.pause();
  radio({ ssid: "Harbour Home" })(app.world);
  await app.wait(30);
  app.world.phone.resume();
  await app.until(app.canConnect, 15);
});

test("a refused unlink keeps the link; one whose answer is lost is read back", async () => {
  const app = await start(paired(true));
  app.world.staging.add("/homekit/UnpairHomeKitRouter", { result: "Error" });
  await app.tap("Unlink your mesh router");
  await app.until("We couldn't unlink");
  app.world.staging.add("/homekit/UnpairHomeKitRouter", { cut: "answer" });
  await app.tap("Unlink your mesh router");
  await app.until(connect);
  await app.seesNo("We couldn't unlink");
});

test.each<[string, Arrange, string, string]>([
  ["Network Administration", orders.homeKitNeedsRestart, "vantrel_router_admin", "Restart"],
  [
    "Change security type",
    radio({ security: "None" }),
    "vantrel_wireless/advancedSettings",
    "Security Type Open",
  ],
  ["Change connection type", bridged, "vantrel_node_internet_settings", "Bridge"],
])("%s leads on", async (link, arrange, path, shown) => {
  const app = await start(arrange);
  await app.tap(link);
  await app.until(() => app.path === path);
  await app.until(shown);
  expect(app.errors).toEqual([]);
});

test("the iPhone's host, which draws the menu, opens the screen", async () => {
  const app = await startApp({ signedIn: "cloud", platform: "iPhone" });
  app.world.phone.host.send("navigateFromNative", { path: "page/vantrel_homekit" });
  await app.sees("Make your smart home more secure");
});

test("the screen for one Wi-Fi name opens by its path", async () => {
  const app = await start(undefined, { screen: "vantrel_homekit/combineRadios" });
  await app.sees("Choose a Wi-Fi Name");
});
