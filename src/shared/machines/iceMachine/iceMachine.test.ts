/*
 * Runs the machine inside a simulated app and judges it mostly by what shows outside: the open
 * path, the paths visited, the router's request log and the global events. `start` comes first in
 * each test, since it fills `app` and `machine`, which the other helpers read. A test then changes
 * the world through `orders`, lets simulated seconds pass with `app.wait`, and looks. Many of the
 * waits follow from `checkPause`: 15 seconds lie between the starts of two checks, so 35 seconds
 * leave room for a second one.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { StartOptions } from "../../../../testing/arrange";
import { type App, startApp } from "../../../../testing/startApp";
import type { IceMachineEvent } from "./context";
import type { IceMachine } from "./index";

/**
 * Both are replaced by `start`. The helpers below read them when they are called, so they follow
 * the test that is running.
 */
let app: App;
let machine: IceMachine;

/**
 * The sign-in is local unless the options name another, because they are spread after the default.
 */
async function start(options?: StartOptions) {
  app = await startApp({ signedIn: "local", ...options });
  const { world, sandbox } = app;
  const { connectivity, globalEvent } = sandbox;
  machine = await app.finish(connectivity.loadIceMachine());
  // Emptied once the machine is loaded, so that a test sees only the navigation that comes after
  // its start.
  app.visited.length = 0;
  return { world, sandbox, connectivity, globalEvent };
}

/** When each check asked the router, in milliseconds */
const checkTimes = () =>
  app.world.log.entries.filter(({ what }) => what === "/core/GetDeviceInfo").map(({ at }) => Date.parse(at));
const send = (event: IceMachineEvent) => machine.service.send(event);
/**
 * Only the prefix of the machine's own screens is cut off: `vantrel_connectivity/offline` becomes
 * `offline`, while `vantrel_nodes_setup/checkConnection` stays whole.
 */
const screen = () => app.path.replace("vantrel_connectivity/", "");
const home = "vantrel_homescreen";

test("in an hour with the line going up and down there is one check at a time, 15 seconds apart", async () => {
  await start();
  app.world.log.clear();
  const answers = vi.fn();
  machine.event.on("finished", answers);
  for (let minute = 0; minute < 60; minute++) {
    if (minute % 3 === 1) orders.internetDown(app.world, { wan: minute % 2 === 0 });
    if (minute % 3 === 0) orders.internetUp(app.world);
    // The user goes on without internet, or a screen reads something in vain.
    if (minute % 4 === 2) send("CONTINUEUSINGAPP");
    // Three requests at the same moment would show up below as checks without a pause, if they
    // were not held back.
    if (minute % 5 === 3) for (let i = 0; i < 3; i++) send("START");
    await app.wait(60);
  }
  const checks = checkTimes();
  // The index counts from the shortened list, so `checks[index]` is the check before `at`: starts
  // at 0, 15000 and 31000 give pauses of 15000 and 16000.
  const pauses = checks.slice(1).map((at, index) => at - checks[index]!);
  // Without this count a machine that had stopped checking would pass too, as `Math.min` of no
  // pauses is Infinity.
  expect(checks.length).toBeGreaterThan(60);
  expect(Math.min(...pauses)).toBeGreaterThanOrEqual(15_000);
  expect(answers.mock.calls.length).toBeGreaterThan(30);
  // The line goes down 20 times, in minutes 1, 4 and so on up to 58. That only more than five
  // visits are asked for leaves room for losses that the user has chosen to live with.
  expect(app.visited.filter((path) => path.endsWith("/offline")).length).toBeGreaterThan(5);
});

test("a restart that the app itself causes covers nothing, however the phone fares meanwhile", async () => {
  const { world } = await start();
  const { vrex } = await import("../../../corvex-lib/corvex-vrex");
  // Without mobile data the phone has no other way out while the router restarts, which is the
  // hardest case for the cover.
  world.phone.mobileData = false;
  await app.wait(29.9);
  // Not awaited yet: the checks have to be asked for while the restart is still going on.
  const reboot = vrex.send("/core/Reboot", {});
  send("START");
  await app.wait(16);
  // Some screen has read something in vain.
  send("START");
  // Makes sure that the second START really fell into the loss. Otherwise the empty list of visits
  // at the end would prove little.
  expect(world.phone.wifi).toBeUndefined();
  await app.wait(24);
  expect(world.phone.wifi).toBeDefined();
  await reboot;
  await app.wait(60);

  // A firmware update restarts the router too, but the client knows nothing of it.
  app.sandbox.globalEvent.emit("uiInterruptionStarted");
  // The START comes 20 seconds into this restart, and the end is announced after 65. From then on
  // `flags` keeps the cover up for another 10 seconds, so the phone has time to get back.
  world.router.restart(60_000);
  await app.wait(20);
  send("START");
  await app.wait(45);
  app.sandbox.globalEvent.emit("uiInterruptionFinished");
  await app.wait(60);
  expect(app.visited).toEqual([]);

  // The next loss is nobody's doing.
  orders.phoneLeavesWifi(world);
  // One second is enough now, which shows that the cover has been lifted. Mobile data is still
  // off, hence `errorNoData` and not `localNotBehindRouter`.
  await app.wait(1);
  expect(screen()).toBe("errorNoData");
});

test("a router whose web server starts anew after a save is not called gone", async () => {
  const { world } = await start();
  await app.wait(40);
  orders.routerTakes(world, { webServer: 8 });
  await app.open("vantrel_router_admin");
  await app.toggle("Automatic Firmware Update");
  await app.open(home);
  await app.wait(30);
  // Just the two paths that the test opened itself: no screen of the machine came between.
  expect(app.visited).toEqual(["vantrel_router_admin", home]);

  // One that stays away is.
  orders.routerTakes(world, { webServer: 60 });
  await app.open("vantrel_router_admin");
  await app.toggle("Automatic Firmware Update");
  await app.open(home);
  await app.until("You aren't connected to Harbour Home", 20);
});

test("a check under way does not make the app forget that the router is in bridge mode", async () => {
  const { world, connectivity } = await start({
    arrange({ router }) {
      router.settings.wan.wanType = "Bridge";
    },
  });
  await app.wait(31);
  // The delay keeps this request open for two seconds, so looks that are one second apart also
  // fall into the middle of a check.
  orders.answer(world, { action: "/router/GetWANStatus", delay: 2000, times: "always" });
  // A set keeps each different answer once: a single `false` among the 60 looks would make it
  // `[true, false]`.
  const known = new Set<boolean>();
  for (let second = 0; second < 60; second++) {
    await app.wait(1);
    known.add(connectivity.isInBridgeMode());
  }
  expect([...known]).toEqual([true]);
});

test("no check comes by itself while a form is filled in, the app is away or another screen is open", async () => {
  const { globalEvent } = await start();
  // The checks that the sign-in has asked for end.
  await app.wait(20);
  orders.internetDown(app.world);
  globalEvent.emit("editing");
  await app.wait(120);
  expect(app.visited).toEqual([]);
  // The reasons for silence overlap on purpose. The app pauses before the editing stops, and the
  // help screen opens before the app resumes, so there is no gap in which a check could rightly
  // start.
  orders.phonePauses(app.world);
  await app.wait(1);
  globalEvent.emit("editing:stop");
  await app.wait(120);
  expect(app.visited).toEqual([]);
  await app.open("vantrel_help");
  globalEvent.emit("onResume");
  await app.wait(120);
  expect(app.visited).toEqual(["vantrel_help"]);

  // What a save found out does cover it.
  send("START");
  await app.wait(5);
  expect(screen()).toBe("offline");
  orders.internetUp(app.world);
  await app.wait(35);
  // The machine leads back to the screen that it covered, not to the home screen.
  expect(app.path).toBe("vantrel_help");
});

test("after a try-again four checks look for the internet, and the screen of the try comes back", async () => {
  await start();
  orders.internetDown(app.world);
  await app.wait(35);
  send("TROUBLESHOOT");
  await app.wait(0);
  expect(screen()).toBe("offlineTroubleshooting");
  // Whoever only looks has tried nothing.
  send("RESTART");
  send("BACK");
  expect(machine.context.isOfflineFromTroubleshooting).toBe(false);
  // Only the checks of the try are to be counted.
  app.world.log.clear();
  send("TRYAGAIN");
  // Four checks that start 15 seconds apart begin at about 0, 15, 30 and 45 seconds. At 44 the
  // last is still to come, and at 49 it has given its answer.
  await app.wait(44);
  expect(screen()).toBe("vantrel_nodes_setup/checkConnection");
  await app.wait(5);
  expect(screen()).toBe("offlineTroubleshooting");
  expect(machine.context.isOfflineFromTroubleshooting).toBe(true);
  expect(checkTimes()).toHaveLength(4);

  send("BACK");
  await app.wait(0);
  expect(screen()).toBe("offline");
  send("TROUBLESHOOT");
  send("TRYAGAIN");
  await app.wait(10);
  orders.internetUp(app.world);
  // The line is back 10 seconds into the try, so the check at about 15 seconds finds it, well
  // before the fourth.
  await app.wait(15);
  expect(app.path).toBe(home);
});

test("the phone is back on its Wi-Fi: nobody waits for the next look", async () => {
  await start();
  orders.phoneLeavesWifi(app.world);
  await app.wait(20);
  expect(screen()).toBe("localNotBehindRouter");
  await app.wait(20);
  orders.phoneJoinsWifi(app.world);
  // Eight seconds are shorter than the pause between checks, so the return to the Wi-Fi itself has
  // to set off the look.
  await app.wait(8);
  expect(app.path).toBe(home);
});

test("a dead line is told also when the phone's clock has been set back by an hour", async () => {
  await start();
  // `isTooSoon` takes the absolute distance to the last check because of this. Now minus
  // `checkedAt` is about -3600000 here, which without `Math.abs` would count as less than 15000
  // for an hour.
  vi.setSystemTime(Date.now() - 3_600_000);
  orders.internetDown(app.world);
  await app.until("Harbour Home has no internet connection", 40);
});

test("a dead line is told also when the router takes long to say so, and the phone has mobile data", async () => {
  const { world } = await start();
  orders.phoneRoutes(world, { by: "both" });
  orders.internetDown(world, { wan: true });
  // An answer after 13 seconds makes a check last nearly as long as the pause from one start to
  // the next.
  const slow = { delay: 13_000, times: "always" } as const;
  orders.answer(world, { action: "/nodes/setup/GetInternetConnectionStatus", ...slow });
  await app.until("Harbour Home has no internet connection", 120);
});

test("who goes on without internet is left alone until it is back", async () => {
  await start();
  const events: string[] = [];
  for (const name of ["connectivity:online", "connectivity:offline"] as const) {
    app.sandbox.globalEvent.on(name, () => events.push(name));
  }
  orders.internetDown(app.world);
  await app.wait(35);
  send("CONTINUEUSINGAPP");
  await app.wait(1);
  expect(app.path).toBe(home);
  // The records are emptied after the choice, so what follows counts only the time in which the
  // user is to be left alone.
  app.visited.length = 0;
  events.length = 0;
  app.world.log.clear();
  await app.wait(61);
  expect(app.visited).toEqual([]);
  // The checks go on unseen: 61 seconds hold four of them.
  expect(checkTimes()).toHaveLength(4);
  // `decide` answers `ONLINE` for a user who has seen the loss, but that means only that there is
  // nothing to say. It must not be announced as a connection.
  expect(events).not.toContain("connectivity:online");

  orders.internetUp(app.world);
  // One pause and a second more: the next check has to notice.
  await app.wait(16);
  expect(machine.context.hasSeenOffline).toBe(false);
  expect(events.at(-1)).toBe("connectivity:online");
});

test("a tap counts also while the machine looks again beneath the screen", async () => {
  await start();
  orders.internetDown(app.world);
  await app.wait(35);
  // Holds the next check in its first request, long enough for a tap to arrive in the middle of
  // it.
  app.world.staging.add("/core/GetDeviceInfo", { delay: 8000 });
  await app.until(() => machine.service.currentState === "getDeviceInfo", 35);
  // The service is in the state it works in, while the context still names the screen that the
  // user sees. Events from that screen have to be judged by the latter.
  expect(machine.context.currentState).toBe("offline");
  send("TROUBLESHOOT");
  await app.wait(0);
  expect(screen()).toBe("offlineTroubleshooting");
  await app.wait(60);
  expect(screen()).toBe("offlineTroubleshooting");
});

test("the back key belongs to the machine's screens as long as they are up", async () => {
  await start();
  // Replaced so that the test can count the attempts to leave the app without leaving it.
  const exitApp = vi.spyOn(app.sandbox.util.appNavigator, "exitApp").mockReturnValue(undefined as never);
  const exits = () => exitApp.mock.calls.length;
  orders.internetDown(app.world);
  await app.wait(35);
  app.world.staging.add("/core/GetDeviceInfo", { delay: 8000 });
  await app.until(() => machine.service.currentState === "getDeviceInfo", 35);
  for (let i = 0; i < 3; i++) await app.back();
  send("TROUBLESHOOT");
  await app.back();
  expect(screen()).toBe("offline");
  expect(exits()).toBe(0);

  orders.internetUp(app.world);
  await app.wait(90);
  await app.back();
  // The counterpart to the zero above: with the machine's screens gone, the same key does leave
  // the app.
  expect(exits()).toBe(1);
});

test("a message that is opened over the offline screen keeps the back key, and stays when the line is back", async () => {
  await start({ signedIn: "cloud" });
  orders.internetDown(app.world);
  await app.wait(35);
  expect(screen()).toBe("offline");
  await app.open("vantrel_tallyo");
  // The machine looks again, and finds the same.
  await app.wait(60);
  await app.back();
  expect(app.path).toBe(home);
  await app.open("vantrel_tallyo");
  orders.internetUp(app.world);
  await app.wait(60);
  expect(app.path).toBe("vantrel_tallyo");
});

test("an event counts only where the machine expects it", async () => {
  await start();
  Object.assign(machine.context, { device: { routerName: "Cottage", modelNumber: "QX100" } });
  // The machine is idle, so there is no loss to end and the event is dropped.
  send("FORCEONLINE");
  expect(machine.service.currentState).toBe("idle");
  send("FORCETROUBLESHOOTING");
  await app.wait(0);
  expect(screen()).toBe("offline");
  // The model in the context is handed on to the app's product configuration when the screens
  // open.
  expect(app.sandbox.productConfig.modelNumber).toBe("QX100");
  for (const event of ["FORCEONLINE", "FORCETROUBLESHOOTING", "BACK"]) {
    send(event as IceMachineEvent);
    expect(machine.service.currentState).toBe("offline");
  }
});

test("the list of networks opens once, and later screens lead back again", async () => {
  await start({ signedIn: "cloud" });
  orders.internetDown(app.world);
  await app.wait(35);
  send("SWITCHNETWORK");
  await app.wait(1);
  expect(app.path).toBe("vantrel_login/networkSelect");
  await app.open(home);
  orders.internetUp(app.world);
  await app.wait(35);
  send("FORCETROUBLESHOOTING");
  await app.wait(35);
  // The offline screen was forced although the line is well, so the next check leads away from it.
  // It has to lead home, not to the list of networks opened earlier.
  expect(app.visited.slice(-2)).toEqual(["vantrel_connectivity/offline", home]);
});

test("a cancelled log-out leaves no trace, a confirmed one opens what was chosen", async () => {
  const { globalEvent } = await start();
  const logout = vi.fn();
  // The app's own listeners go, so that a confirmed log-out is only counted.
  globalEvent.off("logout");
  globalEvent.on("logout", logout);
  orders.internetDown(app.world);
  await app.wait(35);
  const answer = async (button: string) => {
    machine.context.restartPath = "vantrel_login/adminLogin";
    send("LOGOUT");
    await app.wait(1);
    // What others send does not disturb the question.
    send("START");
    await app.wait(1);
    // A popup that was answered before may still be on its way out, and its buttons must not be
    // the ones that are found.
    document.querySelector<HTMLElement>(`.popup:not(.leaving) ${button}`)?.click();
    await app.wait(1);
  };
  await answer(".closeButton");
  expect(screen()).toBe("offline");
  orders.phoneLeavesWifi(app.world);
  // The second round starts from another screen: a cancelled question has to lead back to the one
  // it was asked from.
  await app.wait(35);
  await answer(".cancel");
  expect(screen()).toBe("localNotBehindRouter");
  expect(machine.context.restartPath).toBeUndefined();
  expect(logout).not.toHaveBeenCalled();
  await answer(".confirm");
  expect(logout).toHaveBeenCalledTimes(1);
  expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/adminLogin");
});

test("the router's record outlives the app's run, without what opens its Wi-Fi", async () => {
  const { connectivity, sandbox } = await start();
  // Written into the live record, which the machine stores after its next transition. `store`
  // drops a member by its name, at whatever depth, so the passphrase inside the list has to go
  // too.
  Object.assign(machine.context.device, {
    routerName: "Harbour Home",
    wifiSettings: [{ ssid: "Harbour Home", passphrase: "sail-away-2026" }],
  });
  await app.wait(35);
  const text = localStorage.getItem("iceMachineConnectivity") ?? "";
  expect(JSON.parse(text)).toMatchObject({ routerName: "Harbour Home", wanStatus: "Connected" });
  expect(text).not.toContain("sail-away");

  const { createIceMachine } = await import("./index");
  // Stands for the next run of the app, with an empty device. The stored record is taken over only
  // if its serial number is missing or matches that of the credentials.
  const next = createIceMachine(sandbox, { device: {}, credentials: connectivity.getCredentials() });
  expect(next.context.device.routerName).toBe("Harbour Home");

  localStorage.clear();
  connectivity.isLoggingOut = true;
  // Checks go on meanwhile, and without the test of `isLoggingOut` a transition would write the
  // record anew.
  await app.wait(35);
  expect(localStorage.getItem("iceMachineConnectivity")).toBeNull();
});

test("another router on the phone's network is not the one of the sign-in", async () => {
  await start();
  // With a local sign-in `isOtherRouter` compares the serial number in the answer with that of the
  // credentials, so an answering router is not enough.
  app.world.router.node.serialNumber = "47A1C0009001";
  await app.wait(35);
  expect(screen()).toBe("localNotBehindRouter");
});

test("a changed password says nothing about the internet", async () => {
  await start();
  app.world.router.account.password = "Another-2026!";
  // The refusal is an answer: `isSignInRefused` recognises it for a local sign-in, and no screen
  // opens.
  await app.wait(35);
  expect(app.visited).toEqual([]);
});
