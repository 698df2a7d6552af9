/*
 * Runs the whole app against a simulated phone and checks when the rating question appears, what
 * each answer leaves in storage and whether it returns. The tests set the counts in localStorage
 * just below the thresholds and restart, so that the sign-in itself makes the rating due.
 */
import { expect, test } from "vitest";
import { sharingOf } from "../../../simulator/phone/plugins/sharing";
import type { StartOptions } from "../../../testing/arrange";
import { startApp } from "../../../testing/startApp";

const question = "What do you think of the app?";
const stored = () => JSON.parse(localStorage.getItem("userRating") ?? "{}");

async function start(options: StartOptions = {}) {
  const app = await startApp({ signedIn: "cloud", ...options });
  await app.wait(2);
  /** Starts the app anew with these counts, to which the sign-in adds one. */
  const arrive = async (counts = { sessions: 4, saves: 2 }) => {
    // Spreading the stored record first keeps isFinished and isEnabled across the restart. With
    // the default counts, 4 sessions become 5 and the question is due.
    localStorage.setItem("userRating", JSON.stringify({ ...stored(), ...counts }));
    await app.restart();
    await app.wait(8);
  };
  return { app, arrive };
}

test("the question comes with the fifth sign-in after two saves", async () => {
  const { app } = await start();
  await app.open("vantrel_account");
  for (const _save of [1, 2]) {
    await app.toggle(/Newsletter/);
    await app.tap("Save");
    await app.wait(2);
  }
  // The start was the first sign-in, so four restarts make five. The question must still be absent
  // before each of them.
  for (const _signIn of [2, 3, 4, 5]) {
    await app.seesNo(question);
    await app.restart();
    await app.wait(5);
  }
  await app.sees(question);
});

test("a sign-in with the router's password is never asked", async () => {
  const { app, arrive } = await start({ signedIn: "local" });
  // The counts are high enough here; the login type alone keeps the question away.
  await arrive();
  await app.seesNo(question);
});

test("an update is offered beneath the question about notifications, and none about the app follows", async () => {
  const { app, arrive } = await start({ isNewPhone: true, scene: "updateAvailable" });
  await arrive();
  await app.sees("Important update available.");
  await app.tap("Not Now");
  await app.wait(8);
  await app.seesNo(question);
});

test.each([
  { taps: ["Close"], comesAgain: true },
  { taps: ["I love it", "No thanks", "Remind me later"], comesAgain: true },
  { taps: ["It could be better", "popular help topics"], comesAgain: true },
  { taps: ["I love it", "No thanks", "Don't ask again"], comesAgain: false },
  { taps: ["I love it", "Rate us"], comesAgain: false, opens: /^market:/ },
])("after $taps it comes again: $comesAgain", async ({ taps, comesAgain, opens = /^$/ }) => {
  const { app, arrive } = await start();
  await arrive();
  for (const name of taps) await app.tap(name);
  expect(app.world.phone.browser).toMatch(opens);
  expect([stored().sessions, stored().saves, app.all("#feedbackHerald").length]).toEqual([0, 0, 0]);
  app.world.phone.closeBrowser();
  // An error clears the counts but not isFinished, so a refusal has to outlast it even when the
  // counts are due again.
  app.sandbox.globalEvent.emit("errorHandler");
  await arrive();
  expect(app.all("#feedbackHerald")).toHaveLength(comesAgain ? 1 : 0);
});

test("an error starts the counts again", async () => {
  const { app, arrive } = await start();
  // The sign-in makes 4 sessions, one short of the threshold, so no panel interferes.
  await arrive({ sessions: 3, saves: 2 });
  app.sandbox.globalEvent.emit("errorHandler");
  await app.wait(1);
  expect(stored()).toMatchObject({ sessions: 0, saves: 0 });
});

test("an iPhone asks the system for its review prompt, and takes suggestions", async () => {
  const { app, arrive } = await start({ platform: "iPhone" });
  await arrive();
  const tap = (selector: string) => app.all(`#feedbackHerald ${selector}`)[0]?.click();
  tap(".love");
  tap(".suggest");
  await app.until(() => sharingOf(app.world.phone).emails[0]?.subject.includes("I have a suggestion"));
  expect(app.world.log.count("review prompt")).toBe(1);
});
