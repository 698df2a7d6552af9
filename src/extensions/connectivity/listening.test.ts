import { expect, test } from "vitest";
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
  expect(app.restarts).toBe(0);

  app.world.phone.resume();
  await app.sees("Sorry that's the incorrect password.");
});
