import { expect, test } from "vitest";
import { aboutNode } from "../../../../simulator/cloud/pushes";
import { orders } from "../../../../simulator/orders";
import { reported } from "../../../../testing/account";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";
import { startOptedIn } from "../../../extensions/notifications/testing";

const question = "Got a minute";

async function thirdStart(options: StartOptions = {}, value: unknown = true) {
  const app = await startApp({
    signedIn: "cloud",
    arrange: (world) => orders.feedbackIsWanted(world, { value }),
    ...options,
  });
  const isAskedAtNextStart = async () => {
    await app.restart();
    await app.wait(10);
    return app.texts(".feedbackPopup").join().includes(question);
  };
  await app.wait(10);
  await app.seesNo(question);
  expect(await isAskedAtNextStart()).toBe(false);
  return { app, isAskedAtNextStart, isAsked: await isAskedAtNextStart() };
}

test.each([
  [{}, "false", true],
  [{}, "", false],
  [{ signedIn: "local" }, true, false],
  [{ platform: "iPhone" }, true, false],
] as const)("the third start with %o and the switch at %j asks: %s", async (options, value, expected) => {
  expect((await thirdStart(options, value)).isAsked).toBe(expected);
});

test("the back key is no answer, and Not Now is the last one", async () => {
  const { app, isAskedAtNextStart } = await thirdStart();
  await app.back();
  await app.seesNo(question);
  expect(reported(app.world, "Feedback Solicitation")).toEqual([]);
  expect(await isAskedAtNextStart()).toBe(true);
  await app.tap("Not Now");
  expect(await isAskedAtNextStart()).toBe(false);
});

test("feedback is reported with the nodes' links", async () => {
  const { app, isAskedAtNextStart } = await thirdStart();
  await app.tap("Yes");
  await app.type("Your feedback", "The office is slow");
  await app.tap("Submit Feedback");
  await app.sees("Your feedback was sent.");
  const [, submitted] = reported(app.world, "Feedback Solicitation");
  expect(JSON.stringify(submitted)).toMatch(/The office is slow.*Feedback Submitted.*RSSI/);
  expect(await isAskedAtNextStart()).toBe(false);
});

test("the request does not cover another question", async () => {
  const { app, isAsked } = await thirdStart({ isNewPhone: true });
  await app.sees("Get notified");
  expect(isAsked).toBe(false);
});

test("the request does not cover the menu", async () => {
  const { app } = await thirdStart();
  await app.restart();
  await app.tap("Menu");
  await app.wait(10);
  await app.seesNo(question);
});

test("who came for a notification sees what it is about, not the request", async () => {
  const app = await startOptedIn({
    scene: "motionAlerts",
    arrange: (world) => orders.feedbackIsWanted(world),
  });
  await app.restart();
  await app.wait(10);
  orders.appIsClosed(app.world);
  orders.pushArrives(app.world, {
    additionalData: { eventType: "MOTION_SENSE_EVENT", utcTimestamp: "1", ...aboutNode(app.world.router) },
  });
  orders.notificationIsTapped(app.world);
  await app.restart();
  await app.until(() => app.path === "vantrel_monitoring", 20);
  await app.wait(10);
  await app.seesNo(question);
});
