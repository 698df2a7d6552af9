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

/** A home whose owner has signed in before, with the router's password. Time flies for what the app does from now on. */
async function returnTo(world: World): Promise<void> {
  const credentials = { loginType: "local", adminPassword: "Harbour-2026!", serialNumber: "47A1C0003001" };
  world.phone.secrets.set("usercredentials", JSON.stringify(credentials));
  owner = await person({ world });
  await owner.page.clock.install();
  await owner.page.reload();
}

/** Lets time fly until the text is there, in steps that leave the home time to answer. */
const seesInTime = ({ page }: Person, text: string) =>
  expect
    .poll(
      async () => {
        await page.clock.runFor(1000);
        return page.locator(".page:not([inert])").getByText(text).filter({ visible: true }).count();
      },
      { timeout: 30_000 },
    )
    .toBeGreaterThan(0);

test("the internet goes and comes back: the app says so, and the dashboard's back key still leaves it", async () => {
  const world = new World();
  await returnTo(world);
  await owner.sees("Online");

  orders.internetDown(world);
  await seesInTime(owner, "Harbour Home has no internet connection");
  await owner.checkAccess();
  await owner.tap(/^Troubleshoot/);
  await owner.tap("Back");
  await owner.sees("Continue without internet");

  orders.internetUp(world);
  await seesInTime(owner, "Online");

  world.phone.pressBack();
  await owner.page.waitForURL("about:blank");
  expect(owner.errors).toEqual([]);
});

test("a phone that is back on its Wi-Fi only after the app has started is signed in by itself", async () => {
  const world = new World();
  world.phone.leave();
  await returnTo(world);
  await owner.sees("Securely logging you in...");
  orders.phoneJoinsWifi(world);
  await seesInTime(owner, "Online");
});
