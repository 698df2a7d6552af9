/*
 * Drives a simulated home through the app's own HTTP client and checks both the router's answers
 * and the state they leave behind. Each test starts a new home on a fake clock. Requests go
 * through ask, which set and transact build on, while orders change the home from outside. Time
 * moves in two ways: advancing the timers runs the work that is due, and setting the system time
 * only shifts the date, which is enough for lockouts.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import {
  type ActionPath,
  baseUrl,
  type RequestOf,
  transactionPath,
  type VrexAnswer,
} from "../../src/corvex-lib/corvex-vrex/actions";
import { httpClient } from "../../src/plugins/http-client";
import type { Account } from "../cloud/accounts";
import { orders } from "../orders";
import { startHome, type TestHome } from "../testing";

let home: TestHome;
beforeEach(() => {
  // The fake clock has to be in place before the home starts, or the home would begin on real
  // time. The fixed date also matters to the tests that expect certain days and years.
  vi.useFakeTimers({ now: new Date("2026-10-02T18:30:00Z") });
  home = startHome();
});
afterEach(() => {
  // Tears down in reverse order: the home ends while the fake clock it was started on is still
  // there.
  home.end();
  vi.useRealTimers();
});

/** Asks as the app does: through the shell, with the admin password, on the address that the router has now. */
async function ask(action: string, request: unknown = {}, password = "Harbour-2026!"): Promise<VrexAnswer> {
  // Read anew for each request, because a LAN write can move the router between two calls.
  const { address } = home.world.router;
  await httpClient.acceptRouterCertificate(address);
  const { body } = await httpClient.send({
    method: "POST",
    url: `https://${address}/VREX/`,
    headers: {
      "X-VREX-Action": baseUrl + action,
      "X-VREX-Authorization": `Basic ${btoa(`admin:${password}`)}`,
    },
    body: JSON.stringify(request),
    timeout: 10_000,
  });
  // A refusal by the router is still a normal answer with its own result. The promise rejects only
  // when the exchange itself fails, which is what refusedBy looks at.
  return JSON.parse(body);
}
const set = <Path extends ActionPath>(action: Path, request: RequestOf<Path>) => ask(action, request);
/**
 * Members carry the full action URI, as on the wire; membersOf strips the base again before the
 * router looks them up.
 */
const transact = (...members: [action: ActionPath, request?: unknown][]) =>
  ask(
    transactionPath,
    members.map(([action, request = {}]) => ({ action: baseUrl + action, request })),
  );
/**
 * Success becomes a plain text too, so a request that unexpectedly gets through fails the
 * comparison instead of passing unnoticed.
 */
const refusedBy = (promise: Promise<unknown>) =>
  promise.then(
    () => "an answer",
    ({ reason }) => reason,
  );

/** Lets the promise settle while virtual time runs. */
async function after<T>(milliseconds: number, promise: Promise<T>): Promise<T> {
  // The request is already under way when it is passed in. Its timeout runs on the fake clock, so
  // awaiting it without advancing the time would hang.
  await vi.advanceTimersByTimeAsync(milliseconds);
  return promise;
}

test("a transaction answers its members in their order", async () => {
  // The MAC filter read has to stay first: deadlocks looks for it at any index above 0.
  const { result, responses } = await transact(
    ["/macfilter/GetMACFilterSettings"],
    ["/core/GetDeviceInfo"],
    ["/locale/GetLocalTime"],
  );
  expect(result).toBe("OK");
  // The hour and the offset are left open, so the check does not depend on one particular time
  // zone.
  expect(responses).toMatchObject([
    { result: "OK", output: { macFilterMode: "Disabled" } },
    { result: "OK", output: { modelNumber: "QX300" } },
    { result: "OK", output: { currentTime: expect.stringMatching(/^2026-10-02T\d\d:30:00[+-]\d{4}$/) } },
  ]);
});

test("a transaction that fails names the member and changes nothing", async () => {
  const outside = { isEnabled: true, description: "x", protocol: "TCP", externalPort: 80, internalPort: 80 };
  // The failing member is second, yet the later ones still run, because a router that undoes
  // transactions does not stop at the first failure. Afterwards it puts back the settings copied
  // at the start and clears the side effects, and the reboot goes with them.
  const answer = await transact(
    ["/firmwareupdate/SetFirmwareUpdateSettings", { updatePolicy: "Manual" }],
    [
      "/firewall/SetSinglePortForwardingRules",
      { rules: [{ ...outside, internalServerIPAddress: "8.8.8.8" }] },
    ],
    ["/homekit/SetHomeKitSettings", { isEnabled: false }],
    ["/core/Reboot"],
  );
  const error = "ErrorInvalidInternalServerIPAddress";
  // A failed transaction strips the output from members that succeeded, and repeats the result as
  // the error where a member gave none of its own.
  expect(answer).toEqual({
    result: "Error",
    responses: [{ result: "OK" }, { result: error, error }, { result: "OK" }, { result: "OK" }],
  });
  await vi.advanceTimersByTimeAsync(1000);
  expect(home.world.router).toMatchObject({
    state: "on",
    settings: {
      firmwareUpdate: { updatePolicy: "AutomaticallyCheckAndInstall" },
      homekit: { isEnabled: true },
    },
  });
});

test("the MAC filter read after something else deadlocks", async () => {
  // Here the MAC filter read is at index 1, so the whole transaction gets no answer, not even for
  // its first member.
  const answer = transact(["/core/GetDeviceInfo"], ["/macfilter/GetMACFilterSettings"]);
  expect(await after(10_000, refusedBy(answer))).toBe("timeout");
});

test("services decide what is answered, the admin password who gets it", async () => {
  // The password is right here, so the refusal comes from the missing service. An action the
  // router does not know is never reported as unauthorized.
  expect(await ask("/lvvp/GetLVVPSettings")).toMatchObject({
    result: "_ErrorUnknownAction",
    error: expect.stringContaining("Unknown action URI"),
  });
  orders.service(home.world, { service: "/lvvp/LVVP", on: true });
  expect(await ask("/lvvp/GetLVVPSettings")).toEqual({ result: "OK", output: { isEnabled: false } });
  expect(await ask("/lvvp/GetLVVPSettings", {}, "wrong")).toEqual({ result: "_ErrorUnauthorized" });
  // This action is among the open ones, so a wrong password makes no difference.
  expect(await ask("/core/GetDeviceInfo", {}, "wrong")).toMatchObject({ result: "OK" });
});

test("wrong admin passwords cost time, then the account; the recovery key opens it again", async () => {
  const check = (adminPassword: string) => ask("/core/CheckAdminPassword", { adminPassword });
  const refusal = (result: string, attemptsRemaining: number, delayTimeRemaining: number) => ({
    result,
    output: { attemptsRemaining, delayTimeRemaining },
  });
  expect(await check("one")).toEqual(refusal("ErrorInvalidAdminPassword", 4, 5));
  vi.setSystemTime(Date.now() + 3000);
  // Three of the five seconds have passed, so two remain. Even the right password is refused
  // during the wait, but it does not use up an attempt.
  expect(await check("Harbour-2026!")).toEqual(refusal("ErrorPasswordCheckDelayed", 4, 2));
  vi.setSystemTime(Date.now() + 2000);
  expect(await check("Harbour-2026!")).toMatchObject({ result: "OK" });

  // Each pair holds the attempts left and the seconds to wait. The count starts at 4 again because
  // the successful check before it has reset the earlier failure.
  for (const [left, wait] of [
    [4, 5],
    [3, 10],
    [2, 30],
    [1, 60],
    [0, 0],
  ] as const) {
    expect(await check("wrong")).toEqual(refusal("ErrorInvalidAdminPassword", left, wait));
    // Moves the date by exactly the wait, so the next attempt counts as a wrong password and not
    // as one made too early.
    vi.setSystemTime(Date.now() + wait * 1000);
  }
  // With no attempts left the remaining delay is 0, yet the right password stays refused: waiting
  // no longer helps. The same password is also turned away as authorization for other actions.
  expect(await check("Harbour-2026!")).toEqual(refusal("ErrorPasswordCheckDelayed", 0, 0));
  expect(await ask("/router/GetLANSettings")).toEqual({ result: "_ErrorUnauthorized" });

  const recovery = { adminPassword: "New-Harbour-1!", passwordHint: "", resetCode: "27183" };
  // Setting a password with the recovery key is an open action, so it works although the header
  // still carries the locked password.
  expect(await set("/nodes/setup/SetAdminPassword", recovery)).toMatchObject({ result: "OK" });
  vi.setSystemTime(Date.now() + 2000);
  expect(await ask("/router/GetLANSettings", {}, "New-Harbour-1!")).toMatchObject({ result: "OK" });
});

test("wrong recovery keys lock the key itself for a while", async () => {
  const verify = (resetCode: string) => ask("/nodes/setup/VerifyRouterResetCode", { resetCode });
  for (const attemptsRemaining of [4, 3, 2, 1, 0]) {
    expect(await verify("00000")).toEqual({ result: "ErrorInvalidResetCode", output: { attemptsRemaining } });
  }
  // The sixth try uses the right key and is refused all the same, because the five failures have
  // locked the key itself.
  expect(await verify("27183")).toEqual({
    result: "ErrorConsecutiveInvalidResetCodeEntered",
    output: { isLockoutIndefinite: false, lockoutExpirationTime: expect.stringMatching(/^2026-10-03T/) },
  });
  vi.setSystemTime(Date.now() + 24 * 3_600_000);
  expect(await verify("27183")).toMatchObject({ result: "OK" });
});

function newWifi(change: { ssid?: string; passphrase?: string }) {
  // Works on a copy, so that the router's own settings stay as they are until the write arrives.
  // An empty change gives a request that repeats the current settings.
  const { radios } = structuredClone(home.world.router.settings.radios);
  for (const { settings } of radios) {
    if (change.ssid) settings.ssid = change.ssid;
    if (change.passphrase) settings.wpaPersonalSettings = { passphrase: change.passphrase };
  }
  return { radios: radios.map(({ radioID, settings }) => ({ radioID, settings })) };
}
/**
 * Counts nodes as well as clients, since both are entries with connections.
 */
const online = () =>
  home.world.router.devices.entries.filter(({ connections }) => connections.length > 0).length;

test("a Wi-Fi write is answered, then drops the phone for some seconds", async () => {
  const { phone, router } = home.world;
  // Writing unchanged settings interrupts the Wi-Fi just the same.
  const same = await set("/wirelessap/SetRadioSettings", newWifi({}));
  expect(same).toMatchObject({ result: "OK", sideEffects: ["WirelessInterruption"] });
  expect(phone.wifi).toBe("Harbour Home");
  // The drop waits for the notice time, which lets the answer reach the phone first. The Wi-Fi
  // time then runs from the drop until the phone is back.
  await vi.advanceTimersByTimeAsync(router.timing.notice);
  expect(phone.wifi).toBeUndefined();
  expect(await refusedBy(ask("/core/GetDeviceInfo"))).toBe("refused");
  await vi.advanceTimersByTimeAsync(router.timing.wifi);
  expect(phone.wifi).toBe("Harbour Home");
  expect(await ask("/core/GetDeviceInfo")).toMatchObject({ result: "OK" });
  expect(online()).toBe(14);
});

test("a new Wi-Fi password leaves everybody outside until somebody tells it to them", async () => {
  const { phone, router } = home.world;
  await set("/wirelessap/SetRadioSettings", newWifi({ passphrase: "ebb-and-flow-26" }));
  await vi.advanceTimersByTimeAsync(router.timing.notice + router.timing.wifi);
  expect(phone.wifi).toBeUndefined();
  // With the password unchanged, 14 entries come back; here it is 5, so 9 stay outside. The phone
  // and the tablet then each add one.
  expect(online()).toBe(5);
  expect(phone.join("Harbour Home", "ebb-and-flow-26")).toBe(true);
  expect(online()).toBe(6);
  orders.deviceJoins(home.world, { name: "Leo's tablet" });
  expect(online()).toBe(7);
});

test("a restart takes the router away, and a new LAN address brings it back elsewhere", async () => {
  const { phone, router } = home.world;
  expect(await ask("/core/Reboot")).toMatchObject({ result: "OK", sideEffects: ["DeviceRestart"] });
  // Stops just short of the restart time. The next step adds the notice time and the missing
  // millisecond, so together they make notice plus restart, when the router answers again but its
  // line is still connecting.
  await vi.advanceTimersByTimeAsync(router.timing.restart - 1);
  expect(phone.wifi).toBeUndefined();
  await vi.advanceTimersByTimeAsync(router.timing.notice + 1);
  expect(await ask("/router/GetWANStatus")).toMatchObject({ output: { wanStatus: "Connecting" } });
  await vi.advanceTimersByTimeAsync(router.timing.wan);
  expect(await ask("/router/GetWANStatus")).toMatchObject({ output: { wanStatus: "Connected" } });

  const { lan } = router.settings;
  const { reservations } = lan.dhcpSettings;
  // The reservations are carried over from the current settings, while the address, the client
  // range and the lease time are new.
  await set("/router/SetLANSettings", {
    ...lan,
    ipAddress: "10.1.1.1",
    dhcpSettings: {
      leaseMinutes: 60,
      firstClientIPAddress: "10.1.1.10",
      lastClientIPAddress: "10.1.1.99",
      reservations,
    },
  });
  // The answer still comes from the old address; the move happens only once the notice time is
  // over. After that, ask picks up the new address by itself.
  expect(router.address).toBe("192.168.1.1");
  await vi.advanceTimersByTimeAsync(router.timing.notice + router.timing.wifi);
  expect(phone.network?.gateway).toBe("10.1.1.1");
  expect(await ask("/devicelist/GetDevices")).toMatchObject({
    output: { devices: expect.arrayContaining([expect.objectContaining({ friendlyName: "Leo's tablet" })]) },
  });
});

test("staged failures reach the request: late, refused, lost before or after it took effect", async () => {
  const { world } = home;
  const write = () => set("/homekit/SetHomeKitSettings", { isEnabled: false });
  const stage = (staged: object) =>
    orders.answer(world, { action: "/homekit/SetHomeKitSettings", ...staged });
  // This reference stays valid because the write changes the object in place. A transaction that
  // is undone would replace the router's settings and leave it outdated.
  const { homekit } = world.router.settings;

  stage({ result: "_ErrorNotReady" });
  expect(await write()).toEqual({ result: "_ErrorNotReady" });
  // Both cuts look the same to the caller. Only the setting shows the difference: a lost request
  // changes nothing, while a lost answer comes after the write has taken effect.
  stage({ cut: "request" });
  expect(await refusedBy(write())).toBe("refused");
  expect(homekit.isEnabled).toBe(true);
  stage({ cut: "answer" });
  expect(await refusedBy(write())).toBe("refused");
  expect(homekit.isEnabled).toBe(false);
  // The delay is one second longer than the client's timeout of 10 seconds. The write after it
  // succeeds at once, since a staged failure serves one request.
  stage({ delay: 11_000 });
  expect(await after(10_000, refusedBy(write()))).toBe("timeout");
  expect(await write()).toMatchObject({ result: "OK" });
});

test("a node that goes takes its cables along; the parent takes over its Wi-Fi", () => {
  const { devices } = home.world.router;
  // Relies on the parent being the first node and the office the second.
  const [parent, office] = devices.nodes.map(({ deviceID }) => deviceID);
  const nodeOf = (name: string) => devices.find(name)?.connections[0]?.parentDeviceID;
  expect([nodeOf("Family photos"), nodeOf("Maya's laptop")]).toEqual([office, office]);
  orders.deviceLeaves(home.world, { name: "Office" });
  // The photo frame hangs on the office node's cable and goes offline with it, while the laptop
  // moves to the parent over Wi-Fi.
  expect([nodeOf("Family photos"), nodeOf("Maya's laptop")]).toEqual([undefined, parent]);
  orders.deviceJoins(home.world, { name: "Office" });
  expect(nodeOf("Family photos")).toBe(office);
});

test("the device list tells only what changed after a revision", async () => {
  const { world } = home;
  // Without a revision the field drops out of the JSON, which asks for the full list.
  const list = async (sinceRevision?: number) =>
    (await ask("/devicelist/GetDevices", { sinceRevision })).output as {
      revision: number;
      devices: unknown[];
    };
  const { revision, devices } = await list();
  expect(devices).toHaveLength(17);
  orders.deviceLeaves(world, { name: "Vacuum" });
  orders.deviceRenames(world, { name: "Printer", to: "Copier" });
  // The id has to be looked up before the deletion takes the entry away.
  const old = world.router.devices.find("Old phone")?.deviceID as string;
  await set("/devicelist/DeleteOfflineDevices", { deviceIDs: [old] });
  // The vacuum left before the printer was renamed, so the answer does not follow the order of the
  // changes. The deleted phone appears only by its id.
  expect(await list(revision)).toMatchObject({
    devices: [{ friendlyName: "Copier" }, { friendlyName: "Vacuum", connections: [] }],
    deletedDeviceIDs: [old],
  });
});

test("no secret gets into the log", async () => {
  await ask("/core/CheckAdminPassword", { adminPassword: "Harbour-2026!" });
  await set("/wirelessap/SetRadioSettings", newWifi({}));
  await transact(["/core/SetAdminPassword", { adminPassword: "New-Harbour-1!" }]);
  const { entries } = home.world.log;
  // Makes sure that the requests were logged at all; with an empty log the next check would pass
  // without proving anything.
  expect(entries.map(({ what }) => what)).toContain("/core/CheckAdminPassword");
  expect(JSON.stringify(entries)).not.toMatch(/harbour-(2026|1)|sail-away|new-harbour/i);
});

test("a router that is slow to start takes its time over reads, tokens and the date", async () => {
  const { world } = home;
  const { cloud, router } = world;
  orders.scene(world, { name: "slowToStart" });
  const account = [...cloud.accounts.values()][0] as Account;
  // The session is opened before the restart, so a later refusal of the token is due to the
  // router's start and not to the token.
  const token = `Token ${cloud.sessions.open(account).access_token}`;
  const state = async () => ({
    devices: (await ask("/devicelist/GetDevices")).result,
    isTrusted: cloud.vouches(token, router),
    year: new Date(router.now).getFullYear(),
  });
  const settled = { devices: "OK", isTrusted: true, year: 2026 };
  expect(await state()).toEqual(settled);
  orders.routerRestarts(world);
  // The checks fall at 26, 91 and 121 seconds after the restart. Reads and the date recover
  // between the first two, and trust in the token only between the last two.
  await vi.advanceTimersByTimeAsync(26_000);
  expect(await state()).toEqual({ devices: "_ErrorUnexpected", isTrusted: false, year: 2018 });
  await vi.advanceTimersByTimeAsync(65_000);
  expect(await state()).toEqual({ devices: "OK", isTrusted: false, year: 2026 });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await state()).toEqual(settled);
});
