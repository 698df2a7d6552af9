import { afterEach, expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startWatch, type Watch } from "../../../../simulator/watched";
import type { IceMachineEvent } from "./context";

let app: Watch;
afterEach(() => app.end());

const start = async (options?: Parameters<typeof startWatch>[0]) => {
  app = await startWatch(options);
  return app;
};
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const send = (event: IceMachineEvent) => app.machine.service.send(event);
const screen = () => app.shown.path.replace("vantrel_connectivity/", "");
const home = "vantrel_homescreen";

test("in an hour with the line going up and down there is one check at a time, 15 seconds apart", async () => {
  await start();
  app.world.log.clear();
  const answers = vi.fn();
  app.machine.event.on("finished", answers);
  for (let minute = 0; minute < 60; minute++) {
    if (minute % 3 === 1) orders.internetDown(app.world, { wan: minute % 2 === 0 });
    if (minute % 3 === 0) orders.internetUp(app.world);
    // The user goes on without internet, or a screen reads something in vain.
    if (minute % 4 === 2) send("CONTINUEUSINGAPP");
    if (minute % 5 === 3) for (let i = 0; i < 3; i++) send("START");
    await pass(60);
  }
  const checks = app.checks();
  const pauses = checks.slice(1).map((at, index) => at - checks[index]!);
  expect(checks.length).toBeGreaterThan(60);
  expect(Math.min(...pauses)).toBeGreaterThanOrEqual(15_000);
  expect(answers.mock.calls.length).toBeGreaterThan(30);
  expect(app.paths.filter((path) => path.endsWith("/offline")).length).toBeGreaterThan(5);
}, 20_000);

test("a restart that the app itself causes covers nothing, however the phone fares meanwhile", async () => {
  const { world, vrex } = await start();
  world.phone.mobileData = false;
  await pass(29.9);
  const reboot = vrex.send("/core/Reboot", {});
  send("START");
  await pass(16);
  // Some screen has read something in vain.
  send("START");
  expect(world.phone.wifi).toBeUndefined();
  await pass(24);
  expect(world.phone.wifi).toBeDefined();
  await reboot;
  await pass(60);

  // A firmware update restarts the router too, but the client knows nothing of it.
  app.globalEvent.emit("uiInterruptionStarted");
  world.router.restart(60_000);
  await pass(20);
  send("START");
  await pass(45);
  app.globalEvent.emit("uiInterruptionFinished");
  await pass(60);
  expect(app.paths).toEqual([]);

  // The next loss is nobody's doing.
  orders.phoneLeavesWifi(world);
  await pass(1);
  expect(screen()).toBe("errorNoData");
});

test("a check under way does not make the app forget that the router is in bridge mode", async () => {
  const { world, connectivity } = await start({
    arrange({ router }) {
      router.settings.wan.wanType = "Bridge";
    },
  });
  await pass(31);
  orders.answer(world, { action: "/router/GetWANStatus", delay: 2000, times: "always" });
  const known = new Set<boolean>();
  for (let second = 0; second < 60; second++) {
    await pass(1);
    known.add(connectivity.isInBridgeMode());
  }
  expect([...known]).toEqual([true]);
});

test("no check comes by itself while a form is filled in, the app is away or another screen is open", async () => {
  const { globalEvent, shown } = await start();
  orders.internetDown(app.world);
  globalEvent.emit("editing");
  await pass(120);
  globalEvent.emit("onPause");
  globalEvent.emit("editing:stop");
  await pass(120);
  shown.path = "vantrel_wireless";
  globalEvent.emit("onResume");
  await pass(120);
  expect(app.paths).toEqual([]);

  // What a save found out does cover it.
  send("START");
  await pass(5);
  expect(screen()).toBe("offline");
  orders.internetUp(app.world);
  await pass(35);
  expect(shown.path).toBe("vantrel_wireless");
});

test("after a try-again four checks look for the internet, and the screen of the try comes back", async () => {
  await start();
  orders.internetDown(app.world);
  await pass(35);
  send("TROUBLESHOOT");
  expect(screen()).toBe("offlineTroubleshooting");
  // Whoever only looks has tried nothing.
  send("RESTART");
  send("BACK");
  expect(app.machine.context.isOfflineFromTroubleshooting).toBe(false);
  app.world.log.clear();
  send("TRYAGAIN");
  await pass(44);
  expect(screen()).toBe("vantrel_nodes_setup/checkConnection");
  await pass(5);
  expect(screen()).toBe("offlineTroubleshooting");
  expect(app.machine.context.isOfflineFromTroubleshooting).toBe(true);
  expect(app.checks()).toHaveLength(4);

  send("BACK");
  expect(screen()).toBe("offline");
  send("TROUBLESHOOT");
  send("TRYAGAIN");
  await pass(10);
  orders.internetUp(app.world);
  await pass(15);
  expect(app.shown.path).toBe(home);
});

test("the phone is back on its Wi-Fi: nobody waits for the next look", async () => {
  await start();
  orders.phoneLeavesWifi(app.world);
  await pass(15);
  expect(screen()).toBe("localNotBehindRouter");
  await pass(20);
  orders.phoneJoinsWifi(app.world);
  await pass(8);
  expect(app.shown.path).toBe(home);
});

test("who goes on without internet is left alone until it is back", async () => {
  await start();
  const events: string[] = [];
  for (const name of ["connectivity:online", "connectivity:offline"] as const) {
    app.globalEvent.on(name, () => events.push(name));
  }
  orders.internetDown(app.world);
  await pass(35);
  send("CONTINUEUSINGAPP");
  await pass(1);
  expect(app.shown.path).toBe(home);
  app.paths.length = 0;
  events.length = 0;
  app.world.log.clear();
  await pass(61);
  expect(app.paths).toEqual([]);
  expect(app.checks()).toHaveLength(4);
  expect(events).not.toContain("connectivity:online");

  orders.internetUp(app.world);
  await pass(16);
  expect(app.machine.context.hasSeenOffline).toBe(false);
  expect(events.at(-1)).toBe("connectivity:online");
});

test("a tap counts also while the machine looks again beneath the screen", async () => {
  await start();
  orders.internetDown(app.world);
  await pass(35);
  app.world.staging.add("/core/GetDeviceInfo", { delay: 8000 });
  await pass(32);
  expect(app.machine.service.currentState).toBe("getDeviceInfo");
  expect(app.machine.context.currentState).toBe("offline");
  send("TROUBLESHOOT");
  expect(screen()).toBe("offlineTroubleshooting");
  await pass(60);
  expect(screen()).toBe("offlineTroubleshooting");
});

test("the back key belongs to the machine's screens as long as they are up", async () => {
  await start();
  const { BackButtonController } = await import("../../../libs/backButtonController");
  const { addBackButtonCommand, pressBack } = await import("../../../runtime/backButton");
  new BackButtonController().listen();
  const leave = vi.fn();
  addBackButtonCommand("router", leave, () => true);
  const press = async () => {
    pressBack();
    await pass(1);
  };
  orders.internetDown(app.world);
  await pass(35);
  app.world.staging.add("/core/GetDeviceInfo", { delay: 8000 });
  await pass(30);
  for (let i = 0; i < 3; i++) await press();
  send("TROUBLESHOOT");
  await press();
  expect(screen()).toBe("offline");
  expect(leave).not.toHaveBeenCalled();

  orders.internetUp(app.world);
  await pass(90);
  await press();
  expect(leave).toHaveBeenCalledTimes(1);
});

test("an event counts only where the machine expects it", async () => {
  await start();
  Object.assign(app.machine.context, { device: { routerName: "Cottage", modelNumber: "QX100" } });
  send("FORCEONLINE");
  expect(app.machine.service.currentState).toBe("idle");
  send("FORCETROUBLESHOOTING");
  expect(screen()).toBe("offline");
  expect(app.sandbox.productConfig.modelNumber).toBe("QX100");
  for (const event of ["FORCEONLINE", "FORCETROUBLESHOOTING", "BACK"]) {
    send(event as IceMachineEvent);
    expect(app.machine.service.currentState).toBe("offline");
  }
});

test("the list of networks opens once, and later screens lead back again", async () => {
  await start({ login: "cloud" });
  orders.internetDown(app.world);
  await pass(35);
  send("SWITCHNETWORK");
  await pass(1);
  expect(app.shown.path).toBe("vantrel_login/networkSelect");
  app.shown.path = home;
  orders.internetUp(app.world);
  await pass(35);
  send("FORCETROUBLESHOOTING");
  await pass(35);
  expect(app.paths.slice(-2)).toEqual(["vantrel_connectivity/offline", home]);
});

test("a cancelled log-out leaves no trace, a confirmed one opens what was chosen", async () => {
  const { globalEvent } = await start();
  const logout = vi.fn();
  globalEvent.off("logout");
  globalEvent.on("logout", logout);
  orders.internetDown(app.world);
  await pass(35);
  const answer = async (button: string) => {
    app.machine.context.restartPath = "vantrel_login/adminLogin";
    send("LOGOUT");
    await pass(1);
    // What others send does not disturb the question.
    send("START");
    await pass(1);
    document.querySelector<HTMLElement>(`.popup:not(.leaving) ${button}`)?.click();
    await pass(1);
  };
  await answer(".closeButton");
  expect(screen()).toBe("offline");
  orders.phoneLeavesWifi(app.world);
  await pass(35);
  await answer(".cancel");
  expect(screen()).toBe("localNotBehindRouter");
  expect(app.machine.context.restartPath).toBeUndefined();
  expect(logout).not.toHaveBeenCalled();
  await answer(".confirm");
  expect(logout).toHaveBeenCalledTimes(1);
  expect(sessionStorage.getItem("restartPath")).toBe("vantrel_login/adminLogin");
});

test("the router's record outlives the app's run, without what opens its Wi-Fi", async () => {
  const { connectivity, machine, sandbox } = await start();
  Object.assign(machine.context.device, {
    routerName: "Harbour Home",
    wifiSettings: [{ ssid: "Harbour Home", passphrase: "sail-away-2026" }],
  });
  await pass(35);
  const text = localStorage.getItem("iceMachineConnectivity") ?? "";
  expect(JSON.parse(text)).toMatchObject({ routerName: "Harbour Home", wanStatus: "Connected" });
  expect(text).not.toContain("sail-away");

  const { createIceMachine } = await import("./index");
  const next = createIceMachine(sandbox, { device: {}, credentials: connectivity.getCredentials() });
  expect(next.context.device.routerName).toBe("Harbour Home");

  localStorage.clear();
  connectivity.isLoggingOut = true;
  await pass(35);
  expect(localStorage.getItem("iceMachineConnectivity")).toBeNull();
});

test("another router on the phone's network is not the one of the sign-in", async () => {
  await start();
  app.world.router.node.serialNumber = "47A1C0009001";
  await pass(35);
  expect(screen()).toBe("localNotBehindRouter");
});

test("a changed password says nothing about the internet", async () => {
  await start();
  app.world.router.account.password = "Another-2026!";
  await pass(35);
  expect(app.paths).toEqual([]);
});
