/*
 * Runs the logging inside a started app and compares the events that reach `mintReport`. `start`
 * hands out the spy's own list of calls, so events reported later still appear in it.
 */
import { expect, test, vi } from "vitest";
import { startApp } from "../../../testing/startApp";

async function start() {
  const app = await startApp();
  const logEvent = vi.spyOn(app.sandbox.mintReport, "logEvent");
  const { splunkMachineLogging: funnel } = await import("./splunkMachineLogging");
  return { app, funnel, events: logEvent.mock.calls };
}

test("a step reports its durations and the listed fields that are set, and nothing else", async () => {
  const { app, funnel, events } = await start();
  const device = { modelNumber: "QX300", passphrase: "eight-bells", macAddress: "70:B3" };
  // `childCount` is 0 and therefore dropped like an unset field, while `isEnabled` is reported.
  const context = { setupType: "Parent", childCount: 0, isEnabled: true, device, children: [device] };
  funnel.logScan(context);
  await app.wait(2);
  funnel.logScan(context, { sendResult: "CONFIRM" });
  await app.wait(3);
  funnel.logScan(context);
  // This event key is not `setupTransition`, so no fourth event may follow.
  funnel.logInternetConnectionCheck({ eventKey: "iceMachineConnectivity" });

  const fields = { "device.modelNumber": "QX300", isEnabled: true, setupType: "Parent" };
  // `duration` counts from the previous report and the running total from the first: 2 and 2, then
  // 3 and 2 + 3 = 5.
  expect(events).toEqual([
    ["Nimbra Setup: Parent: Scan: START", fields],
    [
      "Nimbra Setup: Parent: Scan: CONFIRM",
      { ...fields, sendResult: "CONFIRM", duration: 2, durationRunningTotal: 2 },
    ],
    ["Nimbra Setup: Parent: Scan: NEXT", { ...fields, duration: 3, durationRunningTotal: 5 }],
  ]);
});

test("the time of a setup leaves out the stretches in which the timer was stopped", async () => {
  const { app, funnel, events } = await start();
  for (const seconds of [2, 3]) {
    funnel.startTimer();
    await app.wait(seconds);
    // A second start while the timer runs must not reset it, or the stretch just waited for would
    // be lost.
    funnel.startTimer();
    funnel.stopTimer();
    await app.wait(10);
  }
  // 2 + 3 seconds were timed, and the two pauses of 10 are left out.
  funnel.finishTimer({ setupType: "Child", isChild: true });
  expect(events).toMatchObject([
    ["Nimbra Setup: Child: Child Setup: FinishTimer", { totalSetupTimeMinusInteraction: 5 }],
  ]);
});
