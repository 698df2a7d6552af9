/*
 * Runs a client against a simulated home to prove that a password, token or key leaves only for
 * the router it belongs to. Each test starts on the home Wi-Fi with our password set, and many
 * then move the phone to a neighbour whose router answers at the same address. Counts of device
 * information requests show when the address is checked again, and the shared list of strayed
 * secrets shows what a wrong router received. Fake timers carry the delays and the restart
 * polling.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { orders } from "../../../simulator/orders";
import { strayedSecrets } from "../../../simulator/router/secretWatch";
import { startHome, type TestHome } from "../../../simulator/testing";
import { ended } from "../../../testing/ended";
import { VrexClient } from "./client";

const [ours, theirs] = ["47A1C0003001", "47A1C0009001"];
const route = { address: "192.168.1.1" };
let home: TestHome;
let vrex: VrexClient;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, "warn").mockReturnValue();
  home = startHome({ scene: "neighbour" });
  vrex = new VrexClient();
  vrex.setOptions({ route });
  vrex.setAuth("Harbour-2026!", ours);
});
afterEach(() => {
  home.end();
  vi.useRealTimers();
});

const checks = () => home.world.log.count("/core/GetDeviceInfo");
/**
 * Without `noCaching` a kept answer could stand in for the request, and no check would be counted.
 */
const read = (options = {}) => vrex.send("/router/GetLANSettings", {}, { noCaching: true, ...options });
const goNextDoor = () => orders.phoneJoinsWifi(home.world, { name: "Lighthouse" });

test("requests share one check of the address, which holds until the client is paused", async () => {
  await ended(Promise.all([read(), vrex.send("/router/GetWANStatus")]));
  await ended(read());
  expect(checks()).toBe(1);
  vrex.pause();
  vrex.resume();
  await ended(read());
  expect(checks()).toBe(2);
});

test("the answer to a search for routers spares the check", async () => {
  await ended(vrex.target({ route }).transaction().add("/core/GetDeviceInfo").send());
  await ended(read());
  expect(checks()).toBe(0);
});

test("an answer that was under way during a change of network confirms nothing", async () => {
  orders.answer(home.world, { action: "/core/GetDeviceInfo", delay: 500 });
  const request = read();
  await vi.advanceTimersByTimeAsync(100);
  // Drops the record while the first check is still waiting for its delayed answer. That answer
  // lands in the dropped record, so `confirm` loops and asks a second time.
  vrex.identities.forget();
  await ended(request);
  expect(checks()).toBe(2);
});

test.each<[string, () => Promise<unknown>]>([
  ["the password", () => read()],
  ["the password, though the request names that router", () => read({ serialNumber: theirs })],
  [
    "a password that belongs to no serial number",
    () => {
      vrex.setAuth("Harbour-2026!");
      return read({ serialNumber: theirs });
    },
  ],
  [
    "a secret in a request without credentials",
    () => vrex.sendLocal("/nodes/setup/VerifyRouterResetCode", { resetCode: "27183" }),
  ],
])("another router at the address does not get %s", async (_, send) => {
  goNextDoor();
  await expect(ended(send())).rejects.toMatchObject({ kind: "lost" });
  // Device information is left out because the check itself goes to whichever router is there,
  // without credentials.
  expect(
    home.world.log.entries.filter(({ to, what }) => to === "router" && !/DeviceInfo/.test(what)),
  ).toEqual([]);
});

test.each<[string, () => Promise<unknown>]>([
  ["the password", () => read({ noRetries: true })],
  [
    "a secret in a request without credentials",
    () => vrex.sendLocal("/nodes/setup/VerifyRouterResetCode", { resetCode: "27183" }),
  ],
])("a router on whose Wi-Fi the phone lands unnoticed does not get %s", async (_, send) => {
  // Leaves our serial number recorded for the address, so the move comes after a successful check.
  await ended(read());
  goNextDoor();
  await expect(ended(send())).rejects.toMatchObject({ kind: "lost" });
  orders.phoneJoinsWifi(home.world, { name: "Harbour Home" });
  expect(await ended(read())).toMatchObject({ result: "OK" });
});

test("a password given for a named router reaches it", async () => {
  goNextDoor();
  const answer = await ended(read({ auth: vrex.getAuth("Lighthouse-1874!"), serialNumber: theirs }));
  expect(answer.result).toBe("OK");
});

test("during a restart the router on whose Wi-Fi the phone ends up gets nothing, and is not taken for ours", async () => {
  const restart = vrex.send("/core/Reboot");
  // The restart fails long before it is awaited below; without this handler that would count as an
  // unhandled rejection.
  restart.catch(() => {});
  await vi.advanceTimersByTimeAsync(100);
  await ended(read());
  goNextDoor();
  // With `noRetries` the lost read fails at once instead of waiting for the router to come back.
  await expect(ended(read({ noRetries: true }))).rejects.toMatchObject({ kind: "interrupted" });
  await expect(ended(restart)).rejects.toMatchObject({ result: "failed_to_reconnect_to_router" });
  expect(strayedSecrets).toEqual([]);
});

test.each([
  ["admin password", "Harbour-2026!", "/router/GetLANSettings", {}],
  ["admin password", undefined, "/core/CheckAdminPassword", { adminPassword: "Harbour-2026!" }],
  ["account token", { clientId: "app", token: "access-1" }, "/router/GetLANSettings", {}],
  ["recovery key", undefined, "/nodes/setup/VerifyRouterResetCode", { resetCode: "27183" }],
] as const)("the simulated home notices a strayed %s", async (secret, auth, action, request) => {
  // Filing our secrets under the neighbour's serial number makes the check pass, so they really
  // are sent. This proves that an empty list elsewhere means something.
  goNextDoor();
  vrex.setAuth(auth, theirs);
  await ended(vrex.send(action, request)).catch(() => {});
  // `splice(0)` also empties the shared list, so the next case starts from nothing.
  expect(strayedSecrets.splice(0)).toEqual([`router ${theirs} got the ${secret} of another home`]);
});
