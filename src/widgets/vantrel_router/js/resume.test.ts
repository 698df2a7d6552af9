import { expect, test } from "vitest";
import { startApp } from "../../../../testing/startApp";

test("the overlay of a sign-in that could not be renewed on return goes when a retry succeeds", async () => {
  const app = await startApp({ signedIn: "cloud" });
  const { phone, cloud } = app.world;
  phone.pause();
  await app.wait(7300);
  cloud.isUp = false;
  phone.resume();
  const overlay = () => document.querySelector(".overlay.noWanConnection:not(.leaving)");
  await app.until(overlay);

  cloud.isUp = true;
  await app.until(() => !overlay(), 60);
  expect(app.sandbox.connectivity.inErrorState).toBe(false);
});
