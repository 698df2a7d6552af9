import { afterEach, expect, test, vi } from "vitest";
import { type ConnectedHome, pass, startConnectivity } from "../../../simulator/connected";
import { orders } from "../../../simulator/orders";
import { iPhone } from "../../../simulator/phone/phone";
import { admin, owner } from "../../../testing/account";

let app: ConnectedHome;
let events: string[];
afterEach(() => app.end());

async function start(options: Parameters<typeof startConnectivity>[0] = {}) {
  app = await startConnectivity({ credentials: owner, ...options });
  const [account] = app.world.cloud.accounts.values();
  if (app.connectivity.getCredentials().loginType === "cloud") {
    await app.connectivity.setCredentials({ token: app.world.cloud.sessions.open(account!).access_token });
  }
  app.connectivity.loggedIn = "cloud";
  await app.begin();
  events = [];
  for (const name of [
    "offline",
    "online",
    "networkChangeStarted",
    "networkChange",
    "networkChangeFinished",
  ] as const) {
    app.globalEvent.on(name, () => events.push(name));
  }
  app.sent.length = 0;
  return app;
}

const hosts = () => app.sent.splice(0).map(({ url }) => new URL(url).hostname);
const announced = ["networkChangeStarted", "networkChange", "networkChangeFinished"];

test("the start is no move: nothing is held back or announced twice", async () => {
  const { vrex } = await start();
  expect(app.log.filter((line) => line.startsWith("Network Change"))).toHaveLength(1);
  const before = vrex.getOptions().callUUID;
  // The app was away for a moment.
  app.connectivity.stopListenToWiFiChanges();
  app.connectivity.listenToWiFiChanges();
  await pass(10_000);
  expect(vrex.getOptions().callUUID).toBe(before);
  expect(events).toEqual([]);
});

test("the phone leaves home and comes back: requests wait until it is clear which way they go", async () => {
  const { vrex, world } = await start();
  const ask = () => vrex.send("/router/GetWANStatus", {}, { noCaching: true });
  const before = vrex.getOptions().callUUID;
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await pass(100);
  let answer = ask();
  await pass(1500);
  expect(hosts()).toEqual([]);
  await pass(4000);
  expect((await answer).result).toBe("OK");
  expect(hosts().at(-1)).toBe("cloud.vantrel.example");
  await pass(5000);
  expect(events).toEqual(announced);
  expect(vrex.getOptions().callUUID).not.toBe(before);

  orders.phoneJoinsWifi(world);
  await pass(5000);
  answer = ask();
  await pass(1000);
  expect((await answer).result).toBe("OK");
  expect(hosts().at(-1)).toBe("192.168.1.1");
});

test("a phone that moved while the app was away is noticed when it is back", async () => {
  const { connectivity, world } = await start();
  connectivity.stopListenToWiFiChanges();
  connectivity.onPause();
  world.phone.leave();
  await pass(60_000);
  expect(connectivity.isLocal).toBe(true);
  connectivity.listenToWiFiChanges();
  connectivity.onResume();
  await pass(10_000);
  expect(connectivity.isLocal).toBe(false);
  expect(events).toEqual(expect.arrayContaining(announced));
});

test("of many moves at once, the last one counts", async () => {
  const { world, connectivity } = await start();
  for (const name of ["Quayside Café", undefined, "Quayside Café", undefined]) {
    orders.phoneJoinsWifi(world, name ? { name } : {});
    await pass(1000);
  }
  await pass(10_000);
  expect(connectivity.isLocal).toBe(true);
  expect(events).toEqual(announced);
});

test("a search that takes long holds nothing back for long, and is heard in the end", async () => {
  const { world, vrex, discoveredRouters } = await start();
  let finish = () => {};
  const clearAndSearch = () => {
    discoveredRouters.clear();
    return new Promise<void>((resolve) => {
      finish = resolve;
    });
  };
  Object.assign(discoveredRouters, { clearAndSearch });
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await pass(14_000);
  vrex.send("/router/GetWANStatus", {}, { noCaching: true }).catch(() => {});
  expect(hosts()).toEqual([]);
  await pass(1500);
  expect(hosts()).not.toEqual([]);
  await pass(5000);
  expect(events).toEqual(announced);
  finish();
  await pass(5000);
  expect(events).toEqual([...announced, ...announced]);
});

test("during a restart of the router that the app itself caused, nobody signs in or checks", async () => {
  const { world, globalEvent } = await start();
  const quiet = vi.fn();
  globalEvent.on("networkChangeDuringInterruption", quiet);
  globalEvent.emit("uiInterruptionStarted");
  world.router.restart(20_000);
  await pass(60_000);
  expect(events.filter((event) => event.startsWith("networkChange"))).toEqual([]);
  expect(quiet).toHaveBeenCalled();
  // The way to the router is as it was.
  expect(app.vrex.getOptions().route).toMatchObject({ address: "192.168.1.1" });
});

test("somebody who is typing a sign-in is left alone; a stored one is taken up", async () => {
  const { world, connectivity, authentication } = await start({ credentials: {} });
  connectivity.loggedIn = false;
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await pass(10_000);
  expect(authentication.authorize).not.toHaveBeenCalled();
  await connectivity.setCredentials(admin);
  orders.phoneJoinsWifi(world);
  await pass(10_000);
  expect(authentication.authorize).toHaveBeenCalledTimes(1);
});

test("a phone without any connection says so once, and when it is over", async () => {
  const { world, connectivity } = await start();
  const send = vi.fn();
  connectivity.iceMachine = { context: {}, service: { send } } as never;
  world.phone.mobileData = false;
  world.phone.leave();
  await pass(100);
  expect(events).toEqual(["offline"]);
  expect(send).toHaveBeenCalledWith("FORCEOFFLINE");
  orders.phoneJoinsWifi(world);
  await pass(100);
  expect(events).toEqual(["offline", "online"]);
  expect(send).toHaveBeenLastCalledWith("FORCEONLINE");
  await pass(10_000);
  expect(send).toHaveBeenLastCalledWith("START");
});

test("a setup is told instead, and looks after the screens itself", async () => {
  const { world, globalEvent, connectivity } = await start();
  const told = vi.fn();
  globalEvent.on("setupNetworkChange", told);
  globalEvent.emit("setupStarted");
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await pass(10_000);
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ ssid: "Quayside Café", hasChanged: true }));
  expect(events).toEqual([]);
  connectivity.onPause();
  expect(connectivity.isListening).toBe(true);
});

test("an iPhone's host reports the moves", async () => {
  const { world } = await start({ phone: iPhone });
  world.phone.leave();
  await pass(30_000);
  expect(events).toEqual(expect.arrayContaining(announced));
});

test("in the background the app hears nothing; a return waits for the end of an interruption", async () => {
  const { connectivity, globalEvent, uiInterface } = await start();
  connectivity.onPause();
  connectivity.onPause();
  expect(app.log).toContain("Global events are off already");
  document.dispatchEvent(new Event("offline"));
  expect(events).toEqual([]);

  globalEvent.emit("uiInterruptionStarted");
  connectivity.onResume({ isEditing: true });
  connectivity.onResume();
  expect(connectivity.isListening).toBe(false);
  globalEvent.emit("uiInterruptionFinished");
  expect(connectivity.isListening).toBe(true);
  expect(uiInterface.hideSpinner).toHaveBeenCalledTimes(1);
});

test("an iPhone's first move starts a check of the connection", async () => {
  const { connectivity, world } = await start({ phone: iPhone });
  const send = vi.fn();
  Object.assign(connectivity, { iceMachine: { context: {}, service: { send, currentState: "idle" } } });
  world.phone.leave();
  await pass(30_000);
  expect(send).toHaveBeenCalledWith("START");
});

test.each(["resume", "online"])("the connection type is asked for again on %s", async (event) => {
  const { connectivity, discoveredRouters } = await start();
  discoveredRouters.connectionType = "none";
  document.dispatchEvent(new Event(event));
  await pass(10);
  expect(connectivity.getConnection().wifi).toBe(true);
});
