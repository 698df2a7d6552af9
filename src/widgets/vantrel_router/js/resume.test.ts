import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test.each([
  [{ cut: "request" }, "noWanConnection"],
  [{ result: "TEMPORARILY_UNAVAILABLE", status: 503 }, "cloudUnavailable"],
] as const)("a sign-in that meets %j on return says %s until a retry succeeds", async (fault, name) => {
  const app = await startApp({ signedIn: "cloud" });
  const { phone, staging } = app.world;
  phone.pause();
  await app.wait(130);
  await app.sandbox.connectivity.setCredentials({ tokenTimestamp: Date.now() - 3 * 3_600_000 });
  orders.answer(app.world, {
    action: "POST /authorization-service/oauth/v2/token",
    ...fault,
    times: "always",
  });
  phone.resume();
  const overlay = () => document.querySelector(`.overlay.${name}:not(.leaving)`);
  await app.until(overlay);
  for (let second = 0; second < 60; second++) {
    await app.wait(1);
    expect(overlay()).toBeTruthy();
  }

  staging.clear();
  await app.until(() => !overlay(), 60);
  expect(app.sandbox.connectivity.inErrorState).toBe(false);
});

test("an open answer is still there after a few minutes in another app", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_wireless/helpInfo" });
  app.all("summary")[0]?.click();
  app.world.phone.pause();
  await app.wait(130);
  app.world.phone.resume();
  await app.wait(5);
  expect(app.all("[open] > summary")).toHaveLength(1);
});
