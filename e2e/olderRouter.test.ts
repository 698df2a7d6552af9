/*
 * Leads a newcomer from the app into the web wizard of an older router and back. The wizard runs
 * in the in-app browser, so its pages are handled by onPage, and the user's own methods take over
 * again once it is finished.
 */
import { expect, test } from "vitest";
import { person } from "./person";

test("a newcomer sets up an older router in its own wizard", { timeout: 120_000 }, async () => {
  const user = await person({ scene: "olderRouter" });
  const { router, phone } = user.world;
  await user.open("vantrel_setup");
  await user.until("Welcome to RV6350 Setup");
  await user.checkAccess();
  await user.tap("Continue");

  // The in-app browser lies over the app's page.
  const wizard = user.page.locator("html > dialog");
  // Waits until the phone's browser holds the title and the dialog shows it, then fills the fields
  // by their placeholders and clicks. A part of the title is enough, as with "from anywhere".
  async function onPage(title: string, button: string, typed: Record<string, string> = {}) {
    await user.until(() => phone.browser.includes(title));
    await user.sees(wizard.getByText(title));
    await user.wait(1);
    for (const [label, text] of Object.entries(typed)) await wizard.getByPlaceholder(label).fill(text);
    await wizard.getByRole("button", { name: button }).click();
  }
  await onPage("Set up your router", "Next");
  await onPage("Checking your router", "Next");
  await onPage("Name your Wi-Fi", "Next", { "Wi-Fi name": "Sea breeze", "Wi-Fi password": "salt-and-spray" });
  await onPage("Choose a router password", "Next", { "Router password": "tide-table" });
  await onPage("Congratulations", "Next");
  await onPage("from anywhere", "Not now");

  await user.until("Your Wi-Fi is ready");
  await user.checkAccess();
  await user.tap("OK");
  await user.until("is Online");
  await user.sees("Sea breeze");
  expect([phone.wifi, router.account.password, user.errors]).toEqual(["Sea breeze", "tide-table", []]);
});
