/*
 * Moves a simulated phone between networks and checks what the app holds back, finds and
 * announces. A report passes from NetworkReports to NetworkChange, which pauses requests, searches
 * for the router, resumes them and then emits the three announced events. Every test calls start()
 * first, because it sets the shared app, vrex and events. The waits are in seconds and are chosen
 * around the delays in NetworkChange: 2 to settle, at most 15 until requests resume, 1.5 to gather
 * reports, and 2 between networkChangeStarted and the other two events.
 */
import { expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { admin } from "../../../testing/account";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";
import type { VrexClient } from "../../corvex-lib/corvex-vrex/client";

let app: App;
let vrex: VrexClient;
let events: string[];

async function start(options: StartOptions = { signedIn: "cloud" }) {
  app = await startApp(options);
  ({ vrex } = await import("../../corvex-lib/corvex-vrex"));
  // Lets the start-up search and its own announcement pass. Events are recorded and sent requests
  // counted only from here, so the tests see nothing of the start.
  await app.wait(20);
  events = [];
  record(announced);
  app.sent.length = 0;
  return { ...app.sandbox, world: app.world };
}

/**
 * Empties the list as it reads, so each call returns only the hosts asked since the call before.
 */
const hosts = () => app.sent.splice(0).map(({ url }) => new URL(url).hostname);
const announced = ["networkChangeStarted", "networkChange", "networkChangeFinished"] as const;

function record(names: readonly ("offline" | "online" | (typeof announced)[number])[]): void {
  for (const name of names) app.sandbox.globalEvent.on(name, () => events.push(name));
}

test("the start is no move: nothing is held back or announced twice", async () => {
  await start();
  expect(app.log.filter((line) => line.startsWith("Network Change"))).toHaveLength(1);
  const before = vrex.getOptions().callUUID;
  // The app was away for a moment.
  app.sandbox.connectivity.stopListenToWiFiChanges();
  app.sandbox.connectivity.listenToWiFiChanges();
  await app.wait(10);
  // A new callUUID is set only for a report with hasChanged. Listening again brings the same
  // network, which does not count as new.
  expect(vrex.getOptions().callUUID).toBe(before);
  expect(events).toEqual([]);
});

test("the phone leaves home and comes back: requests wait until it is clear which way they go", async () => {
  const { world } = await start();
  const ask = () => vrex.send("/router/GetWANStatus", {}, { noCaching: true });
  const before = vrex.getOptions().callUUID;
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  // The report must be heard first, since it is what pauses the client. A request sent earlier
  // could still leave by the old route.
  await app.wait(0.1);
  let answer = ask();
  await app.wait(1.5);
  // Only 1.6 seconds have passed since the move, less than the 2 seconds before the search even
  // starts, so the request must still be waiting.
  expect(hosts()).toEqual([]);
  await app.wait(4);
  expect((await answer).result).toBe("OK");
  expect(hosts().at(-1)).toBe("cloud.vantrel.example");
  await app.wait(5);
  // Equality also proves the order, and that one move is announced once.
  expect(events).toEqual(announced);
  expect(vrex.getOptions().callUUID).not.toBe(before);

  orders.phoneJoinsWifi(world);
  await app.wait(5);
  answer = ask();
  await app.wait(1);
  expect((await answer).result).toBe("OK");
  expect(hosts().at(-1)).toBe("192.168.1.1");
});

test.each(["by itself", "on a return to the app"])(
  "a router that is slow to answer when the phone comes home is found later, %s",
  async (how) => {
    const { world, connectivity } = await start({ signedIn: "cloud", away: true });
    // Bound to the world, because the method is taken off its object and put back later.
    const routersOn = world.routersOn.bind(world);
    world.routersOn = () => [];
    orders.phoneJoinsWifi(world);
    await app.wait(12);
    // The search has ended without a router, so the phone counts as away although it is on the
    // home Wi-Fi.
    expect(connectivity.isLocal).toBe(false);
    world.routersOn = routersOn;
    // The second search comes 20 seconds after the first has ended. The wait reaches 37 seconds
    // after the move, well past it.
    if (how === "by itself") await app.wait(25);
    else {
      world.phone.pause();
      await app.wait(1);
      world.phone.resume();
      // Only 18 seconds after the move, so the timed second search cannot have run yet. The return
      // itself must have caused the search.
      await app.wait(5);
    }
    expect(connectivity.isLocal).toBe(true);
  },
);

test("a phone that moved while the app was away is noticed when it is back", async () => {
  const { connectivity, world } = await start();
  connectivity.stopListenToWiFiChanges();
  connectivity.onPause();
  world.phone.leave();
  await app.wait(60);
  // Still local after a minute away, which shows that the move was not heard. Without this, the
  // check after the return would prove nothing.
  expect(connectivity.isLocal).toBe(true);
  connectivity.listenToWiFiChanges();
  connectivity.onResume();
  await app.wait(10);
  expect(connectivity.isLocal).toBe(false);
  expect(events).toEqual(expect.arrayContaining([...announced]));
});

test("Android's networks are followed again after every pause, also away from home", async () => {
  const { world } = await start({ signedIn: "local" });
  world.phone.leave();
  await app.wait(30);
  world.phone.pause();
  await app.wait(10);
  world.phone.resume();
  await app.wait(10);
  // The shortened ending matches both registering and unregistering, so the last entry tells which
  // of the two came last.
  const calls = world.log.entries.filter(({ what }) => what.endsWith("egisterNetworkCallback"));
  expect(calls.at(-1)?.what).toBe("NetworkManagerPlugin.registerNetworkCallback");
  orders.phoneJoinsWifi(world);
  await app.until("is Online");
});

test("of many moves at once, the last one counts", async () => {
  const { world, connectivity } = await start();
  // The moves are one second apart, less than the 2 seconds before a search starts. Each one
  // cancels the search planned by the one before, so only the last, back to the home Wi-Fi, leads
  // to a search and an announcement.
  for (const name of ["Quayside Café", undefined, "Quayside Café", undefined]) {
    orders.phoneJoinsWifi(world, name ? { name } : {});
    await app.wait(1);
  }
  await app.wait(10);
  expect(connectivity.isLocal).toBe(true);
  expect(events).toEqual(announced);
});

test("a search that takes long holds nothing back for long, and is heard in the end", async () => {
  const { world, discoveredRouters } = await start();
  let finish = () => {};
  // Replaces the search with one that ends only when the test calls finish. It still clears the
  // routers, as the old ones must not count on the new network.
  const clearAndSearch = () => {
    discoveredRouters.clear();
    return new Promise<void>((resolve) => {
      finish = resolve;
    });
  };
  Object.assign(discoveredRouters, { clearAndSearch });
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await app.wait(14);
  // The answer is of no interest here; the catch keeps a failure from surfacing as an unhandled
  // rejection.
  vrex.send("/router/GetWANStatus", {}, { noCaching: true }).catch(() => {});
  expect(hosts()).toEqual([]);
  await app.wait(1.5);
  // Now 15.5 seconds after the move. The limit of 15 has released the requests although the search
  // is still running.
  expect(hosts()).not.toEqual([]);
  await app.wait(5);
  expect(events).toEqual(announced);
  finish();
  await app.wait(5);
  // The late end of the search arrives for the same move, so it is announced a second time.
  expect(events).toEqual([...announced, ...announced]);
});

test("during a restart of the router that the app itself caused, nobody signs in or checks", async () => {
  const { world, globalEvent } = await start();
  const quiet = vi.fn();
  globalEvent.on("networkChangeDuringInterruption", quiet);
  globalEvent.emit("uiInterruptionStarted");
  world.router.restart(20_000);
  await app.wait(60);
  // During an interruption the arrival emits networkChangeDuringInterruption and returns before
  // the announcement, which is also what would lead to a sign-in or a check.
  expect(events.filter((event) => event.startsWith("networkChange"))).toEqual([]);
  expect(quiet).toHaveBeenCalled();
  // The way to the router is as it was.
  expect(vrex.getOptions().route).toMatchObject({ address: "192.168.1.1" });
});

/** The app's interruptions during a save of five seconds, in which something happens to the phone */
async function saveWhile(happen: (world: World) => void): Promise<number> {
  const { runSave } = await import("../saving/runSave");
  const interrupt = vi.fn();
  app.sandbox.globalEvent.on("uiInterruptionStarted", interrupt);
  const save = () => new Promise((resolve) => setTimeout(resolve, 5000));
  const saving = runSave({ save, readBack: async () => true });
  // One second into the save's five, so whatever happens to the phone falls within it.
  await app.wait(1);
  happen(app.world);
  await app.finish(saving);
  return interrupt.mock.calls.length;
}

/**
 * The record is unchanged, so the report does not count as new and the save goes on undisturbed.
 */
const repeatReport = ({ phone }: World) => phone.events.emit("network", phone.networkRecord);
const dropOff = (world: World) => {
  world.phone.leave();
  orders.phoneJoinsWifi(world);
};

test.each([
  ["repeats its last report", repeatReport, 0],
  ["drops off the Wi-Fi for a moment", dropOff, 1],
])("a phone that %s during a save may be taken to another Wi-Fi afterwards", async (_, happen, count) => {
  const { world } = await start({ signedIn: "local" });
  // Saves are interrupted only by a changed report while no interruption is running. The repeat
  // therefore gives 0, and leaving and rejoining gives 1 rather than 2.
  expect(await saveWhile(happen)).toBe(count);
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await app.wait(120);
  // Two minutes later the phone is still where it was taken; the app must not pull it back to the
  // home Wi-Fi.
  expect(world.phone.wifi).toBe("Quayside Café");
});

test.each<[string, (world: World) => void, wifi: string | undefined]>([
  ["to none", ({ phone }) => phone.leave(), undefined],
  [
    "to the modem's",
    (world) => {
      // Comes before the restart, so that the phone has another known Wi-Fi to join once the
      // router's own is gone.
      orders.phoneKnowsModem(world);
      world.router.restartWifi();
    },
    "Harbour Modem",
  ],
])("a phone that has lost the Wi-Fi through a save %s is taken back to it", async (_, happen, wifi) => {
  const { world } = await start();
  await saveWhile(happen);
  // Checked right after the save, to prove that the Wi-Fi was really lost before the return is
  // expected.
  expect(world.phone.wifi).toBe(wifi);
  await app.wait(60);
  expect(world.phone.wifi).toBe("Harbour Home");
});

test("somebody who is typing a sign-in is left alone; a stored one is taken up", async () => {
  const { world, connectivity, authentication } = await start({});
  const authorize = vi.spyOn(authentication, "authorize");
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await app.wait(10);
  // The move has been followed and announced by now, but without a stored loginType no sign-in is
  // tried.
  expect(authorize).not.toHaveBeenCalled();
  await connectivity.setCredentials(admin);
  orders.phoneJoinsWifi(world);
  await app.wait(10);
  expect(authorize).toHaveBeenCalledTimes(1);
});

test("a phone without any connection says so, and when it is over", async () => {
  const { world, connectivity } = await start();
  const send = vi.spyOn((await connectivity.loadIceMachine()).service, "send");
  record(["offline", "online"]);
  // Without this the phone would still be online through mobile data after leaving the Wi-Fi.
  world.phone.mobileData = false;
  world.phone.leave();
  await app.wait(0.1);
  // The same event may come more than once; the set drops the repeats and keeps the order of first
  // appearance.
  expect([...new Set(events)]).toEqual(["offline"]);
  expect(send).toHaveBeenCalledWith("FORCEOFFLINE");
  orders.phoneJoinsWifi(world);
  await app.wait(0.1);
  expect([...new Set(events)]).toEqual(["offline", "online"]);
  expect(send).toHaveBeenCalledWith("FORCEONLINE");
  // Forgets earlier calls, so the START below must belong to the return.
  send.mockClear();
  await app.wait(10);
  expect(send).toHaveBeenCalledWith("START");
});

test("a setup is told instead, and looks after the screens itself", async () => {
  const { world, globalEvent, connectivity } = await start();
  const told = vi.fn();
  globalEvent.on("setupNetworkChange", told);
  globalEvent.emit("setupStarted");
  orders.phoneJoinsWifi(world, { name: "Quayside Café" });
  await app.wait(10);
  expect(told).toHaveBeenCalledWith(expect.objectContaining({ ssid: "Quayside Café", hasChanged: true }));
  // In a setup the search ends with setupNetworkChange, and none of the usual three events may
  // follow.
  expect(events).toEqual([]);
  connectivity.onPause();
  // Outside a setup a pause ends the listening; here it must go on.
  expect(connectivity.isListening).toBe(true);
});

test("an iPhone's host reports the moves", async () => {
  const { world } = await start({ platform: "iPhone", signedIn: "cloud" });
  world.phone.leave();
  await app.wait(30);
  // Allows for further reports, so neither the number nor the order of the events is checked.
  expect(events).toEqual(expect.arrayContaining([...announced]));
});

test("in the background the app hears nothing; a return waits for the end of an interruption", async () => {
  const { connectivity, globalEvent, uiInterface } = await start();
  record(["offline"]);
  const hideSpinner = vi.spyOn(uiInterface, "hideSpinner");
  connectivity.onPause();
  connectivity.onPause();
  expect(app.log).toContain("Global events are off already");
  document.dispatchEvent(new Event("offline"));
  expect(events).toEqual([]);

  globalEvent.emit("uiInterruptionStarted");
  connectivity.onResume({ isEditing: true });
  connectivity.onResume();
  // Both returns came during the interruption, so listening has to wait for its end.
  expect(connectivity.isListening).toBe(false);
  globalEvent.emit("uiInterruptionFinished");
  expect(connectivity.isListening).toBe(true);
  expect(hideSpinner).toHaveBeenCalledTimes(1);
});

test("an iPhone's first move starts a check of the connection", async () => {
  const { connectivity, world } = await start({ platform: "iPhone", signedIn: "cloud" });
  const send = vi.spyOn((await connectivity.loadIceMachine()).service, "send");
  world.phone.leave();
  await app.wait(30);
  // Until a first announcement has settled the start-up, it is loggedIn that lets an iPhone's move
  // send START.
  expect(send).toHaveBeenCalledWith("START");
});

test.each(["resume", "online"])("the connection type is asked for again on %s", async (event) => {
  const { connectivity, discoveredRouters } = await start();
  // A stale value, which only a fresh question to the phone can replace.
  discoveredRouters.connectionType = "none";
  document.dispatchEvent(new Event(event));
  await app.wait(0.01);
  expect(connectivity.getConnection().wifi).toBe(true);
});
