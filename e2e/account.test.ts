/*
 * Drives the app in a browser against a simulated home and checks both sides: what the screen
 * shows and what the simulated world holds. Each test gets its own person, whose world supplies
 * the one-time codes, the account, the phone's secrets and the address its browser has open. Taps
 * and typing change that state, and waits on it keep the next step from running too early.
 */
import { expect, test } from "vitest";
import { lastCode, ownerOf } from "../testing/account";
import { person } from "./person";

test("Maya turns on two-step verification, changes her name and password, and is still let in", async () => {
  const maya = await person({ signedIn: "cloud" });
  const owner = ownerOf(maya.world);
  await maya.tap("Menu");
  await maya.tap("My Account");
  await maya.tap(/2-Step Verification/);
  await maya.toggle(/^Text Message/);
  await maya.type("Mobile Phone Number", "2025550143");
  await maya.checkAccess();
  await maya.tap("Next");
  await maya.until(() => lastCode(maya.world));
  await maya.type("One-time verification code", lastCode(maya.world));
  await maya.tap("Next");
  await maya.tap("Done");
  await maya.sees("Delivery Methods");
  await maya.back();

  // The first code stays the last one until another is sent. Without remembering it, the wait
  // after Save would end at once and the used code would be typed again.
  const firstCode = lastCode(maya.world);
  await maya.type("First Name", "Maja");
  await maya.checkAccess();
  await maya.type("Password", "Lantern-4471!");
  await maya.tap("Save");
  await maya.until(() => lastCode(maya.world) !== firstCode);
  await maya.type("One-time verification code", lastCode(maya.world));
  await maya.tap("Continue");
  await maya.until("Harbour Home is Online");
  // The owner was fetched before any change, so this relies on the account being updated in place.
  // The array must match in length too: exactly one method, SMS.
  expect(owner).toMatchObject({ firstName: "Maja", password: "Lantern-4471!", methods: [{ method: "SMS" }] });

  // No sign-in step follows the restart, so what the phone has stored must still work after the
  // password change.
  await maya.restart();
  await maya.until("Harbour Home is Online");
  await maya.open("vantrel_account");
  await maya.sees("Maja");
});

test("hostile news runs nothing, loads nothing and leads the app nowhere", async () => {
  const maya = await person({ signedIn: "cloud", scene: "hostileNews" });
  const harm: string[] = [];
  maya.page.on("dialog", (dialog) => harm.push(dialog.message()));
  // Both listeners stand before the news opens, so that they catch what its first display causes.
  maya.page.on("request", (request) => request.url().includes("evil") && harm.push(request.url()));
  await maya.tap("Vantrel Tallyo");
  await maya.until("Plain words");
  await maya.checkAccess();
  await maya.tap(maya.page.getByText("A script"));
  await maya.tap("An offer");
  await maya.until(() => maya.world.phone.browser === "https://www.vantrel.example/offer");
  maya.world.phone.closeBrowser();
  await maya.sees("Plain words");
  expect(harm).toEqual([]);
  expect(await maya.page.locator(".news article > div").innerHTML()).not.toMatch(
    /onerror|onclick|style|class=|<img/,
  );
});

test("a tester switches the app to Arabic", async () => {
  const tester = await person({ signedIn: "local" });
  await tester.tap("Menu");
  await tester.tap("Debug");
  await tester.page.getByLabel("Language").selectOption("Arabic");
  await tester.sees(tester.page.locator("html[dir=rtl] .homescreen"));
  // By path, since the menu's labels are no longer in English.
  await tester.open("vantrel_debug");
  await tester.sees("ar-SA");
});

test("Maya turns two-step verification on by e-mail and off again, and logs out", async () => {
  const maya = await person({ signedIn: "cloud", screen: "vantrel_account" });
  await maya.tap(/2-Step Verification/);
  await maya.toggle(/^Email/);
  await maya.until(() => lastCode(maya.world));
  await maya.type("One-time verification code", lastCode(maya.world));
  await maya.tap("Next");
  await maya.tap("Done");
  await maya.toggle(/^Email/);
  await maya.tap("Turn off");
  // Waits for the account itself, so that the test doesn't leave the screen before the method is
  // gone.
  await maya.until(() => ownerOf(maya.world).methods.length === 0);
  await maya.tap("Back");
  await maya.tap("Log Out");
  await maya.until("Already using a Vantrel product?");
  const stored = await maya.page.evaluate(() => [{ ...localStorage }, { ...sessionStorage }]);
  // The secrets are spread into pairs because a Map turns into {} as JSON, which would match
  // nothing.
  expect(JSON.stringify([stored, [...maya.world.phone.secrets]])).not.toMatch(
    /Harbour-2026!|sail-away|access-\d|refresh-\d/,
  );
});

test("a help article, the terms and the store open over the app", async () => {
  const maya = await person({ signedIn: "local", screen: "vantrel_help" });
  const { phone } = maya.world;
  // Closing the browser clears the way for the next link.
  const opens = async (link: string, address: string) => {
    await maya.checkAccess();
    await maya.tap(link);
    await maya.until(() => phone.browser.includes(address));
    phone.closeBrowser();
  };
  await maya.tap(maya.page.getByText("Hardware", { exact: true }));
  await opens("Node keeps restarting", "/us/support-article?articleNum=333429#Restarting");
  await maya.open("vantrel_help/legal");
  await opens("Terms of Use", "/embed/tovn/en-us/terms/");
  await maya.open("vantrel_store");
  await opens("View product", "utm_id=app_rev_tracking");
});
