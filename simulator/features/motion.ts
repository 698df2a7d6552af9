/*
 * Steers the simulated motion sensing of a home: movements, scans, readings, engine stops and
 * refused subscriptions. A scene must create the engine before an order can use it, because
 * `motionEngine` throws when the router has none. The scenes build on each other: `motionQuiet`
 * adds a finished scan and a running engine to `motionUnused`, and three more call `motionQuiet`
 * and then change one or two things. `motionOldFirmware` stands apart, with one service and an
 * engine but no scan result.
 */
import type { ConfigChange, MotionEngineConfig, StopReason } from "../../src/extensions/motion/records";
import { createEngine, type Engine, engineOf } from "../cloud/motion/engine";
import { historyOf } from "../cloud/motion/history";
import { pushServiceOf } from "../cloud/motion/push";
import { aboutNode, pushEvent } from "../cloud/pushes";
import { scanOf } from "../router/actions/motionScan";
import { motionDevicesOf, sensingOf } from "../router/sensing";
import { type Scene, services } from "../scene";
import type { World } from "../world";

/** The home's engine, for orders and tests */
export function motionEngine({ router }: World): Engine {
  const engine = engineOf(router);
  if (!engine) throw new Error('this home has no motion engine: play the scene "motion"');
  return engine;
}

function idOf({ router }: World, name: string): string {
  const device = router.devices.find(name);
  if (!device) throw new Error(`no device "${name}" in this home`);
  return device.deviceID;
}

export const motionOrders = {
  somebodyMoves(
    world: World,
    {
      near = "Living room",
      seconds = 10,
      strength = 70,
    }: { near?: string; seconds?: number; strength?: number } = {},
  ) {
    const deviceID = idOf(world, near);
    if (!motionDevicesOf(world.router).some((device) => device.deviceID === deviceID))
      throw new Error(`"${near}" senses no motion`);
    const engine = motionEngine(world);
    // The movement is noted even when the engine stands still; only the push needs a running
    // engine with notifications on.
    engine.movements.push({ deviceID, start: world.clock.now(), seconds, strength });
    if (engine.running && engine.config.notification)
      pushEvent(world.router, "MOTION_SENSE_EVENT", aboutNode(world.router));
  },
  /** `at` is a date and time in ISO 8601. */
  somebodyMoved(
    world: World,
    { at, near = "Living room", seconds = 600 }: { at: string; near?: string; seconds?: number },
  ) {
    const start = Date.parse(at);
    // Written as a negation so that an unreadable date is refused too: it parses to NaN, and NaN
    // is less than nothing.
    if (!(start < world.clock.now())) throw new Error(`"${at}" is no time in the past`);
    motionEngine(world).movements.push({ deviceID: idOf(world, near), start, seconds, strength: 70 });
  },
  motionScanGoes({ router }: World, scan: { seconds?: number; ending?: "Success" | "Error" }) {
    Object.assign(scanOf(router), scan);
  },
  readingsAreAbnormal(world: World, { seconds = 20 }: { seconds?: number } = {}) {
    // The end is a point in time, so a second call replaces the first instead of adding to it.
    motionEngine(world).abnormalUntil = world.clock.now() + seconds * 1000;
  },
  engineStops(world: World, { reason, restarts = false }: { reason?: StopReason; restarts?: boolean } = {}) {
    // Both methods get the same `reason`, which may be undefined.
    motionEngine(world)[restarts ? "restart" : "stop"](reason);
  },
  engineTakes(world: World, seconds: { [Step in keyof Engine["takes"]]?: number | "never" }) {
    // Steps that are not named keep their time. A 2 becomes 2000 milliseconds, and "never" becomes
    // infinity.
    for (const [step, time] of Object.entries(seconds)) {
      Object.assign(motionEngine(world).takes, {
        [step]: time === "never" ? Number.POSITIVE_INFINITY : time * 1000,
      });
    }
  },
  /** Pushes these fields as they are, and changes nothing in the engine. */
  enginePushes(world: World, engineconfig: MotionEngineConfig) {
    motionEngine(world).publish("md-engineconfig", { engineconfig });
  },
  // `run` is split off so that only configuration fields reach `write`.
  anotherPhoneWrites(world: World, { run, ...change }: ConfigChange & { run?: boolean }) {
    const engine = motionEngine(world);
    engine.write(change, 0);
    // Left out, `run` leaves the engine as it is; `false` passes on and is handed to `setRun`. The
    // router's own setting is changed along with it, so that the two agree.
    if (run === undefined) return;
    world.router.settings.motionSensing = { isMotionSensingEnabled: run };
    engine.setRun(run);
  },
  nodeCannotSense(world: World, { name }: { name: string }) {
    sensingOf(world.router).incapable.push(idOf(world, name));
  },
  pushChannelDrops({ cloud }: World) {
    pushServiceOf(cloud).dropAll();
  },
  subscriptionIsRefused(world: World) {
    // The path contains the engine's id, so the engine must exist before this order is given.
    world.staging.add(`POST /api/engines/${motionEngine(world).id}/pusherauth`, {
      result: "FORBIDDEN_CHANNEL",
      status: 403,
    });
  },
};

const motionUnused = services({
  "/motionsensing/MotionSensing": true,
  "/motionsensing/MotionSensing2": true,
});

const motionQuiet: Scene = (world, times) => {
  motionUnused(world, times);
  // The same ids go to the sensing state and to the scan's findings, so both name the same two
  // devices. A home without either of them makes the scene throw.
  const bots = ["Kitchen speaker", "Thermostat"].map((name) => idOf(world, name));
  sensingOf(world.router).bots = bots;
  Object.assign(scanOf(world.router), { status: "Success", found: bots });
  createEngine(world.router).running = true;
};

export const motionScenes = {
  motionUnused,
  motionQuiet,
  motionAlerts: (world, times) => {
    // Has to come first, as it creates the engine that the next line changes.
    motionQuiet(world, times);
    motionEngine(world).settings.manualSchedule.alert = true;
  },
  motion: (world, times) => {
    motionQuiet(world, times);
    motionEngine(world).isFamilyHome = true;
  },
  motionBusy: (world, times) => {
    motionQuiet(world, times);
    motionEngine(world).isFamilyHome = true;
    historyOf(world.router).bustle = 9;
  },
  motionOldFirmware: (world) => {
    world.router.services.add("/motionsensing/MotionSensing");
    createEngine(world.router).running = true;
  },
} satisfies Record<string, Scene>;
