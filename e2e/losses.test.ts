import { afterEach, expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { World } from "../simulator/world";
import { type Person, person } from "./person";

let owner: Person;
afterEach(() => owner.leave());

const loseEverything = ({ phone }: World) => {
  phone.mobileData = false;
  phone.leave();
};

test("a form that a loss has covered comes back by itself, as it was typed", async () => {
  owner = await person();
  await owner.tap("Log in");
  await owner.tap(/Use my email address/);
  const field = owner.page.locator(".page:not([inert])").getByPlaceholder("Enter email address");
  await field.fill("owner@exa");

  loseEverything(owner.world);
  await owner.sees("Your device has no internet connection");
  await owner.checkAccess();
  await owner.tap("I've done this");
  await owner.sees("No connection detected. Please try again.");

  orders.phoneJoinsWifi(owner.world);
  await field.waitFor();
  expect(await field.inputValue()).toBe("owner@exa");
  expect(owner.errors).toEqual([]);
});

test("the internet goes and comes back: the app says so, and the dashboard's back key still leaves it", async () => {
  const world = new World();
  const credentials = { loginType: "local", adminPassword: "Harbour-2026!", serialNumber: "47A1C0003001" };
  world.phone.secrets.set("usercredentials", JSON.stringify(credentials));
  owner = await person({ world });
  const { page } = owner;
  await owner.sees("Online");
  await page.clock.install();
  // The first check after the sign-in, and the pause until the next
  await page.clock.runFor(40_000);

  orders.internetDown(world);
  await expect
    .poll(
      async () => {
        await page.clock.runFor(5000);
        return page.getByText("Harbour Home has no internet connection").isVisible();
      },
      { timeout: 20_000 },
    )
    .toBe(true);
  await owner.checkAccess();
  await owner.tap(/^Troubleshoot/);
  await page.clock.runFor(1000);
  await owner.tap("Back");
  await page.clock.runFor(1000);
  await owner.sees("Continue without internet");

  orders.internetUp(world);
  await expect
    .poll(
      async () => {
        await page.clock.runFor(5000);
        return page.getByText("Online").isVisible();
      },
      { timeout: 20_000 },
    )
    .toBe(true);

  const closed = new Promise<void>((resolve) => world.phone.events.once("closed", resolve));
  world.phone.pressBack();
  await page.clock.runFor(1000);
  await closed;
  expect(owner.errors).toEqual([]);
});
