/*
 * Runs the app against a simulated router, cloud and phone, and checks where people end up when
 * they cancel, go back, fail or change networks around the sign-in. Each test starts its own app;
 * scene and arrange shape the world before the start, while orders and staging change it or delay
 * its answers afterwards. The test then acts as a user would and looks at texts, paths, restarts
 * or the log of requests. Order matters within a test: an answer has to be staged before the tap
 * that asks for it, and a check that something is absent counts only once it has had time to
 * appear.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { admin, owner } from "../../../../testing/account";
import { type App, startApp } from "../../../../testing/startApp";

/**
 * Reads the log anew at each call and takes the newest mailbox entry, so a call after a resend
 * returns the later code. The cast is not checked at run time. The optional chaining keeps the
 * helper from throwing while nothing has been mailed yet.
 */
const lastCode = ({ world }: App) =>
  (world.log.entries.findLast(({ to }) => to === "mailbox")?.detail as { code: string } | undefined)?.code ??
  "";

/** The app starts on its cached dashboard, and then the account wants a code. */
async function startAtCode(methods: string[]): Promise<App> {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(5);
  // The refresh token has to go too, or the restart could renew the session without any sign-in.
  // Both orders come before the restart, because it is the stored sign-in of the new start that
  // should meet the demand for a code.
  orders.tokensExpire(app.world, { refreshToo: true });
  orders.accountWantsCode(app.world, { methods });
  await app.restart();
  // The delivery method is asked for only if there is a choice. With ["email", "sms"] the length
  // is 2 and Next accepts the method already selected; with ["email"] the code screen comes
  // directly.
  if (methods.length > 1) await app.tap("Next");
  await app.until("Enter Verification Code");
  return app;
}

// Every row holds one argument, which is itself an array, hence the third pair of brackets.
// Without it the runner would spread the row, and methods would be the string "email" instead of a
// list.
test.each([[["email"]], [["email", "sms"]]])(
  "cancelling the code of a stored sign-in (%s) leads to the sign-in, which can run again",
  async (methods) => {
    const app = await startAtCode(methods);
    await app.tap("Cancel");
    await app.sees("Already using a Vantrel product?");
    expect(app.sandbox.history.getStack()).toEqual([]);

    // An empty list takes the demand for a code away. The second authorize() then has to run to
    // its end, which it could not do if the cancelled attempt were still pending.
    orders.accountWantsCode(app.world, { methods: [] });
    await app.finish(app.sandbox.authentication.authorize());
    expect(app.sandbox.authentication.loggedIn).toBe("cloud");
  },
);

test("a stored sign-in whose code has expired gets a new one", async () => {
  const app = await startAtCode(["email"]);
  // The code already in the mailbox expires before it is typed, so the first Continue is refused
  // and the offer of a new code appears.
  orders.codesExpire(app.world);
  await app.type("One-time verification code", lastCode(app));
  await app.tap("Continue");
  await app.tap("Send a New Code");
  await app.sees("Your new code has been sent.");
  await app.tap("Close");
  await app.type("One-time verification code", lastCode(app));
  await app.tap("Continue");
  // The path alone is not enough, since it can change while the wait dialog still covers the
  // dashboard. Both conditions have to hold at the same moment.
  await app.until(() => app.path === "vantrel_homescreen" && !document.querySelector(".waitDialog"), 30);
});

test("who is signed out away from home gets the mail for a new password", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  orders.accountGetsPassword(app.world, { password: "Another-2026!" });
  await app.until("combination is incorrect");
  await app.tap("Reset Password");
  await app.tap("Reset Password");
  await app.sees("we just sent you instructions to reset your password");
});

test("an account that wants a code while the app is in use sends it the way that its user has chosen", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  orders.accountWantsCode(app.world, { methods: ["sms"] });
  orders.tokensExpire(app.world, { refreshToo: true });
  await app.until("Enter Verification Code");
  await app.until(() => lastCode(app));
  // The two fields called "to" differ: the one on the entry names the kind of receiver in the log,
  // the one in its detail the number that the message went to. With a single method there is no
  // delivery screen to pass through.
  expect(app.world.log.entries.findLast(({ to }) => to === "mailbox")?.detail).toMatchObject({
    to: "2025550143",
  });
});

test("a code that is refused once its screen has been left opens nothing over the next one", async () => {
  const app = await startAtCode(["email"]);
  orders.codesExpire(app.world);
  await app.type("One-time verification code", lastCode(app));
  // The delay is staged after startAtCode, so it holds up the request that Continue sends and not
  // those of the start. The refusal is due after 5 seconds, when login2 is already open, and the
  // wait of 10 seconds outlasts it; a dialog belonging to the old screen would show by then.
  app.world.staging.add("POST /authorization-service/oauth/v2/token", { delay: 5000 });
  await app.tap("Continue");
  await app.open("vantrel_login/login2");
  await app.wait(10);
  expect(app.texts("dialog")).toEqual([]);
  await app.sees("Email Address");
});

test("whoever looks for the code in the mail finds the choice to be remembered unchanged", async () => {
  const app = await startAtCode(["email"]);
  await app.toggle("Remember this device for 30 days");
  // The toggle has moved the choice away from its default. If the form were built anew after the
  // three minutes in the background, it would show the default again and the last check would
  // fail.
  orders.phonePauses(app.world);
  await app.wait(180);
  orders.phoneResumes(app.world);
  await app.wait(5);
  expect(await app.isOn("Remember this device for 30 days")).toBe(true);
});

test("troubleshooting the account's other network checks that network, and leaves the sign-in alone", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes" });
  await app.until(() => app.sandbox.connectivity.iceMachine);
  // Taken before the other network is tapped and compared at the end: troubleshooting Summer House
  // must leave the credentials in use pointing at the first network. The wait for iceMachine above
  // makes sure that monitoring of that network has begun.
  const { networkId, serialNumber } = app.sandbox.connectivity.getCredentials();
  await app.open("vantrel_login/networkSelect");
  await app.tap(/Summer House/);
  // Meanwhile the dashboard hears of the home of the sign-in.
  await app.wait(125);
  await app.sees("Summer House has no internet connection");
  expect(localStorage.getItem("iceMachineConnectivity")).not.toContain("Summer House");

  // The router at home is not the one to restart.
  await app.tap(/^Troubleshoot/);
  await app.tap(/Restart your router/);
  await app.sees("You will need to manually restart your router.");
  await app.tap("Check internet");
  await app.until("No internet connection detected.");

  await app.back();
  await app.sees("Summer House has no internet connection");
  await app.tap("Select a different network");
  await app.until("Offline Routers");
  expect(app.sandbox.connectivity.getCredentials()).toMatchObject({ networkId, serialNumber });
  expect(app.sandbox.connectivity.iceMachine?.context.device.routerName).not.toBe("Summer House");
});

test("an iPhone switches to another network once, on whichever screens its list was shown", async () => {
  const app = await startApp({ signedIn: "cloud", scene: "twoHomes", platform: "iPhone" });
  // The list is opened in both of its variants before the event comes. A listener left behind by
  // one of them would handle the same event a second time.
  for (const screen of ["networkSelect", "networkSelectPage"]) await app.open(`vantrel_login/${screen}`);
  const { networkId: networkID, serialNumber } = app.world.cloud.networks[1] ?? {};
  // Emptied after the screens have been opened, so that the list holds just what the event causes:
  // one restart and one arrival at the dashboard.
  app.visited.length = 0;
  // The event carries its data as properties of its own, not in a detail field, and spells the
  // first one networkID; hence the renaming above and Object.assign on a plain Event.
  document.dispatchEvent(Object.assign(new Event("setNetworkID"), { networkID, serialNumber }));
  await app.until(() => app.restarts === 1);
  expect(app.visited).toEqual(["vantrel_homescreen"]);
});

test.each([
  ["the back key", (app: App) => app.back()],
  ["Cancel", (app: App) => app.tap("Cancel")],
])(
  "%s ends the choice of routers to delete, and the next press of the back key leads to the dashboard",
  async (_, end) => {
    const app = await startApp({
      signedIn: "cloud",
      scene: "twoHomes",
      screen: "vantrel_login/networkSelect",
    });
    await app.tap("Edit");
    await app.toggle("Summer House");
    await end(app);
    await app.sees("Troubleshoot connection issues");
    // Leaves time for a late navigation to show. Ending the choice must keep the list open, and
    // only the next press of the back key may leave it; one press that did both would already have
    // changed the path here.
    await app.wait(5);
    expect(app.path).toBe("vantrel_login/networkSelect");
    await app.back();
    expect(app.path).toBe("vantrel_homescreen");
  },
);

test("who looks for another network during an outage, and goes back, stays signed in and is told of it", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, scene: "twoHomes" });
  orders.routerFallsSilent(app.world);
  await app.until("Select a different network", 300);
  await app.tap("Select a different network");
  await app.until("Offline Routers");
  await app.back();
  expect(app.path).toBe("vantrel_homescreen");
  // The router is still silent, so the offer has to come up a second time after the return to the
  // dashboard. That shows that the visit to the list did not stop the watch over the connection.
  await app.until("Select a different network", 60);
  orders.routerComesBack(app.world);
  await app.until(() => app.path === "vantrel_homescreen", 60);
});

test("who switches to a home that has just gone offline reads that home's name", async () => {
  const other = { networkId: "summer-house-1", serialNumber: "", routerFriendlyName: "Summer House" };
  // The fields of other are spread last and replace those of the owner: the account stays the
  // same, but the network in use is Summer House.
  const app = await startApp({ credentials: { ...owner, ...other }, away: true, scene: "twoHomes" });
  await app.until("Summer House has no internet connection");
  await app.tap("Select a different network");
  await app.until("Connected Routers");
  // The list has already shown Harbour Home as connected, so the tap acts on outdated knowledge.
  // The message must name the network just tapped, not Summer House, whose outage was on the
  // screen before.
  orders.routerFallsSilent(app.world);
  await app.tap("Harbour Home");
  await app.until("Harbour Home has no internet connection");
});

test("who has chosen none of the account's networks yet signs out by the back key", async () => {
  const app = await startApp({ credentials: { ...owner, networkId: "" }, scene: "twoHomes" });
  await app.until("Connected Routers");
  await app.back();
  await app.until(() => app.restarts === 1 && app.path === "vantrel_login");
  // The path could also be reached with the account still stored. A missing loginType shows that
  // the sign-in itself has been given up.
  expect(app.credentials.loginType).toBeUndefined();
});

/** The phone is on the Wi-Fi of friends, whose router belongs to no account. */
function visit(world: World): void {
  // The scene comes first, because it brings in the Lighthouse network that the phone joins next.
  orders.scene(world, { name: "neighbour" });
  orders.phoneJoinsWifi(world, { name: "Lighthouse" });
}
const goHome = ({ world }: App) => orders.phoneJoinsWifi(world, { name: "Harbour Home" });

test.each<[string, (app: App) => unknown]>([
  ["presses the back key", (app) => app.back()],
  ["goes home", goHome],
  [
    "goes home with the phone locked",
    async (app) => {
      // The change of Wi-Fi happens while the app is paused, so the app has to find out on
      // resuming that the question about the friends' router no longer applies. The 300 seconds
      // make the pause a long one.
      orders.phonePauses(app.world);
      goHome(app);
      await app.wait(300);
      orders.phoneResumes(app.world);
    },
  ],
])("a guest who is asked about the friends' router, and %s, is back at the own home", async (_, leave) => {
  const app = await startApp({ credentials: owner, arrange: visit });
  await app.until("We found a new network");
  await leave(app);
  await app.until("Harbour Home is Online", 30);
  expect(app.credentials).toMatchObject(owner);
});

test("who has no home yet is still asked about the router once it has restarted", async () => {
  // Removes the two fields that tie the credentials to a home and keeps the rest, so the account
  // is signed in without a network.
  const { networkId, serialNumber, ...account } = owner;
  const app = await startApp({ credentials: account, arrange: orders.routerLeavesAccount });
  await app.until("We found a new network");
  orders.routerRestarts(app.world);
  await app.wait(180);
  await app.tap("Add to account");
  await app.until("Enter your router password");
  // This counts restarts of the app, not of the router: the question has to survive the router's
  // absence on its own, without the app beginning anew.
  expect(app.restarts).toBe(0);
});

test("each press of the back key leads a step further out of the sign-in with one of two routers", async () => {
  const app = await startApp({ scene: "secondRouter" });
  await app.tap("Log in");
  await app.tap(/Use router password/);
  await app.tap("Router (192.168.7.1)");
  await app.tap("Reset Password");
  // The way back mirrors the way in. login2 appears twice, once with the picked router and once
  // from before the pick, with localSelect between them. With the landing screen added in the
  // loop, five presses are checked one by one.
  const paths = ["login2", "localSelect", "login2", "selectLogin"].map((view) => `vantrel_login/${view}`);
  for (const path of [...paths, "vantrel_login"]) {
    await app.back();
    expect(app.path).toBe(path);
  }
});

test.each(["vantrel_login/login2/showLocal", "vantrel_login/routerAssociation"])(
  "a password hint that comes late to %s takes no other link's place",
  async (screen) => {
    const app = await startApp({
      screen,
      arrange: ({ staging }) => staging.add("/core/GetAdminPasswordHint", { delay: 3000 }),
    });
    const links = () => app.texts(".links .link");
    await app.sees(/Reset Password/i);
    const before = links();
    await app.until("Show Hint");
    // The order counts in this comparison. The late hint has to be appended after the links read
    // before it came; placed among them, it would move a link just as someone taps it.
    expect(links()).toEqual([...before, "Show Hint"]);
  },
);

test.each(["vantrel_login/login2/showLocal", "vantrel_login/routerAssociation"])(
  "%s asks nobody for the recovery key of a router that has none",
  async (screen) => {
    const app = await startApp({ scene: "plainRouter", screen });
    // The hint shows that the router's answers have arrived. Without this wait, the check for the
    // missing reset link could pass simply because nothing had loaded yet.
    await app.until("Show Hint");
    await app.seesNo(/Reset password/i);
  },
);

test("who has left the Wi-Fi of the picked router is told how to join one", async () => {
  const app = await startApp({ scene: "secondRouter", screen: "vantrel_login/login2/showLocal" });
  await app.tap("Router (192.168.7.1)");
  await app.tap("Reset Password");
  orders.phoneLeavesWifi(app.world);
  await app.wait(10);
  await app.back();
  await app.until("Connect to your router's Wi-Fi");
  // The list of routers has nothing to offer any more.
  await app.open("vantrel_login/localSelect");
  await app.sees("Connect to your router's Wi-Fi");
});

test("after a short loss of the Wi-Fi the user picks one of two routers again", async () => {
  const app = await startApp({ scene: "secondRouter", screen: "vantrel_login/login2/showLocal" });
  await app.tap("Router (192.168.7.1)");
  await app.tap("Reset Password");
  orders.phoneLeavesWifi(app.world);
  await app.wait(10);
  orders.phoneJoinsWifi(app.world);
  // Gives the app time to find both routers again. The loss of the Wi-Fi has ended the earlier
  // pick, so going back must lead to the choice.
  await app.wait(25);
  await app.back();
  // Not the first router's form, to which the second one's password would go.
  await app.tap("Router (192.168.7.1)");
  await app.type("Router password", "Lighthouse-1874!");
  await app.tap("Log in");
  await app.until("Lighthouse is Online");
});

test("whom the start has led to the sign-in picks one of two routers too", async () => {
  const app = await startApp({ scene: "secondRouter", isIdle: true });
  await app.until("Email Address");
  await app.tap("Router Password");
  await app.tap("Router (192.168.7.1)");
  await app.type("Router password", "Lighthouse-1874!");
  await app.tap("Log in");
  await app.until("Lighthouse is Online");
});

test("a password does not wait for a hint that is slow to come", async () => {
  const app = await startApp({
    screen: "vantrel_login/login2/showLocal",
    // The hint takes 15 seconds, while the dashboard has to be reached within 5 at the end of the
    // test. A sign-in that waited for the hint would miss that limit.
    arrange: ({ staging }) => staging.add("/core/GetAdminPasswordHint", { delay: 15_000 }),
  });
  await app.type("Router password", "Harbour-2026!");
  await app.tap("Log in");
  await app.until(() => app.path === "vantrel_homescreen", 5);
});

test("who goes back after the recovery key is not led on by a late answer", async () => {
  const app = await startApp({ screen: "vantrel_login/login2/showLocal" });
  await app.tap("Reset Password");
  app.world.staging.add("/ownednetwork/IsOwnedNetwork", { delay: 5000 });
  // The index starts at 0 and the labels at 1, so the first character goes into "Digit 1 of 5" and
  // the last into "Digit 5 of 5". No button follows: the last digit sends the key, and the back
  // key is pressed while its answer is held up for 5 seconds.
  for (const [index, digit] of [..."27183"].entries()) await app.type(`Digit ${index + 1} of 5`, digit);
  await app.back();
  await app.wait(10);
  expect(app.path).toBe("vantrel_login/login2");
});

test("a code that could not be mailed is no failure of the one that went by text message", async () => {
  const app = await startApp({
    scene: "codeByBoth",
    screen: ["vantrel_login/login2", { loginType: "cloud" }],
  });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log in");
  await app.until("Choose a delivery method");
  const challenge = "POST /authorization-service/oauth/challenge";
  // The failure belongs to the request for a mail and comes 5 seconds late, when the user has
  // already gone back and chosen the text message.
  app.world.staging.add(challenge, { result: "UNKNOWN", delay: 5000 });
  await app.tap("Next");
  await app.back();
  await app.tap(/Text Message/);
  await app.tap("Next");
  await app.wait(10);
  // Two requests show that the text message was asked for as well. Otherwise the missing error
  // would say nothing about the second choice.
  expect(app.world.log.count(challenge)).toBe(2);
  await app.seesNo("There was an unexpected error");
});

test("a late word on earlier tries does not replace the refusal of a password", async () => {
  const app = await startApp({
    screen: "vantrel_login/routerAssociation",
    arrange: ({ staging }) =>
      staging.add("/core/GetAdminPasswordAuthStatus", {
        delay: 5000,
        result: "OK",
        output: { attemptsRemaining: 4, delayTimeRemaining: 2 },
      }),
  });
  await app.type("Router Password", "Not-this-one-1!");
  await app.tap("Add to Account");
  await app.sees("Incorrect password.");
  // The staged status, held up for 5 seconds, arrives during this wait. The refusal is therefore
  // looked for on both sides of it, and the text about earlier tries must not take its place.
  await app.wait(10);
  await app.sees("Incorrect password.");
  await app.seesNo("You previously entered");
});

test.each([
  ["vantrel_login/adminLogin", "Router password", "Log in"],
  ["vantrel_login/routerAssociation", "Router Password", "Add to Account"],
])(
  "after a wrong password %s sends the right one once the router looks at it",
  async (screen, label, send) => {
    const app = await startApp({ screen });
    await app.type(label, "Not-this-one-1!");
    await app.tap(send);
    await app.sees("Incorrect password.");
    await app.type(label, "Harbour-2026!");
    // The key does not depend on the submit button, so disabling the button alone would not stop
    // it. The event has to bubble to reach a listener on an element around the field. The count
    // must stay at 1 and the typed password must remain in the field, ready to be sent when the
    // button is enabled again.
    document.activeElement?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
    await app.wait(0.5);
    expect(app.world.log.count("/core/CheckAdminPassword")).toBe(1);
    expect(await app.valueIn(label)).toBe("Harbour-2026!");
    await app.until(() => app.all(".btnSubmit:enabled").length, 10);
    await app.tap(send);
    await app.seesNo("Incorrect password.");
    expect(app.world.log.count("/core/CheckAdminPassword")).toBe(2);
  },
);

test("a look at the way to reset the password does not end the wait after a wrong one", async () => {
  const app = await startApp({ screen: "vantrel_login/routerAssociation" });
  await app.type("Router Password", "Not-this-one-1!");
  await app.tap("Add to Account");
  await app.until(/Try again in/);
  await app.tap("Reset password");
  await app.wait(1);
  await app.back();
  await app.sees(/Try again in/);
  // Checked right after the return, because a form that had lost the countdown would offer its
  // button at once. The next line makes sure that the wait does end.
  expect(app.all(".btnSubmit:enabled")).toEqual([]);
  await app.until(() => app.all(".btnSubmit:enabled").length, 10);
});

test("another router does not wait for the one that refused a password", async () => {
  const app = await startApp({ scene: "neighbour", screen: "vantrel_login/adminLogin" });
  // Three failures are put on the router's account before the form is used, which makes the wait
  // after the next one long. The 31 seconds that follow let the wait for these three run out, so
  // that the fourth password is really sent.
  for (let tries = 0; tries < 3; tries++) app.world.router.account.fail();
  await app.wait(31);
  await app.type("Router password", "Not-this-one-1!");
  await app.tap("Log in");
  await app.until(/Try again in: 0:5/);
  orders.phoneJoinsWifi(app.world, { name: "Lighthouse" });
  // The pattern above matches 0:50 to 0:59 but not 0:05, so at least 50 seconds were left. After
  // these 20 some 30 would still remain, and a countdown that was carried over to Lighthouse would
  // block its password.
  await app.wait(20);
  await app.type("Router password", "Lighthouse-1874!");
  await app.tap("Log in");
  await app.until("Lighthouse is Online");
});

test("a password that is sent while the app looks around again finds its router", async () => {
  const app = await startApp({ screen: "vantrel_login/adminLogin" });
  await app.type("Router password", "Harbour-2026!");
  const { discoveredRouters } = app.sandbox;
  app.world.staging.add("/core/GetDeviceInfo", { delay: 700 });
  // Not awaited on purpose: the search has to be still running when the password is sent. It
  // empties the list of routers first, and the delay of 700 ms keeps the list empty long enough
  // for the tap on "Log in" to fall into that gap.
  void discoveredRouters.search({ useCache: false, showSpinner: false });
  await app.until(() => discoveredRouters.getAdminable().length === 0);
  await app.tap("Log in");
  await app.until(() => app.path === "vantrel_homescreen", 30);
});

test("a stored router password that is refused counts down before the next try", async () => {
  const app = await startApp({
    signedIn: "local",
    atOnce: true,
    arrange: ({ router }) => router.account.change("Changed-2026!", ""),
  });
  await app.until(/Try again in/);
  await app.seesNo(/Try again in/);
  await app.sees("Remaining attempts: 4");
});

test.each(["ErrorInvalidAdminPassword", "_ErrorUnauthorized"])(
  "a stored router password that is refused is no error of the account's sign-in: %s",
  async (result) => {
    const app = await startApp({
      signedIn: "local",
      atOnce: true,
      scene: "secondRouter",
      arrange({ router, staging }) {
        router.account.change("Changed-2026!", "");
        // Fixes the result with which the stored password is refused, so that both kinds of
        // refusal take the same path.
        staging.add("/core/CheckAdminPassword", { result });
      },
    });
    await app.until("Router (192.168.7.1)");
    await app.back();
    await app.sees("Email Address");
    // Time for a late message to appear on the account's form. The refusal is not lost, though: it
    // is shown once the router that it came from is picked.
    await app.wait(3);
    await app.seesNo("An unexpected error has occurred");
    await app.seesNo("combination is incorrect");
    await app.tap("Router Password");
    await app.tap("Router (192.168.1.1)");
    await app.sees(/incorrect password/i);
  },
);

test("a refusal that was never told is forgotten once the user signs in another way", async () => {
  const app = await startApp({
    signedIn: "local",
    atOnce: true,
    scene: "secondRouter",
    arrange: ({ router }) => router.account.change("Changed-2026!", ""),
  });
  await app.until("Router (192.168.7.1)");
  await app.back();
  await app.type("Email Address", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log in");
  await app.until("Harbour Home is Online");
  app.sandbox.authentication.logout();
  await app.until(() => app.restarts === 2 && app.path === "vantrel_login");
  // Signs in by the router password again after the account has been used in between. The refusal
  // from the start was not shown before that, and it must not come up now that its router is
  // picked.
  await app.open("vantrel_login/login2", { loginType: "local" });
  await app.tap("Router (192.168.1.1)");
  await app.wait(3);
  await app.seesNo("Are you sure you're using the right password?");
});

test("a stored account that is refused is told so, whichever tab was used last", async () => {
  const app = await startApp({ signedIn: "cloud" });
  await app.wait(5);
  // Contradicts the stored sign-in, which is the account's. The message has to follow the
  // credentials that were refused and not this remembered tab.
  localStorage.setItem("lastLoginType", "local");
  orders.accountGetsPassword(app.world, { password: "Another-2026!" });
  await app.restart();
  await app.until("The email address and password combination is incorrect.");
});

test.each([
  [owner, "POST /authorization-service/oauth/v2/token", "We are not able to communicate with the cloud."],
  [admin, "/core/CheckAdminPassword", "Your request timed out."],
])(
  "after a stored sign-in that got no answer, the password goes to the router that the user picks ($loginType)",
  async (credentials, request, message) => {
    const app = await startApp({
      credentials,
      scene: "secondRouter",
      arrange: ({ staging }) => staging.add(request, { cut: "request", times: "always" }),
    });
    await app.until(message, 300);
    // Has to happen before the password is typed: the cut is staged for good, and in the row of
    // the router password it would also swallow the request of the new sign-in.
    app.world.staging.clear();
    await app.tap("Close");
    await app.open("vantrel_login/login2", { loginType: "local" });
    await app.tap("Router (192.168.7.1)");
    // The password is looked up in another app.
    app.world.phone.pause();
    await app.wait(130);
    app.world.phone.resume();
    await app.wait(5);
    await app.type("Router password", "Lighthouse-1874!");
    await app.tap("Log in");
    await app.until("Lighthouse is Online");
    // Joined into one string so that the search also finds the name as part of a longer path. On
    // the array, only an entry equal to the whole name would count.
    expect(app.visited.join()).not.toContain("vantrel_connectivity");
  },
);

test("who chooses a home that doesn't open is told so, and going back signs in to it once more", async () => {
  const app = await startApp({ scene: "twoHomes", screen: ["vantrel_login/login2", { loginType: "cloud" }] });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log in");
  await app.until("Connected Routers");
  // The silence ends after three requests, so the home does not open at first, but the sign-in
  // that follows the back key can get its answer.
  orders.answer(app.world, { action: "/core/GetDeviceInfo", silent: true, times: 3 });
  await app.tap("Harbour Home");
  await app.until("Something went wrong. Please try again", 60);
  await app.back();
  await app.until(/Nodes\s+2/, 30);
});

test("a network of which the cloud knows neither name nor model is listed all the same", async () => {
  const app = await startApp({
    signedIn: "cloud",
    scene: "twoHomes",
    arrange({ cloud, staging }) {
      // Rebuilds the cloud's list from the simulated networks with nothing but their two
      // identifiers, so the screen has to fall back on a general name.
      const networkAccountAssociations = cloud.networks.map(({ networkId, serialNumber }) => ({
        networkAccountAssociation: { network: { networkId, routerSerialNumber: serialNumber } },
      }));
      const output = { networkAccountAssociations };
      const path = "GET /device-service/rest/accounts/self/networks";
      staging.add(path, { result: "OK", output, times: "always" });
    },
    screen: "vantrel_login/networkSelectPage",
  });
  await app.sees("Your Router");
});

test("a locked router that names no time to wait is called locked", async () => {
  const app = await startApp({
    // No delayTimeRemaining is given, so there is nothing to count down from. With 0 attempts left
    // the form must still say that access is locked.
    arrange: ({ staging }) =>
      staging.add("/core/GetAdminPasswordAuthStatus", {
        result: "OK",
        output: { attemptsRemaining: 0 },
        times: "always",
      }),
    screen: "vantrel_login/adminLogin",
  });
  await app.until("Access locked. Too many failed attempts to log in.", 15);
});

test("whoever has deleted their only router is not told at the next start that it is offline", async () => {
  const app = await startApp({
    signedIn: "cloud",
    away: true,
    arrange({ cloud }) {
      for (const network of cloud.networks) Object.assign(network, { modelNumber: "RK5500" });
    },
  });
  // An endless restart keeps the router silent for the rest of the test, so a start that still
  // remembered it would report it as offline.
  app.world.router.restart(Number.POSITIVE_INFINITY);
  await app.open("vantrel_login/networkSelect");
  await app.tap("Edit");
  await app.toggle("Harbour Home");
  await app.tap("Delete");
  await app.tap("Delete");
  await app.until("You haven't added a router");
  // The second start works from what the phone has stored. The same text as before shows that the
  // deletion also reached that store.
  await app.restart();
  await app.until("You haven't added a router");
});

test("going back after the recovery key does not give up the account for the router's new password", async () => {
  const app = await startApp({
    scene: "routerOfNobody",
    screen: ["vantrel_login/login2", { loginType: "cloud" }],
  });
  await app.type("Email", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap("Log in");
  await app.tap("Add to account");
  await app.tap("Reset password");
  // Staged before the key is entered, so the new password can be submitted but the router cannot
  // be tied to the account, and "Try again" appears.
  orders.answer(app.world, { action: "/ownednetwork/SetNetworkOwner", result: "ErrorCloudUnavailable" });
  for (const [index, digit] of [..."27183"].entries()) await app.type(`Digit ${index + 1} of 5`, digit);
  await app.type("Enter new password", "New-Harbour-2026!");
  await app.tap("Submit");
  await app.tap("Try again");
  await app.back();
  // The question about the new network belongs to the account's sign-in. Seeing it again means
  // that going back did not turn the session into one with the router's password.
  await app.sees("We found a new network");
});

test("a partner with an account of their own hears whose the router is", async () => {
  const partner = { username: "partner@example.com", password: "Lantern-4471!" };
  const app = await startApp({
    arrange: (world) => orders.accountIsMade(world, partner),
    screen: ["vantrel_login/login2", { loginType: "cloud" }],
  });
  await app.type("Email", partner.username);
  await app.type("Password", partner.password);
  await app.tap("Log in");
  // The partner's account is made before the start and has no networks, so the sign-in itself
  // succeeds. Whose the router is comes up only when the partner tries to add it.
  await app.until("You haven't added a router");
  await app.tap("Add an existing router");
  await app.tap("Find My Router");
  await app.until("Your router belongs to another account.", 30);
});
