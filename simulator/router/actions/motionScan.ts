/*
 * Simulates the search for clients that can sense motion, and the adding and removal of those
 * clients. A start sets the scan to "Running" and leaves the rest to a timer, which writes the
 * final status and the list of found devices. Only devices on that list can be added, and only
 * devices already in use can be removed. Either change restarts the motion engine, if the router
 * has one.
 */
import { engineOf } from "../../cloud/motion/engine";
import { featureState } from "../../featureState";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";
import { sensingOf } from "../sensing";

/** The search for clients that can sense motion. Tests may set its `seconds` and its `ending`. */
export const scanOf = featureState("motionScan", (_router: Router) => ({
  seconds: 120,
  ending: "Success" as "Success" | "Error",
  status: "" as "" | "Running" | "Success" | "Error",
  endsAt: 0,
  found: [] as string[],
}));

/** The countdown rests this long at 0 before the result is there. */
const lastMoment = 4000;

/**
 * Gathers the MAC addresses of connections on the 2.4 GHz band across all nodes; a wired
 * connection has no band to match and drops out.
 */
const onLowBand = (devices: Router["devices"]): string[] =>
  devices.nodes
    .flatMap((node) => devices.connectionsOf(node))
    .filter(({ wireless }) => wireless?.band === "2.4GHz")
    .map(({ macAddress }) => macAddress);

/** Smart home devices stay in one place, on the 2.4 GHz band. */
const suitable = ({ devices }: Router): string[] =>
  devices.entries
    .filter(({ nodeType }) => !nodeType)
    .filter(({ connections }) =>
      connections.some(({ macAddress }) => onLowBand(devices).includes(macAddress)),
    )
    .map(({ deviceID }) => deviceID);

/**
 * Refuses an empty list as well as a value that is no array, which the declared type cannot rule
 * out at run time. One unknown ID refuses the whole request, so nothing is added or removed in
 * part.
 */
function checkAmong(deviceIDs: readonly string[], known: readonly string[]): void {
  if (!Array.isArray(deviceIDs) || deviceIDs.length === 0) throw new Refusal("_ErrorInvalidInput");
  if (deviceIDs.some((id) => !known.includes(id))) throw new Refusal("ErrorUnknownDevice");
}

export const motionScan: Family = {
  "/motionsensing/StartMotionSensingBotScanning": (router) => {
    const scan = scanOf(router);
    const { clock } = router.world;
    if (scan.status === "Running") throw new Refusal("ErrorScanInProgress");
    // `endsAt` leaves out the last moment: with 120 seconds the countdown reaches 0 after 120 s,
    // while the status stays "Running" until 124 s.
    Object.assign(scan, { status: "Running", endsAt: clock.now() + scan.seconds * 1000 });
    clock.after(scan.seconds * 1000 + lastMoment, () => {
      // `ending` is read when the timer fires, so it can still be set during the scan, whereas
      // `seconds` counts only at the start.
      scan.status = scan.ending;
      scan.found = scan.ending === "Success" ? suitable(router) : [];
    });
  },
  "/motionsensing/GetBotScanningStatus": (router) => {
    const { status, endsAt } = scanOf(router);
    // Rounded up, so 500 ms left still reads as 1; before the first scan `endsAt` is 0 and the
    // answer is 0.
    return { status, remainingScanTime: Math.max(0, Math.ceil((endsAt - router.world.clock.now()) / 1000)) };
  },
  "/motionsensing/GetAvailableMotionSensingBots": (router) => ({
    deviceIDs: scanOf(router).found.map((id) => id.toUpperCase()),
  }),
  "/motionsensing/AddMotionSensingBots": (router, { deviceIDs }) => {
    checkAmong(deviceIDs, scanOf(router).found);
    const sensing = sensingOf(router);
    // The set keeps a device that is added twice from being listed twice.
    sensing.bots = [...new Set([...sensing.bots, ...deviceIDs])];
    engineOf(router)?.restart("addBots");
  },
  "/motionsensing/RemoveMotionSensingBots": (router, { deviceIDs }) => {
    const sensing = sensingOf(router);
    checkAmong(deviceIDs, sensing.bots);
    sensing.bots = sensing.bots.filter((id) => !deviceIDs.includes(id));
    engineOf(router)?.restart("removeBots");
  },
};
