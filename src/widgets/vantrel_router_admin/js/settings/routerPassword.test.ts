/*
 * Drives the router password screen in a started app against a simulated router, then compares
 * what the router, the app's credentials and the request log hold. Orders given to the simulator
 * lose or delay parts of the exchange, which exercises the way a save finds out whether its write
 * arrived. Each test starts its own app, so no password carries over between them.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";

const screen = "vantrel_router_admin/routerPassword";
const action = "/core/SetAdminPassword";
const [oldPassword, newPassword] = ["Harbour-2026!", "Lantern-4471!"];

// An answer that arrives settles the save by itself, hence 0 checks. A lost one leaves open which
// password holds, and exactly 1 check may be spent on finding out.
test.each([
  { name: "an answer", cut: undefined, scene: undefined, checks: 0 },
  { name: "a lost answer", cut: "answer", scene: undefined, checks: 1 },
  { name: "a lost answer of an older router", cut: "answer", scene: "withoutCore7", checks: 1 },
] as const)(
  "after $name the next request and the next start use the new password",
  async ({ cut, scene, checks }) => {
    const app = await startApp({ signedIn: "local", screen, ...(scene && { scene }) });
    // With "answer" cut, the router has already taken the new password and only its reply is lost.
    if (cut) orders.answer(app.world, { action, cut });
    await app.type("Router Password", newPassword);
    // Cleared after the start, so the count below covers the save and not what signing in has
    // sent.
    app.world.log.clear();
    await app.tap("Save");
    await app.until("Change was saved.");
    expect(app.world.router.account.password).toBe(newPassword);
    expect(app.world.log.count("/core/CheckAdminPassword")).toBe(checks);

    await app.open("vantrel_router_admin/timeZoneSettings");
    await app.wait(130);
    await app.restart();
    await app.until("Harbour Home is Online");
    // A request that still carried the old password would appear here as refused.
    expect(app.world.log.entries.filter(({ result }) => result === "_ErrorUnauthorized")).toEqual([]);
    // The new password must not be readable in the app's log or in either web storage, even after
    // the restart.
    expect(app.log.join() + JSON.stringify({ ...localStorage, ...sessionStorage })).not.toContain(
      newPassword,
    );
  },
);

test("who goes on at once stays signed in, though the router needs a moment with the new password", async () => {
  const app = await startApp({ signedIn: "local", screen });
  app.world.router.account.settlingTime = 1500;
  await app.type("Router Password", newPassword);
  await app.tap("Save");
  await app.open("vantrel_router_admin");
  await app.wait(10);
  // Proves that a request really was refused during the settling time; without it the next
  // expectation could pass with nothing to survive.
  expect(app.world.log.entries.map(({ result }) => result)).toContain("_ErrorUnauthorized");
  expect([app.path, app.restarts]).toEqual(["vantrel_router_admin", 0]);
});

test("nothing is sent with the old password while a slow answer is on its way", async () => {
  const app = await startApp({ signedIn: "local", screen });
  orders.answer(app.world, { action, delay: 5000 });
  await app.type("Router Password", newPassword);
  await app.tap("Save");
  // From here the router expects the new password while its answer is still delayed, so a request
  // sent at once with the old credentials would fail.
  await app.until(() => app.world.router.account.password === newPassword);
  const { vrex } = await import("../../../../corvex-lib/corvex-vrex");
  expect((await app.finish(vrex.send("/router/GetWANStatus", {}, { noCaching: true }))).result).toBe("OK");
});

test("a write that never arrived costs one attempt, and leaves the sign-in and the typed password", async () => {
  const app = await startApp({ signedIn: "local", screen });
  orders.answer(app.world, { action, cut: "request" });
  await app.type("Router Password", newPassword);
  await app.tap("Save");
  await app.until("Your data has not been saved");
  // The write is lost on its way, so the check that follows offers a password the router does not
  // have. That one refusal leaves 4 attempts.
  expect(app.world.router.account.status.attemptsRemaining).toBe(4);
  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBe(oldPassword);

  // Saved again without typing, which works only if the failed save has kept the draft.
  await app.tap("Save");
  await app.until("Change was saved.");
  expect(app.world.router.account.password).toBe(newPassword);
});

test("a hint may not hold the password, and a changed one is there at the next visit", async () => {
  const app = await startApp({ signedIn: "local", screen });
  await app.type("Router Password Hint", `it is ${oldPassword}`);
  await app.tap("Save");
  await app.wait(2);
  // A hint that contains the password is stopped before any write is sent.
  expect(app.asked()).not.toContain(action);

  await app.type("Router Password Hint", "the boat");
  await app.tap("Save");
  await app.until("Change was saved.");
  expect(app.world.router.account).toMatchObject({ password: oldPassword, hint: "the boat" });
  await app.back();
  await app.open(screen);
  await app.sees("the boat");
});

test("from away the hint waits for a password, and a generated password is explained until it is changed", async () => {
  const app = await startApp({
    signedIn: "cloud",
    away: true,
    screen,
    // Marks the password as not chosen by the user, which makes the screen show its explanation.
    arrange: ({ router }) => void Object.assign(router.account, { isSetByUser: false, hint: "" }),
  });
  await app.until("We created a secure password during setup");
  await app.sees("To add a hint");
  await app.seesNo("Router Password Hint");
  await app.type("Router Password", newPassword);
  await app.seesNo("To add a hint");
  await app.type("Router Password Hint", "the lamp");
  await app.tap("Save");
  await app.until("Changes were saved.");
  await app.seesNo("We created a secure password");
  expect(app.world.router.account).toMatchObject({ password: newPassword, hint: "the lamp" });
  // Under a cloud sign-in the save leaves the stored credentials alone, as passwordChange replaces
  // them for a local one only.
  expect(app.sandbox.connectivity.getCredentials().adminPassword).not.toBe(newPassword);
});

test("a router without hints gets the password alone", async () => {
  const app = await startApp({
    signedIn: "local",
    screen,
    // Without this service the screen treats hints as unsupported.
    arrange: ({ router }) => router.services.switch("/core/Core3", false),
  });
  await app.seesNo(/hint/i);
  await app.type("Router Password", newPassword);
  await app.tap("Save");
  await app.until("Change was saved.");
  // Compares the whole body, so even an empty passwordHint key would fail.
  expect(app.sent.map(({ body }) => body)).toContain(JSON.stringify({ adminPassword: newPassword }));
});

test("an iPhone's host learns the new password", async () => {
  const app = await startApp({ signedIn: "local", platform: "iPhone", screen });
  await app.type("Router Password", newPassword);
  await app.tap("Save");
  await app.until("Change was saved.");
  // The restart makes the app obtain its credentials anew, so the new password must have been kept
  // outside the running page.
  await app.restart();
  await app.wait(5);
  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBe(newPassword);
});
