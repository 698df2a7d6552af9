/*
 * Takes the phone's or the home's connection away and gives it back, and checks that the app
 * recovers without losing its place. The tests change the simulated world directly or through
 * orders, then wait for what the screen says. Each test puts a new person into the shared variable
 * before using it.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import type { World } from "../simulator/world";
import { type Person, person } from "./person";

let owner: Person;

/**
 * Both ways out have to go: with mobile data left on, the phone would still be online after
 * leaving the Wi-Fi.
 */
const loseEverything = ({ phone }: World) => {
  phone.mobileData = false;
  phone.leave();
};

test("a form that a loss has covered comes back by itself, as it was typed", async () => {
  owner = await person();
  await owner.tap("Log in");
  await owner.tap(/Use my email address/);
  // Half an address, so that the comparison after the loss shows unfinished typing to be kept.
  await owner.type("Enter email address", "owner@exa");

  loseEverything(owner.world);
  await owner.until("Your device has no internet connection");
  await owner.checkAccess();
  // Nothing has changed yet, so the app has to check again and stay on this screen.
  await owner.tap("I've done this");
  await owner.until("No connection detected. Please try again.");

  orders.phoneJoinsWifi(owner.world);
  await owner.until("Log In");
  expect(await owner.valueIn("Enter email address")).toBe("owner@exa");
  expect(owner.errors).toEqual([]);
});

test("the internet goes and comes back: the app says so, and the dashboard's back key still closes it", async () => {
  owner = await person({ signedIn: "local" });
  const { world } = owner;

  orders.internetDown(world);
  await owner.until("Harbour Home has no internet connection");
  await owner.checkAccess();
  await owner.tap(/^Troubleshoot/);
  await owner.tap("Back");
  await owner.sees("Continue without internet");

  orders.internetUp(world);
  await owner.until("Online");

  world.phone.pressBack();
  // The link stands in the page once the app has closed, so finding it proves that the back key
  // worked.
  await owner.tap(owner.page.getByRole("link", { name: "Open it again" }));
  await owner.until("Online");
  expect(owner.errors).toEqual([]);
});

test("a phone that is back on its Wi-Fi only after the app has started is signed in by itself", async () => {
  owner = await person({ signedIn: "local", away: true, atOnce: true });
  await owner.sees("Securely logging you in...");
  orders.phoneJoinsWifi(owner.world);
  await owner.until("Online");
});
