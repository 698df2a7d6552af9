/*
 * The simulated phone is tested through its plugin calls and its own methods, from Wi-Fi and
 * permissions to routing and poor connections. Each test gets a fresh World under fake timers, so
 * waits pass only when a test advances the time. Calls that take time are therefore started first,
 * then the clock is moved, and only then are they awaited.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { orders } from "../orders";
import { World } from "../world";

let world: World;
beforeEach(() => {
  // Goes before the World is built, so that nothing in it starts on real timers.
  vi.useFakeTimers();
  world = new World();
});
afterEach(() => {
  world.end();
  vi.useRealTimers();
});

const ask = (action: string, ...args: unknown[]) => world.phone.exec("NetworkManagerPlugin", action, args);
/**
 * Awaiting the call before moving the clock would hang, since fake time stands still by itself.
 */
const join = async (...args: unknown[]) => {
  const answer = ask("connectToWiFi", ...args);
  await vi.advanceTimersByTimeAsync(1000);
  return answer;
};
const getDeviceInfo = {
  method: "POST" as const,
  url: "https://192.168.1.1/VREX/",
  headers: { "X-VREX-Action": "http://example/core/GetDeviceInfo" },
  body: "{}",
  timeout: 5000,
};

test("the phone stands on the home's Wi-Fi and says so", async () => {
  // The Phone constructor joins the first network on the air, so no test has to join one first.
  // The plugin gives the name inside double quotes.
  expect(await ask("getSSID")).toBe('"Harbour Home"');
  expect(await ask("getGatewayIPAddress")).toBe("192.168.1.1");
  expect(await ask("getDeviceIPAddress")).toMatch(/^192\.168\.1\.\d+$/);
  expect(await ask("getDNSSettings")).toEqual({ dns: ["192.168.1.1"], gateway: "192.168.1.1" });
});

test("joining takes the right passphrase, and each change is told", async () => {
  const changes: unknown[] = [];
  const stop = world.phone.follow("NetworkManagerPlugin", "listenToWiFiChanges", [], (change) =>
    changes.push(change),
  );
  world.phone.leave();
  expect(await ask("getSSID")).toBe("<unknown ssid>");
  // A wrong passphrase leaves the phone where it was, so no change is told.
  expect(await join("Harbour Home", "guess", "WPA")).toBe("ERROR");
  expect(await join("Harbour Home", "sail-away-2026", "WPA")).toBe("OK");
  // Stopped before the second leave, so the list ends at three records: the state at the start,
  // the leave and the successful join.
  stop();
  world.phone.leave();
  expect(changes).toEqual([
    expect.objectContaining({ ssid: '"Harbour Home"' }),
    { ssid: '""', ipAddress: "", networkType: "MOBILE", connected: true },
    expect.objectContaining({ ssid: '"Harbour Home"', networkType: "WIFI", connected: true }),
  ]);
});

test("a network that vanishes drops the phone, which comes back by itself unless it was taken off", () => {
  const { phone } = world;
  const air = vi.spyOn(world, "networks");
  // Taken while the spy still calls through, to be put back later as the unchanged network.
  const home = world.networks();
  air.mockReturnValue([]);
  phone.look();
  expect(phone.wifi).toBeUndefined();
  // The phone knows this name, but `look` also compares the remembered passphrase with the one on
  // the air, and they differ.
  air.mockReturnValue(home.map((network) => ({ ...network, passphrase: "changed-since" })));
  phone.look();
  expect(phone.wifi).toBeUndefined();
  air.mockReturnValue(home);
  phone.look();
  expect(phone.wifi).toBe("Harbour Home");
  // Leaving by hand sets a flag that makes `look` treat no network as usable, even a known one in
  // range.
  phone.leave();
  phone.look();
  expect(phone.wifi).toBeUndefined();
});

test.each([
  ["its certificate was never accepted", () => {}, "certificate"],
  ["the phone is elsewhere", () => world.phone.joinAsUser("Quayside Café"), "refused"],
  ["nobody answers in time", () => {}, "timeout"],
])("a request to the router fails when %s", async (_, arrange, reason) => {
  if (reason !== "certificate")
    await world.phone.exec("HttpClientPlugin", "acceptRouterCertificate", ["192.168.1.1"]);
  // Carrying never settles, so in the last case only the request's own timeout can end the call.
  world.carry = () => new Promise(() => {});
  arrange();
  // The expectation is attached before time moves, so the rejection already has a handler when it
  // comes.
  const answer = expect(world.phone.exec("HttpClientPlugin", "send", [getDeviceInfo, 1])).rejects.toThrow(
    reason,
  );
  // Equals the `timeout` of `getDeviceInfo`.
  await vi.advanceTimersByTimeAsync(5000);
  await answer;
});

test("a request can be called back", async () => {
  await world.phone.exec("HttpClientPlugin", "acceptRouterCertificate", ["192.168.1.1"]);
  world.carry = () => new Promise(() => {});
  const answer = expect(world.phone.exec("HttpClientPlugin", "send", [getDeviceInfo, 7])).rejects.toThrow(
    "aborted",
  );
  // Lets the request get under way before it is aborted; 7 is the number that ties `abort` to
  // `send`.
  await vi.advanceTimersByTimeAsync(1);
  await world.phone.exec("HttpClientPlugin", "abort", [7]);
  await answer;
});

test("another app of the phone sends this one to the background until the user comes back", async () => {
  const { phone } = world;
  const heard: string[] = [];
  phone.events.on("event", (name) => heard.push(name));
  const sent = phone.exec("SocialSharingPlugin", "shareViaSMS", [{ message: "Come over" }]);
  sent.then(() => heard.push("sent"));
  await vi.advanceTimersByTimeAsync(1000);
  expect(phone.browser).toContain("Come over");
  // The share stays unanswered while the other app is shown.
  expect(heard).toEqual(["pause"]);
  // With something shown over the app, back closes it instead of sending `backbutton`. That
  // browser event triggers the resume, and only then does the share resolve.
  phone.pressBack();
  await sent;
  expect(heard).toEqual(["pause", "resume", "sent"]);

  phone.location = { isOn: false, status: "denied_always" };
  await phone.exec("NativeSettingsPlugin", "open", ["location"]);
  // Opening the settings turns the switch on, but a permission refused for good stays refused.
  expect(phone.location).toEqual({ isOn: true, status: "denied_always" });
});

test("a plugin can be missing, fail or stay silent", async () => {
  const { phone } = world;
  const read = () => phone.exec("SecureStorePlugin", "getObject", ["usercredentials"]);
  phone.faults.set("SecureStorePlugin", "missing");
  expect(phone.services).not.toContain("SecureStorePlugin");
  await expect(read()).rejects.toThrow("has no");
  phone.faults.set("SecureStorePlugin", "failing");
  await expect(read()).rejects.toThrow("failed");
  // The promise never settles, unlike the two faults above, which reject.
  phone.faults.set("SecureStorePlugin", "silent");
  const answered = vi.fn();
  // One mock takes both outcomes, so an answer or an error would each fail the check.
  read().then(answered, answered);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(answered).not.toHaveBeenCalled();
});

test.each([
  { name: "a read with a body", method: "GET" },
  { name: "a write without one", body: undefined },
  { name: "a header that is not ASCII", headers: { "X-Name": "Café" } },
  { name: "an address that is not ASCII", url: "https://192.168.1.1/Café" },
])("no phone sends $name", async ({ name: _, ...fields }) => {
  // The case's fields come last and win: `body: undefined` removes the body, and `method: "GET"`
  // keeps it, which makes the read invalid.
  const request = { ...getDeviceInfo, url: "http://192.168.1.1/VREX/", ...fields };
  const answer = world.phone.exec("HttpClientPlugin", "send", [request, 1]);
  await expect(answer).rejects.toThrow("no phone sends such a request");
});

test("with a dead line the phone's routing decides who is in reach", async () => {
  const inReach = async () => {
    // Any rejection counts as out of reach, whatever its reason.
    const reaches = async (request: object) => {
      const answer = world.phone.exec("HttpClientPlugin", "send", [request, 1]);
      return answer.then(
        () => true,
        () => false,
      );
    };
    await world.phone.exec("HttpClientPlugin", "acceptRouterCertificate", ["192.168.1.1"]);
    const online = {
      method: "GET",
      url: "https://cloud.vantrel.example/images/online.png",
      headers: {},
      timeout: 5000,
    };
    return { router: await reaches(getDeviceInfo), cloud: await reaches(online) };
  };
  const by = async (way: Parameters<typeof orders.phoneRoutes>[1]["by"]) => {
    orders.phoneRoutes(world, { by: way });
    return inReach();
  };
  // The tunnel leads past the home, so the phone has no routers, while the line is still up for
  // the cloud.
  expect(await by("vpn")).toEqual({ router: false, cloud: true });
  orders.internetDown(world);
  // All goes by Wi-Fi, whose line is now dead; the router needs no internet.
  expect(await by("wifi")).toEqual({ router: true, cloud: false });
  // Only what the Wi-Fi cannot reach moves to mobile data, so the router stays in reach.
  expect(await by("both")).toEqual({ router: true, cloud: true });
  // Everything moves to mobile data, and the router is lost with it.
  expect(await by("one")).toEqual({ router: false, cloud: true });
  // The routing is still `one`, but without mobile data there is nothing to move to: the phone
  // falls back to Wi-Fi, finding the router again and losing the cloud.
  orders.phoneHas(world, { mobileData: false });
  expect(await inReach()).toEqual({ router: true, cloud: false });
});

test("a poor connection loses its share, the same one each time, and is slow with the rest", async () => {
  // Gives the milliseconds until the answer, or 0 when none came within 8000.
  const send = async () => {
    const start = world.clock.now();
    const answer = world.carry(getDeviceInfo, world.phone.wifi).then(() => world.clock.now() - start);
    const isLost = world.clock.sleep(8000).then(() => 0);
    await vi.advanceTimersByTimeAsync(8000);
    // Both may have settled by now; the race then takes the first in the list, so an answer beats
    // the loss.
    return Promise.race([answer, isLost]);
  };
  const sendTen = async () => {
    // Giving the order again with the same seed restarts the losses, so both rounds can be
    // compared.
    orders.connectionIs(world, { to: "router", isSlow: true, loses: 0.3, seed: 7 });
    const times: number[] = [];
    for (let count = 0; count < 10; count++) times.push(await send());
    return times;
  };
  const times = await sendTen();
  const delivered = times.filter((time) => time > 0);
  // A share of 0.3 means about 7 of 10 arrive; the bounds leave room for chance but demand at
  // least one loss.
  expect(delivered.length).toBeGreaterThan(4);
  expect(delivered.length).toBeLessThan(10);
  for (const time of delivered) expect(time).toBeGreaterThanOrEqual(1000);
  expect(await sendTen()).toEqual(times);

  orders.connectionIs(world, { goneFor: 10 });
  expect(await send()).toBe(0);
  // The 8000 ms spent in `send` and these 3000 make 11 seconds, just past the gap of 10.
  await vi.advanceTimersByTimeAsync(3000);
  const start = world.clock.now();
  // Awaited without advancing the clock, so it would hang if the connection were still slow or
  // gone.
  await world.carry(getDeviceInfo, world.phone.wifi);
  expect(world.clock.now()).toBe(start);
});
