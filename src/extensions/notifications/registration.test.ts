/*
 * Follows the phone from the user's yes to a verified registration with its subscriptions, and out
 * again at a log-out, with the app running against a simulated cloud, router and phone. A typical
 * test starts the app, stages a fault or a delay through `orders`, acts on the screen and compares
 * what the cloud holds with what the user sees. Many tests restart the app, because the stored
 * answer, an unfinished yes and the registration have to carry over from one run to the next.
 */
import { expect, test, vi } from "vitest";
import { subscribedTypes } from "../../../simulator/cloud/pushes";
import { orders } from "../../../simulator/orders";
import { pushClientOf } from "../../../simulator/phone/plugins/push";
import { owner, ownerOf } from "../../../testing/account";
import { type App, startApp } from "../../../testing/startApp";
import { getProcessedUTCDates } from "./eventActions";
import { reports, startOptedIn, tray } from "./testing";

const question = "Get notified of connectivity issues";
const phones = ({ world }: App) => [...world.cloud.messages.phones.values()];
/**
 * Reduces the logged calls to their HTTP methods, so that ["POST", "PUT"] reads as one
 * registration followed by one token update.
 */
const registrations = ({ world }: App) =>
  world.log.entries
    .filter(({ what }) => what.includes("/smartdevices"))
    .map(({ what }) => what.split(" ")[0]);

test.each([
  ["Android", "GCM", ["vantrelDefault"]],
  ["iPhone", "APNS", []],
] as const)(
  "allowing notifications registers the %s and subscribes it",
  async (platform, tokenType, channels) => {
    const app = await startOptedIn({ platform });
    await app.seesNo(question);
    // Three of these types are asked for in any home. DEVICE_LEFT_NETWORK joins them only where
    // `connectivity.isNode()` holds, so the simulated home has to satisfy that.
    expect(subscribedTypes(app.world)).toEqual([
      "DEVICE_LEFT_NETWORK",
      "ROUTER_OFFLINE",
      "VANTREL_PRECURSOR",
      "VREX_REBOOT",
    ]);
    const request = app.sent.find(({ url }) => url.endsWith("/smartdevices"));
    expect(JSON.parse(request?.body ?? "")).toEqual({
      smartDevice: { deviceToken: "push-token-1", tokenType },
    });
    // The channel is created from Android 8 on. An iPhone counts as Android version 0 there and
    // gets none.
    expect(pushClientOf(app.world.phone).channels).toEqual(channels);

    // The device secret and the verification token must not turn up readable in web storage, the
    // log or the reports.
    const inTheClear = JSON.stringify([{ ...localStorage }, app.log, reports(app, "")]);
    expect(inTheClear).not.toContain(phones(app)[0]?.deviceSecret);
    expect(inTheClear).not.toContain(phones(app)[0]?.verificationToken);
  },
);

// A restart without an answer leaves nothing stored, so the question returns. The back key has to
// end in `cancelOptIn`, which stores a no; after that there is neither a question nor a registered
// phone.
test("the question comes until it is answered, and the back key says no", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  await app.sees(question);
  await app.restart();
  await app.until(question);
  await app.back();
  await app.restart();
  await app.wait(10);
  await app.seesNo(question);
  expect(phones(app)).toEqual([]);
});

const subscriptions =
  "/event-service/rest/clients/self/accounts/self/networks/harbour-home-1/eventsubscriptions/";
const offline = "A child node is offline";
const news = "There are key updates from Vantrel";

const lost = { cut: "request" } as const;
// Each row breaks the opt-in at another step: the registration, the account's preferences, one or
// all of the subscriptions, or a request that gets no reply. In all of them the marker of the
// unfinished yes has to survive into the next run.
test.each([
  ["the phone's registration was lost", "POST /smart-device-service/rest/smartdevices", lost, "Android"],
  [
    "the account's preferences were lost",
    "PUT /user-service/rest/accounts/self/preferences",
    lost,
    "Android",
  ],
  ["one type was lost", `POST ${subscriptions}`, { ...lost, times: 1 }, "Android"],
  ["all types were lost", `POST ${subscriptions}`, lost, "iPhone"],
  ["the app was closed", `GET ${subscriptions}`, { silent: true }, "Android"],
] as const)(
  "a yes after which %s is finished by the next start, once",
  async (_, action, fault, platform) => {
    const app = await startApp({ signedIn: "cloud", isNewPhone: true, platform });
    const { world } = app;
    // The row's fault is spread last, so its `times: 1` replaces "always" in the row where a
    // single type is lost.
    orders.answer(world, { action, times: "always", ...fault });
    if (platform === "iPhone") {
      localStorage.setItem("nativeVersion", "1");
      // The iPhone's yes comes from its host: the event with `optIn: true` leads straight to
      // `confirmOptIn`, without a tap on the app's own dialog.
      world.phone.host.send("notificationToggle", { optIn: true });
    } else await app.tap("Allow");
    await app.wait(5);
    // Lifts the staged fault, so that the next start is able to finish the yes.
    world.staging.clear();
    await app.restart();
    await app.until(() => subscribedTypes(world).length === 4);
    await app.seesNo(question);
    await app.wait(5);

    // Emptying the subscriptions makes a repetition visible. If the marker had outlived the
    // successful run, this further start would subscribe the types again.
    for (const { actions } of world.cloud.messages.subscriptions) actions.length = 0;
    await app.restart();
    await app.wait(20);
    expect(subscribedTypes(world)).toEqual([]);
  },
);

// The refused preferences keep the yes unfinished, and the slow router holds back
// `afterTransactionFinish`, for which `#finishOptIn` waits. No attempt may be made before the home
// screen is live, and the failure of the later one may only reach the log.
test("a start that cannot finish the yes says nothing, and has the router's answers first", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  const action = "PUT /user-service/rest/accounts/self/preferences";
  orders.answer(app.world, { action, result: "NO", status: 400, times: "always" });
  await app.tap("Allow");
  await app.wait(5);
  orders.routerTakes(app.world, { answer: 3 });
  // Forgets the requests of the first run, so that `tries` counts those of the second start alone.
  app.sent.length = 0;
  const tries = () => app.sent.filter(({ url }) => url.includes("preferences?TYPE=NOTIFICATION")).length;
  await app.restart();
  await app.until(() => document.querySelector(".homescreen.live"));
  expect(tries()).toBe(0);
  await app.until(tries);
  await app.wait(10);
  expect(app.texts("dialog")).toEqual([]);
});

test("a start that finishes the yes does not close the keyboard", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  const action = "POST /smart-device-service/rest/smartdevices";
  orders.answer(app.world, { action, result: "NO", status: 400 });
  await app.tap("Allow");
  // The first registration is refused to leave the yes unfinished. This one is slow, which gives
  // the test time to focus the field before the work completes.
  orders.answer(app.world, { action, delay: 5000 });
  await app.restart();
  await app.open("vantrel_guest_access");
  await app.type("Wi-Fi Name", "Sea breeze");
  const field = document.querySelector<HTMLElement>("input:not([type=checkbox])");
  field?.focus();
  const left = vi.fn();
  field?.addEventListener("blur", left);
  await app.until(() => subscribedTypes(app.world).length === 4 && phones(app)[0]?.isVerified);
  await app.wait(2);
  // Checking the active element alone would miss a field that lost the focus and got it back, so
  // the blur events are counted as well.
  expect([document.activeElement, left.mock.calls]).toEqual([field, []]);
});

test("what is switched off in the settings stays off, although the yes was never finished", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  const { world } = app;
  // The last of the four types is lost, the second one of the switch.
  orders.answer(world, { action: `POST ${subscriptions}`, times: 3 });
  orders.answer(world, { action: `POST ${subscriptions}`, cut: "request" });
  await app.tap("Allow");
  await app.until(() => subscribedTypes(world).length === 3);
  await app.open("vantrel_notifications");
  // `#processOptIn` names DEVICE_LEFT_NETWORK last, so that is the type that got lost: its row
  // reads off, while the row for news reads on.
  expect([await app.isOn(offline), await app.isOn(news)]).toEqual([false, true]);
  await app.toggle(news);
  await app.until(() => !subscribedTypes(world).includes("VANTREL_PRECURSOR"));
  await app.restart();
  await app.wait(20);
  // Finishing the old yes would ask for all four types again, including the one just switched off.
  // Its absence shows that the later choice wins.
  expect(subscribedTypes(world)).not.toContain("VANTREL_PRECURSOR");
});

// The slow registration is still running when the yes arrives, and no id has been issued yet.
// `confirmOptIn` therefore calls `init` and gets the promise already under way; a second
// registration would show as a second phone.
test("a yes during the phone's registration takes effect after it", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  orders.answer(app.world, { action: "POST /smart-device-service/rest/smartdevices", delay: 10_000 });
  app.sandbox.globalEvent.emit("notifications.confirmOrTriggerInit");
  await app.tap("Allow");
  await app.until(() => subscribedTypes(app.world).length === 4, 20);
  expect(phones(app)).toHaveLength(1);
});

// The dashboard's handler leaves before it loads the opt-in unless the login type is "cloud".
test("a local sign-in is not asked", async () => {
  const app = await startApp({ signedIn: "local", isNewPhone: true });
  await app.wait(5);
  await app.seesNo(question);
});

// The subscriptions succeed even though the phone forbids notifications. The permission is checked
// only after them, and the popup comes from that check.
test("a phone that forbids notifications says so after the opt-in", async () => {
  const app = await startOptedIn({
    arrange: (world) => orders.phoneAllowsNotifications(world, { allows: false }),
  });
  const popup = "Notifications from the Vantrel app are turned off on your phone.";
  await app.sees(popup);
  // The phone's own question was still open.
  orders.phoneAllowsNotifications(app.world, { allows: true });
  await app.seesNo(popup);
});

test("a verified token is not sent again, and a changed one keeps the phone's id", async () => {
  const app = await startOptedIn();
  await app.restart();
  await app.wait(5);
  // After the restart the client reports the same token. It is verified and equal to the stored
  // one, so `sendToken` returns without a request and the single POST is that of the opt-in.
  expect(registrations(app)).toEqual(["POST"]);
  orders.appIsClosed(app.world);
  orders.pushTokenChanges(app.world);
  await app.restart();
  await app.wait(5);
  expect(registrations(app)).toEqual(["POST", "PUT"]);
  expect(phones(app)).toMatchObject([{ deviceToken: "push-token-2", isVerified: true }]);
});

// `init` resolves when the cloud has issued an id, while the verification arrives later as a push
// message. Closing the app loses that message, `hasVerifiedToken` stays false, and the next start
// registers instead of trusting the stored id.
test("a phone whose verification is lost registers again at the next start", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.finish(app.sandbox.notifications.init());
  orders.appIsClosed(app.world);
  await app.wait(3);
  expect(phones(app)).toMatchObject([{ isVerified: false }]);
  await app.restart();
  await app.wait(5);
  expect(phones(app)).toMatchObject([{ isVerified: true }]);
});

test("a refused verification leaves its token out of the log", async () => {
  const app = await startOptedIn();
  orders.pushArrives(app.world, { additionalData: { verificationToken: "outdated-token" } });
  await app.until(() => app.log.join().includes("a notification was dropped"));
  expect(app.log.join()).not.toContain("outdated-token");
});

test("a phone that registers before the sign-in is verified after it", async () => {
  const app = await startApp({ screen: "vantrel_login/signup" });
  await app.wait(3);
  expect(phones(app)).toMatchObject([{ isVerified: false }]);
  await app.sandbox.connectivity.setCredentials({ loginType: "cloud" });
  // This event sets `appHasStarted` and makes the inbox release what it holds, which lets the
  // verification go on after the sign-in.
  app.sandbox.globalEvent.emit("finishStartup");
  await app.until(() => phones(app)[0]?.isVerified);
});

test("without the app store an Android phone loses the menu's row", async () => {
  const app = await startApp({
    signedIn: "cloud",
    arrange: (world) => orders.phoneHasAppStore(world, { has: false }),
  });
  await app.tap("Menu");
  await app.tap("Notifications");
  await app.toggle("There are key updates from Vantrel");
  await app.sees("Your data has not been saved");
  // Each start first writes "true" for the store, and the sign-in is a cloud one. The result is
  // false because the push client's error handler has since found the store missing.
  expect(app.sandbox.notifications.notificationFunctions.isRouterStatusSupportedAndAllowed()).toBe(false);
});

// Saving an unrelated preference must leave the list of push targets as it was, here with its one
// entry.
test("the account's other preferences are written without taking the phone out", async () => {
  const app = await startOptedIn();
  const { preferencesModel } = await import("../models/account/preferences");
  await app.finish(preferencesModel.fetch());
  await app.finish(preferencesModel.save("preferences.newsletterOptIn", true));
  expect(app.world.cloud.networks[0]?.owner.preferences.notifications?.notification).toHaveLength(1);
});

// The month keeps its leading zero; day, hour and minute lose theirs, and the seconds become 00,
// so 09:07:59 turns into 9:7:00. The end is the same text ten years on, even where the calendar
// has no such day, as with 2034-02-29.
test.each([
  ["2024-03-05T09:07:59Z", "2024-03-5T9:7:00Z", "2034-03-5T9:7:00Z"],
  ["2024-02-29T23:10:00Z", "2024-02-29T23:10:00Z", "2034-02-29T23:10:00Z"],
])("the event service's dates at %s", (now, startAt, endAt) => {
  expect(getProcessedUTCDates(new Date(now))).toEqual({ startAt, endAt });
});

async function signInAgain(app: App): Promise<void> {
  await app.open("vantrel_login/login2");
  await app.type("Email Address", owner.username ?? "");
  await app.type("Password", owner.password ?? "");
  await app.tap(/^Log in$/i);
}

test.each(["Android", "iPhone"] as const)(
  "a logged-out %s hears no more of the home, until the same account signs in again",
  async (platform) => {
    const app = await startOptedIn({ platform });
    const { world } = app;
    const types = subscribedTypes(world);
    const targets = ownerOf(world).preferences.notifications?.notification ?? [];
    // A second target in the same account shows that the log-out takes out this phone's entry and
    // leaves the others.
    targets.push({ type: "PUSH", value: "another-phone" });
    await app.open("vantrel_account");
    await app.tap("Log Out");
    await app.until(() => app.restarts === 1);
    await app.wait(5);
    expect(ownerOf(world).preferences.notifications?.notification).toEqual([
      { type: "PUSH", value: "another-phone" },
    ]);
    orders.deviceLeaves(world, { name: "Office" });
    await app.wait(90);
    expect(tray(app)).toEqual([]);

    await signInAgain(app);
    // The list is back to two entries, the other phone and this one. `returnPushTarget` runs at
    // the dashboard before the stored answer is acted on, so no new question is needed.
    await app.until(() => ownerOf(world).preferences.notifications?.notification?.length === 2, 30);
    expect(subscribedTypes(world)).toEqual(types);
    await app.seesNo(question);
  },
);

// The no is stored under account and network and has to outlast the log-out, so that the same user
// finds it after signing in again.
test("who has said no is not asked again after a log-out", async () => {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true });
  await app.tap("Not Now");
  await app.open("vantrel_account");
  await app.tap("Log Out");
  await app.until(() => app.restarts === 1);
  await signInAgain(app);
  await app.until(() => app.path === "vantrel_homescreen", 30);
  await app.wait(10);
  await app.seesNo(question);
});

// Unlike a log-out from the account screen, this way out has to leave the phone's entry in the
// account's list.
test("who goes on with the router's password because the line is dead keeps the notifications", async () => {
  const app = await startOptedIn();
  orders.phoneRoutes(app.world, { by: "both" });
  orders.internetDown(app.world);
  await app.until("has no internet connection");
  await app.tap("Or login with router password");
  await app.tap(/^Log out/i);
  await app.until(() => app.restarts === 1);
  await app.wait(5);
  expect(ownerOf(app.world).preferences.notifications?.notification).toHaveLength(1);
});
