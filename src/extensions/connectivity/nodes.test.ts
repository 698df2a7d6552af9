/*
 * Checks the node functions in ./nodes against a simulated router: the search for internet, the
 * choice of the port that leads to it, and the change to parent. The tests set the router's state
 * or stage its answers, run a function to its end, and then compare the result with the router's
 * settings and the number of requests in its log. The models and the module are set up anew before
 * each test, so counts start afresh.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ended } from "../../../testing/ended";
import { type SignedInModels, signedInModels } from "../../../testing/signedInModels";
import type { Port } from "../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { withoutSpinner } from "../testing";

let home: SignedInModels;
let checks: typeof import("./nodes");

beforeEach(async () => {
  home = await signedInModels();
  checks = await import("./nodes");
});

const portStatus = "/nodes/setup/GetPortConnectionStatus";
const internetStatus = "/nodes/setup/GetInternetConnectionStatus";
const ports = (...connected: boolean[]): Port[] =>
  connected.map((isConnected, index) => ({
    portId: index + 1,
    connectionState: isConnected ? "Connected" : "Disconnected",
  }));

test("looks for the internet until the time is over", async () => {
  home.world.router.isCablePlugged = false;
  setTimeout(() => {
    home.world.router.isCablePlugged = true;
  }, 12_000);
  expect((await ended(checks.pollCheckNodeInternet(40))).output).toEqual({
    connectionStatus: "InternetConnected",
  });
  // The first three answers come before the cable is plugged in at 12 seconds; the fourth finds
  // the internet and ends the search long before the 40 are over.
  expect(home.world.log.count(internetStatus)).toBe(4);

  home.world.router.isCablePlugged = false;
  // Even with no time at all the router is asked once, which takes the count from 4 to 5. The
  // rejection carries that answer as its output.
  await expect(ended(checks.pollCheckNodeInternet(0))).rejects.toMatchObject({
    output: { connectionStatus: "NoPortConnected" },
  });
  expect(home.world.log.count(internetStatus)).toBe(5);
});

// The last two columns are the number returned and the port set. Three connected ports return 2,
// and no port is chosen.
test.each([
  ["the modem's cable alone", ports(false, true), 1, 2],
  ["a port that is numbered by a text", [{ portId: "1", connectionState: "Connected" }], 1, "1"],
  ["one cable too many", ports(true, true, true), 2, undefined],
  ["no cable", ports(false, false), 0, undefined],
])("finds the port to the internet: %s", async (_, portConnectionStatus, count, port) => {
  // With a gap in the answer, each of its fields is understood by itself.
  const output = { portConnectionStatus, portId: null };
  home.world.staging.add(portStatus, { result: "OK", output, times: "always" });
  // None of the ports in the table has this number, so finding it afterwards proves that nothing
  // was set.
  home.world.router.settings.wanPort = 99;
  expect(await ended(checks.detectAndSetNodesWanPort(10, true))).toBe(count);
  // The comparison is strict: a port given as the text "1" must be sent back as text, not as a
  // number.
  expect(home.world.router.settings.wanPort).toBe(port ?? 99);
  // Only the lack of a cable is worth asking again, three times here. One cable or too many settle
  // the matter with the first answer.
  expect(home.world.log.count(portStatus)).toBe(count === 0 ? 3 : 1);
});

test("a node that cannot choose its port is asked once, for its internet", async () => {
  home.world.router.services.switch("/nodes/setup/Setup5", true);
  home.world.router.services.switch("/nodes/setup/SelectableWAN", false);
  // The app knows the node's services from this answer. Without clearing and asking again it would
  // go by those from before the switches.
  home.vrex.cache.clear("/core/GetDeviceInfo");
  await ended(home.vrex.send("/core/GetDeviceInfo"));
  expect(await ended(checks.detectAndSetNodesWanPort(40, true))).toBeUndefined();
  home.world.router.isCablePlugged = false;
  // With internet the result is undefined, without it 0. Each call asked for the internet once and
  // never for the ports.
  expect(await ended(checks.detectAndSetNodesWanPort(40, true))).toBe(0);
  expect(home.asked().filter((path) => path.startsWith("/nodes/setup/"))).toEqual([
    internetStatus,
    internetStatus,
  ]);
  // Nobody wants to know.
  expect(await checks.detectAndSetNodesWanPort(40, false)).toBeUndefined();
});

test("a port that the node refuses is a failure at once", async () => {
  home.world.router.cablePort = 2;
  home.world.staging.add("/nodes/setup/SetWANPort", { result: "_ErrorUnexpected" });
  await expect(ended(checks.detectAndSetNodesWanPort(40, true))).rejects.toThrow("could not be set");
  // The refusal ends the attempt although most of the 40 seconds are left; the ports are not read
  // a second time.
  expect(home.world.log.count(portStatus)).toBe(1);
});

test("a node that is not the parent becomes it, and everybody waits until it is", async () => {
  const { sandbox, world } = home;
  const uiInterface = { during: withoutSpinner };
  const connectivity = { ...sandbox.connectivity, isNodesRouter: true };
  Object.assign(sandbox, { uiInterface, connectivity });
  const { deviceMode } = await import("../models/coreModel");
  const interruption = vi.fn();
  sandbox.globalEvent.on("uiInterruptionFinished", interruption);

  // Nothing is known, or all is well.
  await checks.fixMasterMode(sandbox, "homescreen");
  expect(world.log.count("/nodes/smartmode/SetDeviceMode")).toBe(0);

  world.router.settings.deviceMode = "Slave";
  // The router's setting and the app's copy of it are separate, so both must say that the node is
  // not the parent.
  deviceMode.set("mode", "Slave");
  world.staging.add("/nodes/smartmode/SetDeviceMode", { result: "_ErrorUnexpected" });
  await expect(ended(checks.fixMasterMode(sandbox, "homescreen"))).rejects.toMatchObject({ kind: "refused" });
  // After a refusal the copy must stay as it was, or the next attempt would find nothing to do.
  expect(deviceMode.get("mode")).toBe("Slave");

  const start = Date.now();
  await ended(checks.fixMasterMode(sandbox, "homescreen"));
  expect(world.router.settings.deviceMode).toBe("Master");
  // The refusal was staged for one request only, so this attempt succeeds. It must not resolve
  // earlier than two minutes after it began.
  expect(Date.now() - start).toBeGreaterThanOrEqual(120_000);
  expect(interruption).toHaveBeenCalled();
});
