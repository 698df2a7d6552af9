/*
 * These tests run the account models against a simulated cloud and check both sides: what the
 * models hold, and what was sent or changed in the cloud. Each test starts an app of its own and
 * puts it into the shared `app`, which `bodyOf` reads, so the start has to come before any look at
 * a request body. Models are imported inside the tests, because their modules create them while
 * loading. Answers staged in `world.staging` stand in for refusals and empty results.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { owner } from "../../../../testing/account";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;

const { username = "", password = "" } = owner;
const self = "/user-service/rest/accounts/self";

/** The account's models, once their first read after a sign-in is over */
async function signedIn() {
  // The app starts before `./management` is imported below, since that module creates its models
  // as soon as it loads.
  app = await startApp({ signedIn: "cloud" });
  await app.wait(5);
  // Clears what the start itself requested, so that later counts and the check for an empty log
  // cover the test's own requests alone.
  app.world.log.clear();
  const { world, credentials } = app;
  return {
    world,
    credentials,
    account: world.cloud.accounts.get(username)!,
    ...(await import("./management")),
  };
}

/** The body of the latest request to a path */
const bodyOf = (path: string) =>
  JSON.parse(app.sent.findLast(({ url, method }) => url.endsWith(path) && method !== "GET")?.body ?? "{}");

test("a new name can be saved without a phone number, and two-step verification stays on", async () => {
  const { accountManagementModel, account, world } = await signedIn();
  orders.accountWantsCode(world);
  accountManagementModel.set("account.firstName", "Maya");
  accountManagementModel.set("account.lastName", "Sailor");
  await app.finish(accountManagementModel.save());
  expect(account).toMatchObject({ firstName: "Maya", lastName: "Sailor", methods: [{ method: "EMAIL" }] });
  const { preferences } = bodyOf(self).account;
  // `toJSON` takes out `mfaEnabled` on every save, and the whole `mobile` because its phone number
  // is still empty.
  expect(preferences).not.toHaveProperty("mfaEnabled");
  expect(preferences).not.toHaveProperty("mobile");
});

test("a phone number is shown, sent without its display form, and kept when an answer leaves it out", async () => {
  const { accountManagementModel: model } = await signedIn();
  // The rules of the countries are not loaded yet, so the display form is just the two parts with
  // a blank between them.
  model.setPhoneNumber("+1", "2025550143");
  await app.finish(model.save());
  expect(bodyOf(self).account.preferences.mobile).toEqual({ countryCode: "+1", phoneNumber: "2025550143" });
  const shown = () => model.get("account.preferences.mobile.composedPhoneNumber");
  expect(shown()).toBe("+1 2025550143");
  // Loading the rules also sets the stored number again, which turns "+1 2025550143" into "+1 202
  // 555 0143".
  await model.loadPhoneNumberRules();
  expect(shown()).toBe("+1 202 555 0143");
  // This answer has preferences but no `mobile`, so `parse` has to fall back on the number the
  // model already holds.
  model.load({ account: { username, preferences: {} } });
  expect(shown()).toBe("+1 202 555 0143");
  // Only composes a text. The number stored in the model stays the American one.
  expect(model.createComposedPhoneNumber("+44", "2079460018")).toBe("+44 20 7946 0018");
  // What is no number yet stands as it is.
  expect(["", "2", "none"].map((text) => model.createComposedPhoneNumber("+1", text))).toEqual([
    "+1 ",
    "+1 2",
    "+1 none",
  ]);
});

test("the preferences follow the app's language once, and leave out what has roads of its own", async () => {
  const { preferencesModel, account, world } = await signedIn();
  // A language that differs from the app's, so that the next read has something to correct.
  account.preferences.locale = { language: "xx", country: "XX" };
  // A refused attempt is made up for at the next read.
  world.staging.add(`PUT ${self}/preferences`, { result: "INTERNAL_ERROR" });
  await app.finish(preferencesModel.fetch());
  await app.wait(1);
  // The first read led to a write that was refused, so the cloud still has the old language.
  expect(account.preferences.locale.language).toBe("xx");
  await app.finish(preferencesModel.fetch());
  await app.wait(1);
  expect(account.preferences.locale).toEqual({ language: "en", country: "US" });
  expect(bodyOf(`${self}/preferences`).preferences).not.toHaveProperty("mfaEnabled");
  // A cloud that knows the language by another name is not told again and again.
  account.preferences.locale = { language: "eng", country: "US" };
  await app.finish(preferencesModel.fetch());
  await app.wait(1);
  // The two writes are the refused one and the one that succeeded. The third read, which found
  // "eng", added none.
  expect(world.log.count(`PUT ${self}/preferences`)).toBe(2);
});

test("when two-step verification goes off, the phone is no longer remembered", async () => {
  const { preferencesModel } = await signedIn();
  const { twoStepVerification } = app.sandbox;
  await twoStepVerification.addTwoSVOauthSettings({ username, user_agent_id: "phone", secret: "key" });
  // Switched on first, so that the next line is a real change from on to off.
  preferencesModel.set("preferences.mfaEnabled", true);
  preferencesModel.set("preferences.mfaEnabled", false);
  await app.wait(1);
  expect(await twoStepVerification.getTwoSVOauthUserSettings(username)).toEqual({});
});

test("a new password is checked here, and ends all other sign-ins there", async () => {
  const { passwordChangeModel, account, credentials, world } = await signedIn();
  const change = (newPassword: string) => {
    // The address goes in for the password rules only. The check of the sent body below shows that
    // it is left out.
    passwordChangeModel.set({ username, passwordChange: { newPassword, currentPassword: password } });
    return app.finish(passwordChangeModel.save());
  };
  // The prefix supplies an upper-case letter, a lower-case letter, a digit and a special
  // character. The address after it is what `noEmailInPassword` looks for.
  await expect(change(`Aa1!${username}`)).rejects.toMatchObject({ kind: "invalid" });
  await expect(change("short")).rejects.toMatchObject({ kind: "invalid" });
  // Both refusals came from the rules in the app, before any request went out.
  expect(world.log.entries).toEqual([]);
  await change("Spinnaker-2027!");
  expect(account.password).toBe("Spinnaker-2027!");
  expect(bodyOf("/passwordchanges")).toEqual({
    passwordChange: { newPassword: "Spinnaker-2027!", currentPassword: password },
  });
  expect(world.cloud.sessions.accountOf(credentials.token)).toBeUndefined();
});

test("an address travels in a path as it was typed", async () => {
  app = await startApp();
  const { accountStatus, cloudLogin, forgotPassword, maskedMFAMethods, signUp } = await import(".");
  // Both "+" and "@" change when encoded: in a path this address reads
  // `mate%2Bcrew%40example.com`.
  const address = "mate+crew@example.com";
  const { world } = app;
  // Spreads the present account first, so that the fields not named here keep their values.
  signUp.set("account", { ...signUp.get("account"), username: address, password });
  signUp.set("account.firstName", "-");
  signUp.set("account.lastName", "-");
  await app.finish(signUp.save());
  orders.accountWantsCode(world, { username: address, methods: ["sms"] });

  accountStatus.set("username", address);
  await app.finish(accountStatus.fetch());
  expect(accountStatus.get("account.status")).toBe("ACTIVE_VERIFICATION_PENDING");
  forgotPassword.set("username", address);
  await app.finish(forgotPassword.save());
  expect(world.log.entries.filter(({ to }) => to === "mailbox")).toHaveLength(2);
  // `maskedMFAMethods` has no address of its own. It builds its path from the one in `cloudLogin`,
  // which therefore has to be set before the fetch.
  cloudLogin.set("session.account.username", address);
  await app.finish(maskedMFAMethods.fetch());
  expect(maskedMFAMethods.attributes).toEqual({
    methods: [{ method: "sms", target: "0143" }],
    hasEmailAndSmsMethods: false,
  });
  // The staged answer is found by its path, so it is used only if the model encodes the address in
  // the same way.
  const path = `/user-service/rest/accounts/${encodeURIComponent(address)}/masked-mfa-methods`;
  world.staging.add(`GET ${path}`, { result: "OK", output: null });
  await app.finish(maskedMFAMethods.fetch());
  // An output of null is no list, and `parse` turns it into an empty one. The text message method
  // read before is gone.
  expect(maskedMFAMethods.get("methods")).toEqual([]);
});

test("event subscriptions have paths of their own, and a phone finds its action again", async () => {
  const { credentials } = await signedIn();
  const { eventSubscriptionModel, eventSubscriptionQueryModel, eventSubscriptionActionsModel } = await import(
    "./notifications"
  );
  const { networkId = "" } = credentials;
  const times = { startAt: "2026-10-02T18:30:00Z", endAt: "2036-10-02T18:30:00Z" };
  const eventType = "ROUTER_OFFLINE";
  const created = eventSubscriptionModel({
    networkId,
    name: "Router Offline Notification",
    eventType,
    ...times,
  });
  await app.finish(created.save());
  const query = eventSubscriptionQueryModel({ networkId });
  await app.finish(query.fetch());
  const subscriptionId = query.get("eventSubscriptions")?.[0]?.eventSubscription.eventSubscriptionId ?? "";
  // After the save the created model holds the id the cloud gave it, and the query finds the
  // subscription under the same id.
  expect(subscriptionId).toBe(created.get("eventSubscription.eventSubscriptionId"));

  // Written with exactly these blanks, because a phone recognises its action by comparing the
  // whole text.
  const payload = '{"type": "PUSH","value": "phone-1"}';
  const action = { actionType: "NOTIFICATION", timestoTrigger: 1, triggerInterval: 12, payload } as const;
  const actions = eventSubscriptionActionsModel({ subscriptionId });
  actions.set("eventActions", {
    eventSubscriptionId: subscriptionId,
    eventAction: [{ ...action, ...times }],
  });
  await app.finish(actions.save());
  // A second model, so that what it holds can only come from the fetch and not from the `set`
  // above.
  const read = eventSubscriptionActionsModel({ subscriptionId });
  await app.finish(read.fetch());
  // The time span was sent with the action but is not part of what comes back.
  expect(read.get("eventActions.eventAction")).toEqual([action]);
});
