/*
 * Plays returns to the app with the whole app running against a simulated phone and cloud, where
 * lifecycle.test.ts uses stubs. One test follows a failing sign-in until it recovers, the other an
 * opened help answer.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";

const signIn = "/authorization-service/oauth/v2/token";

test.each<[string, string, (world: World) => void]>([
  [
    "gets no answer",
    "noWanConnection",
    (world) => orders.answer(world, { action: `POST ${signIn}`, cut: "request", times: "always" }),
  ],
  [
    "meets a cloud in maintenance",
    "cloudUnavailable",
    (world) => orders.cloudIsMaintained(world, { service: signIn }),
  ],
])("a sign-in that %s on return says %s until a retry succeeds", async (_, name, begin) => {
  const app = await startApp({ signedIn: "cloud" });
  const { phone, staging } = app.world;
  phone.pause();
  await app.wait(130);
  // Three hours exceed the two that Lifecycle grants a token, so the return has to renew the
  // sign-in.
  await app.sandbox.connectivity.setCredentials({ tokenTimestamp: Date.now() - 3 * 3_600_000 });
  begin(app.world);
  phone.resume();
  const overlay = () => document.querySelector(`.overlay.${name}:not(.leaving)`);
  await app.until(overlay);
  // Retries come about 5 s apart, so the overlay must outlast several failed ones without
  // vanishing in between.
  for (let second = 0; second < 60; second++) {
    await app.wait(1);
    expect(overlay()).toBeTruthy();
  }

  staging.clear();
  orders.cloudComesBack(app.world);
  // No further resume is raised: the retry that is already pending has to remove the overlay.
  await app.until(() => !overlay(), 60);
  expect(app.sandbox.connectivity.inErrorState).toBe(false);
});

// 130 s would have an ordinary screen drawn anew, which would close the answer. Paths that end in
// /helpInfo are exempt from that.
test("an open answer is still there after a few minutes in another app", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_wireless/helpInfo" });
  app.all("summary")[0]?.click();
  app.world.phone.pause();
  await app.wait(130);
  app.world.phone.resume();
  await app.wait(5);
  expect(app.all("[open] > summary")).toHaveLength(1);
});
