/*
 * Plays the wait for new children through the whole app: arrival, expiry and a change of home.
 * Each test stores a record as a finished setup would, starts the app, and compares what the
 * dashboard says with the machine's context.
 */
import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

const macAddress = "70:B3:D5:40:00:09";

async function startAfterSetup(minutesAgo = 0, serialNumber?: string) {
  const app = await startApp({
    signedIn: "local",
    arrange: () => {
      // With `minutesAgo` 9, one of the ten minutes is left.
      const finishedAt = Date.now() - minutesAgo * 60_000;
      localStorage.setItem(
        "postSetup",
        JSON.stringify({
          waitingChildren: [{ macAddress }],
          expectedRouterCount: 3,
          finishedAt,
          serialNumber,
        }),
      );
    },
  });
  // Imported only now, so that this file does not load the module before the record is in place.
  const { context } = (await import(".")).postSetupMachine;
  return { app, context };
}

test("the dashboard waits for a new child, and says when it is there", async () => {
  const { app, context } = await startAfterSetup();
  await app.sees("Your new children are on their way.");
  expect(context).toMatchObject({ expectedRouterCount: 3, waitingChildren: [{ isWaiting: true }] });

  const { devices } = app.world.router;
  const child = devices.find("Vacuum");
  // Gives a device of the test router the address from the record, which is how the machine
  // recognises the child.
  Object.assign(child?.knownInterfaces?.[0] ?? {}, { macAddress });
  if (child) devices.touch(child);
  // Leaves room for one poll, which comes every 15 seconds.
  await app.until("Your new children are HERE!", 20);
  expect(context.waitingChildren).toEqual([]);
  expect(localStorage.getItem("postSetup")).toBeNull();
});

test("ten minutes after the setup nobody waits any longer, and the polling ends", async () => {
  const { app, context } = await startAfterSetup(9);
  await app.sees("Your new children are on their way.");
  await app.wait(60);
  await app.seesNo("Your new children are");
  // The child never came, so it stays in the context; only the flag tells that the wait is over.
  expect(context).toMatchObject({ hasGracePeriodExpired: true, waitingChildren: [{ macAddress }] });

  const polls = () => app.asked().filter((action) => action === "/devicelist/GetDevices").length;
  const before = polls();
  await app.wait(100);
  // A poll every 15 seconds would have added about six requests in this time. One is allowed, for
  // the device list's own slower polling.
  expect(polls() - before).toBeLessThanOrEqual(1);
});

test("the dashboard of another home does not wait for the children", async () => {
  const { app, context } = await startAfterSetup(0, "ANOTHER0HOME");
  // Gives the machine time to load, so that the missing message means something.
  await app.wait(20);
  await app.seesNo("Your new children are");
  expect(context.waitingChildren).toEqual([]);
});
