import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { startApp } from "../../../../testing/startApp";

test("the overlay of a sign-in that could not be renewed on return goes when a retry succeeds", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { phone, staging } = app.world;
  phone.pause();
  await app.wait(130);
  await app.sandbox.connectivity.setCredentials({ tokenTimestamp: Date.now() - 3 * 3_600_000 });
  orders.answer(app.world, {
    action: "POST /authorization-service/oauth/v2/token",
    cut: "request",
    times: "always",
  });
  phone.resume();
  const overlay = () => document.querySelector(".overlay.noWanConnection:not(.leaving)");
  await app.until(overlay);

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

test("a speed check that was begun while a slow router was still read anew runs to its end", async () => {
  const app = await startApp({ signedIn: "local" });
  const { phone } = app.world;
  phone.pause();
  await app.wait(130);
  orders.answer(app.world, { action: "/core/GetDeviceInfo", delay: 8000 });
  phone.resume();
  await app.wait(3);
  await app.open("vantrel_nodes_speed_test");
  await app.until("Results");
  const starts = app.asked().filter((action) => action.endsWith("/StartHealthCheck"));
  expect(starts).toHaveLength(1);
});
