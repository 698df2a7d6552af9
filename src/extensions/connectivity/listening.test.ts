/*
 * Runs the app against a simulated router and account, changes the password behind a sign-in, and
 * checks that the user is told the reason on screen. The cases differ in when the refusal arrives:
 * while the app is paused, after it resumes, or before the first screen.
 */
import { expect, test } from "vitest";
import { orders } from "../../../simulator/orders";
import type { World } from "../../../simulator/world";
import { owner } from "../../../testing/account";
import { startApp } from "../../../testing/startApp";

test("a password that is refused in the background is asked for when the app comes back", async () => {
  const app = await startApp({ signedIn: "local" });
  const { vrex } = await import("../../corvex-lib/corvex-vrex");
  const { radioCollection } = await import("../models/wireless/radioCollection");
  app.world.phone.pause();
  app.world.router.account.change("Changed-2026!", undefined);
  vrex.cache.clear("/wirelessap/GetRadioInfo");
  await expect(app.finish(radioCollection.fetch())).rejects.toThrow();
  await app.wait(5);
  // The refusal has been handled by now, but a paused app only holds the restart; the resume below
  // carries it out.
  expect(app.restarts).toBe(0);

  app.world.phone.resume();
  await app.sees("Sorry that's the incorrect password.");
});

test.each([
  {
    signedIn: "local",
    change: ({ router }: World) => router.account.change("Changed-2026!", undefined),
    told: "Sorry that's the incorrect password.",
  },
  {
    signedIn: "cloud",
    change: (world: World) => orders.accountGetsPassword(world, { password: "Changed-2026!" }),
    told: /combination is incorrect/,
  },
] as const)("a $signedIn password that was refused is told after the restart, however slow", async (row) => {
  const app = await startApp({ signedIn: row.signedIn });
  await app.wait(10);
  const { page } = await import("./leaving");
  const { reload } = page;
  // Keeps the old page alive three seconds longer, time in which a screen that still opens could
  // use up the stored reason before the next page reads it.
  page.reload = () => void setTimeout(reload, 3000);
  app.world.phone.pause();
  await app.wait(130);
  row.change(app.world);
  app.world.phone.resume();
  await app.until(() => app.restarts === 1);
  await app.sees(row.told);
});

test("a stored sign-in that is refused before the first screen leads to the sign-in", async () => {
  const arrange = (world: World) => orders.accountGetsPassword(world, { password: "Changed-2026!" });
  const app = await startApp({ credentials: owner, arrange, atOnce: true });
  await app.until(/combination is incorrect/, 30);
});
