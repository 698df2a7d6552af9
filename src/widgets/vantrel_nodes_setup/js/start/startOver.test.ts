/*
 * Checks the three ways on from the start-over screen: a step handed in by the caller, a new
 * setup, and a resumed child's placement tip. The first test goes through two of them on one
 * screen, since the caller's step is used up by the first press.
 */
import { expect, test, vi } from "vitest";
import { startApp } from "../../../../../testing/startApp";

const startOver = "vantrel_nodes_setup/startOver";

test("the caller's next step outlasts the support screen and runs once; after that a new setup begins", async () => {
  const next = vi.fn();
  const app = await startApp({ scene: "newHome", screen: [startOver, { next }] });
  await app.sees("Can we start over?");
  await app.tap("Give us a call");
  await app.until(() => app.path === "vantrel_router_admin/chooseRegion", 5);
  await app.back();
  await app.tap("I've Done This");
  // The mock opens no screen, so the path stays and the same button can be pressed again.
  expect([next.mock.calls.length, app.path]).toEqual([1, startOver]);

  await app.wait(1);
  await app.tap("I've Done This");
  await app.until("Allow Location Access");
  expect(next).toHaveBeenCalledOnce();
  await app.back();
  await app.sees("Can we start over?");
  expect(app.errors).toEqual([]);
});

test("a resumed child's setup starts over at the placement tip, and goes on from there", async () => {
  const app = await startApp({ scene: "newNode", signedIn: "local" });
  const { ble } = await import("../../../../shared/bluetooth");
  // The tip needs both marks: `nth` here and `setupResuming` below. Without either one, the button
  // would start the machine instead.
  ble.set({ nth: true });
  sessionStorage.setItem("setupResuming", "true");
  await app.open(startOver);
  await app.tap("I've Done This");
  await app.sees("How to place your node");
  expect(sessionStorage.getItem("setupResuming")).toBeNull();
  await app.tap("Next");
  await app.tap("Agree");
  await app.until("Plug additional nodes");
});
