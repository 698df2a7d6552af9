import { expect, test } from "vitest";
import { motionEngine } from "../../../simulator/features/motion";
import { orders } from "../../../simulator/orders";
import { startApp } from "../../../testing/startApp";
import type { MotionEngine } from "../../extensions/motion/engine";

async function start() {
  const app = await startApp({ signedIn: "cloud", scene: "motionQuiet" });
  await app.until(() => app.sandbox.motionSensingEngineModel);
  await app.wait(5);
  app.sent.length = 0;
  const reads = () => app.sent.filter(({ url }) => url.endsWith("/engineconfig")).length;
  return {
    app,
    reads,
    engine: app.sandbox.motionSensingEngineModel as MotionEngine,
    ...(await import("./engineConfig")),
  };
}

test.each([
  [{ overallSensitivity: 32 }, 0.5, 1, true],
  [{ overallSensitivity: 32 }, 9, 3, true],
  [{ overallSensitivity: 32 }, "never", 3, false],
  [{ manualSchedule: { alert: true } }, 2, 2, true],
  [{ schedules: [{ timeInstant: [0, 60], active: true }], manualSchedule: { alert: false } }, 2, 2, true],
] as const)(
  "%j, shown after %s seconds, is read back %i times",
  async (change, write, times, isConfirmed) => {
    const { app, reads, engine, setEngineConfig, checkEngineConfig } = await start();
    const data = structuredClone(change) as Parameters<typeof setEngineConfig>[1];
    const before = engine.config;
    orders.engineTakes(app.world, { write });
    const config = await app.finish(setEngineConfig(engine, data));
    expect([reads(), checkEngineConfig(data, config ?? {})]).toEqual([times, isConfirmed]);
    expect(engine.config).toBe(before);
  },
);

test("of two writes in one millisecond the later one counts, unless their fields differ", async () => {
  const { app, engine, setEngineConfig } = await start();
  const changes = [{ notificationInterval: 60 }, { overallSensitivity: 8 }, { notificationInterval: 600 }];
  const configs = await app.finish(Promise.all(changes.map((change) => setEngineConfig(engine, change))));
  expect(configs).toMatchObject([null, { overallSensitivity: 8 }, { notificationInterval: 600 }]);
});

test("switching off tells the router, then the engine; when one of them refuses, neither stays off", async () => {
  const { app, engine, setVantrelVigilService } = await start();
  const state = () => [
    app.world.router.settings.motionSensing.isMotionSensingEnabled,
    motionEngine(app.world).run,
    engine.config.run,
  ];
  app.world.staging.add("/motionsensing/SetMotionSensingSettings", { result: "_ErrorUnexpected" });
  await expect(app.finish(setVantrelVigilService(engine, false))).rejects.toMatchObject({ kind: "refused" });
  expect(state()).toEqual([true, true, true]);
  const action = `POST /api/engineconfigs/${motionEngine(app.world).configId}/run`;
  orders.answer(app.world, { action, result: "DOWN", status: 500 });
  await expect(app.finish(setVantrelVigilService(engine, false))).rejects.toMatchObject({ kind: "refused" });
  expect(state()).toEqual([true, true, true]);
  await app.finish(setVantrelVigilService(engine, false));
  expect(state()).toEqual([false, false, false]);
});

test("a configuration that is applied without its switch leaves sensing on", async () => {
  const { engine } = await start();
  const { updateEngineConfigModel } = await import("../../extensions/motion/engine");
  updateEngineConfigModel(engine, { run: false, overallSensitivity: 8 }, false);
  expect(engine.config).toMatchObject({ run: true, overallSensitivity: 8 });
});
