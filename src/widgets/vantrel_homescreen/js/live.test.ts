/*
 * Runs the app against a simulated router, phone and account, and checks what the dashboard does
 * from its start until it is live and afterwards. Each test starts the app, changes the simulated
 * world through orders or staging, acts as a user would, and then waits for a text or a state.
 * Where a slow or changed router matters at start-up, a first start is given time to end before
 * the change is made, and a restart then meets it. The time limits are part of what is tested, so
 * widening one can hide a regression.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { type App, startApp } from "../../../../testing/startApp";

test("tiles read only while the dashboard is shown", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  // The slow device list keeps the start-up read going long enough for the help page to be open
  // when it ends.
  app.world.staging.add("/devicelist/GetDevices", { delay: 6000, times: 2 });
  await app.restart();
  await app.until("Harbour Home");
  await app.open("vantrel_homescreen/helpInfo");
  const { guestNetworksCollection } = await import("../../../extensions/models/guestNetwork");
  const tileRead = vi.spyOn(guestNetworksCollection, "init");
  // The listener must be in place before the event, which goLive emits after it has refreshed the
  // dashboard. By then a tile that ignored isOpen would already have called init.
  const startUpRead = new Promise<void>((end) => app.sandbox.globalEvent.once("afterTransactionFinish", end));
  await app.finish(startUpRead);
  expect(tileRead).not.toHaveBeenCalled();

  await app.open("vantrel_homescreen");
  await app.wait(1);
  expect(tileRead).toHaveBeenCalled();
});

test("before the dashboard goes live, three answers of a slow router are waited for one after the other", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(10);
  // At 1 for each answer, three in a row use up the limit of 3 below, so a further wait in that
  // row would fail the test.
  orders.routerTakes(app.world, { answer: 1 });
  await app.restart();
  await app.until(() => document.querySelector(".homescreen.live"), 3);
});

test("after an update that took a service away and brought another, the dashboard goes live as ever", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  orders.service(app.world, { service: "/qos/QoS", on: false });
  orders.service(app.world, { service: "/homekit/HomeKit", on: true });
  await app.restart();
  await app.until(() => document.querySelector(".homescreen.live"));
  await app.wait(10);
  await app.sees("Harbour Home is Online");
  expect(app.all("dialog")).toEqual([]);
  // The one restart is the test's own. A second would mean that the changed services had made the
  // app start again.
  expect(app.restarts).toBe(1);
});

const unconfirmed = (world: World) => orders.accountBecomes(world, { status: "ACTIVE_VERIFICATION_PENDING" });
const comesBack = async (app: App) => {
  orders.phonePauses(app.world);
  await app.wait(20);
  orders.phoneResumes(app.world);
};

// The two rows stand for the two events on which checkAccount looks again: the app's return and
// the arrival on the dashboard.
test.each<[string, (app: App) => Promise<void>]>([
  ["the app returns", comesBack],
  ["the dashboard does", (app) => app.open("vantrel_help").then(() => app.open("vantrel_homescreen"))],
])("the reminder to confirm the account's address stays until that is done, and %s", async (_, act) => {
  const app = await startApp({ signedIn: "cloud", arrange: unconfirmed });
  const reminder = "Your account has not been verified.";
  await app.until(reminder, 10);
  await app.sees("owner@example.com");
  // The first look finds the account still pending and must keep its listeners, or the second
  // look, after the confirmation, would never happen.
  await act(app);
  await app.wait(5);
  await app.sees(reminder);
  orders.accountBecomes(app.world, { status: "ACTIVE" });
  await act(app);
  await app.seesNo(reminder);
});

test("the line about an update waits until that reminder is gone", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "updateAvailable", arrange: unconfirmed });
  await app.until("Your account has not been verified.", 10);
  await app.wait(30);
  await app.sees("Your account has not been verified.");
  await app.seesNo("Important update available.");
  orders.accountBecomes(app.world, { status: "ACTIVE" });
  await comesBack(app);
  await app.until("Important update available.", 10);
});

test("the iPhone's host is told to take that reminder away", async () => {
  const app = await startApp({ signedIn: "cloud", platform: "iPhone", arrange: unconfirmed });
  // Object() lets entries whose detail is null or plain text pass without throwing. The first
  // match shows the reminder, the second takes it away.
  const told = () =>
    app.world.log.entries.flatMap(({ detail }) => (Object(detail).key === "validateAccount" ? detail : []));
  await app.until(() => told().length > 0);
  orders.accountBecomes(app.world, { status: "ACTIVE" });
  await comesBack(app);
  await app.until(() => told().length > 1);
  expect(told()[1]).toMatchObject({ data: { dismiss: true } });
});

test("what loads ahead waits for a slow router, but not for ever, and the menu not at all", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(10);
  app.world.staging.add("/core/CheckAdminPassword", { delay: 8000, times: 2 });
  await app.restart();
  await app.wait(1);
  expect(app.sandbox.connectivity.iceMachine).toBeUndefined();
  // Waiting 1 and then at most 2 more ends well before the delayed answer of 8000 ms, so the
  // machine has to load without it.
  await app.until(() => app.sandbox.connectivity.iceMachine, 2);

  await app.restart();
  await app.tap("Menu");
  await app.until("Network Administration", 0.8);
});

// With 0 the router's answer arrives; with 1 the first answer to SetDeviceMode is cut off. Either
// way the router must end as Master and no message may remain.
test.each([0, 1])("a parent that has left its role is put back (answers lost: %i)", async (times) => {
  const app = await startApp({
    signedIn: "cloud",
    away: true,
    arrange({ router, staging }) {
      router.settings.deviceMode = "Slave";
      if (times > 0) staging.add("/nodes/smartmode/SetDeviceMode", { cut: "answer", times });
    },
  });
  await app.until("We can take care of this.", 30);
  await app.wait(121);
  await app.seesNo(/We can take care|An unexpected error/);
  expect(app.world.router.settings.deviceMode).toBe("Master");
});

test("a tile that is tapped as soon as the menu is closed leads on, and back", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.tap("Menu");
  app.world.phone.pressBack();
  await app.wait(0.1);
  await app.tap("Nodes");
  expect(app.path).toBe("vantrel_router_admin/nodes");
  await app.back();
  expect(app.path).toBe("vantrel_homescreen");
});

test("a screen opened before a slow sign-in has ended reads the router after it", async () => {
  const app = await startApp({ signedIn: "local" });
  await app.wait(5);
  // Delaying the transaction leaves time to open Parental Controls while the sign-in is still
  // under way.
  app.world.staging.add("/core/Transaction", { delay: 3000 });
  await app.restart();
  await app.tap(/Parental Controls/);
  await app.until("Control a Device", 10);
  await app.seesNo("could not be loaded");
});

const guestRead = "/guestnetwork/GetGuestNetworkSettings";

// The refusal never ends, so readTile runs out of patience: nothing is shown at 30, the message
// comes by 50, and once it is closed no second one follows within 60.
test("a read that the router goes on refusing is told, but not while it may still be starting", async () => {
  const arrange = (world: World) =>
    orders.answer(world, { action: guestRead, result: "_ErrorUnexpected", times: "always" });
  const app = await startApp({ signedIn: "local", arrange });
  await app.wait(30);
  await app.seesNo("An unexpected error has occurred");
  await app.until("An unexpected error has occurred", 20);
  await app.back();
  await app.wait(60);
  await app.seesNo("An unexpected error has occurred");
});

// readTile drops both refusals, either by their verdict or as harmless reads. The wait of 50
// covers the span in which the test above sees its message.
test.each([{ result: "_ErrorUnknownAction" }, { result: "_ErrorUnexpected", error: 'a "nil" value' }])(
  "of a read that is refused with %o nobody hears",
  async (refusal) => {
    const arrange = (world: World) =>
      orders.answer(world, { action: guestRead, ...refusal, times: "always" });
    const app = await startApp({ signedIn: "local", arrange });
    await app.wait(50);
    await app.seesNo("An unexpected error has occurred");
  },
);

test("a setup that begins while the connection's machine loads is known to it", async () => {
  const app = await startApp({ atOnce: true });
  await app.until(() => app.sandbox?.connectivity && app.path);
  const { connectivity, globalEvent } = app.sandbox;
  expect(connectivity.iceMachine).toBeUndefined();
  const loading = connectivity.loadIceMachine();
  // The event comes after loading has begun and before there is a machine to receive it, so the
  // loaded context has to pick it up by other means.
  globalEvent.emit("setupStarted");
  expect((await app.finish(loading)).context.isSetup).toBe(true);
});
