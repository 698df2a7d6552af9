/*
 * Runs the app against a simulated home and cloud that lose, delay or refuse messages, and checks
 * what the user is told and where they end up. A fault must be staged before the tap or opening
 * that sends the request. With `cut: "request"` the message does not arrive; with `cut: "answer"`
 * the other side has acted and the app does not hear of it. A fault is used up by one request
 * unless `times` says otherwise, and waits are in seconds.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type App, startApp } from "../../../../testing/startApp";

test("a weak password's replacement that arrived unnoticed can be replaced by another", async () => {
  const app = await startApp({ arrange: ({ router }) => router.account.change("harbour", undefined) });
  const { world } = app;
  await app.tap("Log in");
  await app.tap(/Use router password/);
  await app.type("Enter router password", "harbour");
  await app.tap("Log in");
  await app.tap("create a new one");
  await app.type("Enter new password", "First-attempt-1!");
  // The router takes First-attempt-1!, but its answer is lost, and so is the next request for the
  // LAN settings. The app cannot tell which password holds. The second attempt thus meets a router
  // whose password is no longer "harbour", and must succeed all the same.
  orders.answer(world, { action: "/core/SetAdminPassword", cut: "answer" });
  orders.answer(world, { action: "/router/GetLANSettings", cut: "request" });
  await app.tap("Submit");
  await app.until("We can't tell");

  await app.type("Enter new password", "Second-attempt-2!");
  await app.tap("Submit");
  await app.until("Your router password was reset successfully.");
  expect(world.router.account.password).toBe("Second-attempt-2!");
});

test("a deletion whose repeat finds the network gone is no failure", async () => {
  const app = await startApp({
    signedIn: "cloud",
    screen: "vantrel_login/networkSelectPage",
    arrange: (world) => orders.accountGetsNetwork(world, { name: "Boathouse" }),
  });
  // The action to cut contains the id of the network, which exists only after `arrange` has added
  // it.
  const id = app.world.cloud.networks.at(-1)?.networkId;
  orders.answer(app.world, { action: `DELETE /device-service/rest/networks/${id}`, cut: "answer" });
  await app.until("Boathouse");
  await app.tap("Edit");
  await app.toggle("Boathouse");
  // The first tap is on the button in the header, the second confirms in the dialog.
  await app.tap("Delete");
  await app.tap("Delete");
  await app.wait(10);
  await app.seesNo("Boathouse");
  // An alert element may be on the page as long as it has no text.
  expect(app.texts("dialog, [role=alert]").join("")).toBe("");
});

const networks = "GET /device-service/rest/accounts/self/networks";

// A lost request has no message of its own, so the screen shows its general text. The refusal has
// one, and the general text must then stay away: just one alert may have words in it.
test.each([
  { cut: "request", told: "Something went wrong. Please try again" },
  { result: "TEMPORARILY_UNAVAILABLE", told: "We are not able to communicate with the cloud" },
] as const)(
  "an unreadable list of routers says so, until it can be read: %j",
  async ({ told, ...failure }) => {
    const app = await startApp({ signedIn: "cloud" });
    orders.answer(app.world, { action: networks, ...failure, times: "always" });
    await app.open("vantrel_login/networkSelectPage");
    await app.until(told);
    expect(app.texts("[role=alert]").filter(Boolean)).toHaveLength(1);
    // The fault was staged for every request, so it has to be taken away before the refresh can
    // succeed.
    app.world.staging.clear();
    await app.tap("Refresh");
    await app.until("Connected Routers");
    await app.seesNo(told);
  },
);

test.each([{ silent: true }, { cut: "request" }] as const)(
  "from away one lost request (%j) does not make the list of routers call the home offline",
  async (fault) => {
    const app = await startApp({ signedIn: "cloud", away: true });
    orders.answer(app.world, { action: "/core/IsAdminPasswordDefault", ...fault });
    await app.open("vantrel_login/networkSelectPage");
    await app.until("Connected Routers", 30);
    // Looks through all screens visited, since a short detour to the offline screen would be wrong
    // too.
    expect(app.visited).not.toContain("vantrel_connectivity/offline");
  },
);

test.each([
  ["one home", []],
  ["two homes", ["twoHomes"]],
] as const)(
  "from away, with %s, a list that the cloud cannot check calls no router offline",
  async (_, scene) => {
    const app = await startApp({ signedIn: "cloud", away: true, scene: [...scene] });
    // The list itself comes from a path under /device-service/ and can still be read. What fails
    // is the check of the routers, which must not be taken for routers being offline.
    orders.cloudIsMaintained(app.world, { service: "/VREX/" });
    await app.open("vantrel_login/networkSelectPage");
    await app.until("We are not able to communicate with the cloud", 20);
    await app.seesNo(/Offline Routers|has no internet/);
    orders.cloudComesBack(app.world);
    await app.tap("Refresh");
    await app.until("Connected Routers");
  },
);

test("from away, a home at which the cloud waits in vain does not hide the others", async () => {
  const app = await startApp({ signedIn: "cloud", away: true, scene: "twoHomes" });
  // The original `carry` is taken out before it is replaced, so that the new one can pass requests
  // on to it without calling itself.
  const { carry, router } = app.world;
  const page = { status: 504, headers: {}, body: "<html></html>" };
  app.world.carry = async (request, via) => {
    const network = new Headers(request.headers).get("X-Vantrel-Network-Id");
    // Requests for a network other than the router's own get the 504 page. Those for the router,
    // and those that name no network, go through. One of the two homes is therefore listed as
    // offline, and Harbour Home still opens.
    return network && network !== router.networkId ? page : carry(request, via);
  };
  await app.open("vantrel_login/networkSelectPage");
  await app.until("Offline Routers (1)", 20);
  await app.tap("Harbour Home");
  await app.until("Harbour Home is Online");
});

test("a router that seems lost in a late answer does not take the user off the next screen", async () => {
  const app = await startApp({ signedIn: "cloud", away: true });
  await app.until(() => app.sandbox.connectivity.iceMachine);
  await app.open("vantrel_login/networkSelectPage");
  await app.until("Connected Routers");
  // Staged after the first reading has succeeded, so that only the refresh meets the faults. The
  // list's answer is delayed until the user has gone back, and the wait below outlasts it.
  // `getNetworks` must then notice that its screen is closed.
  orders.answer(app.world, { action: "/core/IsAdminPasswordDefault", cut: "request", times: "always" });
  orders.answer(app.world, { action: networks, delay: 2000 });
  await app.tap("Refresh");
  await app.back();
  await app.wait(10);
  expect(app.path).toBe("vantrel_homescreen");
});

test("a validation e-mail that could not be asked for is told of, and can be asked for again", async () => {
  const app = await startApp({
    screen: "vantrel_login/login2",
    arrange({ cloud }) {
      for (const account of cloud.accounts.values()) account.status = "PENDING";
    },
  });
  await app.type("Email Address", "owner@example.com");
  await app.type("Password", "Harbour-2026!");
  await app.tap(/^Log in$/);
  // Lost once only: the first tap brings the message, and the second one gets through.
  orders.answer(app.world, { action: "POST /user-service/rest/verifications", cut: "request" });
  await app.tap("Resend email");
  await app.until("Something went wrong. Please try again");
  await app.tap("OK");
  await app.tap("Resend email");
  await app.until(() => app.all(".emailSent").length > 0);
});

test("a lost sign-up does not pass an older account off as the new one", async () => {
  const app = await startApp({ screen: "vantrel_login/signup" });
  // The address belongs to an account that exists already. As the answer is lost, the app cannot
  // know whether this sign-up made it, and must not go on as if it had. The second try gets the
  // real answer.
  orders.answer(app.world, { action: "POST /user-service/rest/v2/accounts/u", cut: "answer" });
  await app.type("Email Address", "owner@example.com");
  await app.type("Password", "Lantern-4471!");
  await app.tap("Create Account");
  await app.until("We are not able to communicate with the cloud");
  await app.tap("Create Account");
  await app.until("You already have an account");
  await app.tap("Log in here");
  // The address typed for the sign-up is carried over to the sign-in.
  expect(await app.valueIn("Email Address")).toBe("owner@example.com");
});

/**
 * Types one digit into each field, whose labels count from 1: of "27183" the 2 goes to "Digit 1 of
 * 5" and the 3 to "Digit 5 of 5". Nothing is tapped afterwards, as the last digit sends the key.
 */
const typeKey = async (app: App, key = "27183") => {
  for (const [index, digit] of [...key].entries()) await app.type(`Digit ${index + 1} of 5`, digit);
};

test("the recovery key can be typed in Arabic digits", async () => {
  const app = await startApp({ screen: "vantrel_login/enterNodePin" });
  // This is 27183 again, in Arabic-Indic digits.
  await typeKey(app, "٢٧١٨٣");
  await app.until("The account holder will be notified");
});

test("a half-typed recovery key outlives a lost Wi-Fi", async () => {
  const app = await startApp({ screen: "vantrel_login/enterNodePin" });
  for (const [index, digit] of [..."271"].entries()) await app.type(`Digit ${index + 1} of 5`, digit);
  // Without mobile data the phone is offline as soon as it leaves the Wi-Fi.
  app.world.phone.mobileData = false;
  orders.phoneLeavesWifi(app.world);
  await app.until("Your device has no internet connection");
  orders.phoneJoinsWifi(app.world);
  await app.until("Enter recovery key");
  // Only the last two digits are typed here, so the key is complete only if the first three were
  // kept.
  await app.type("Digit 4 of 5", "8");
  await app.type("Digit 5 of 5", "3");
  await app.until("The account holder will be notified");
});

/** The phone was locked, and has changed to a Wi-Fi next door. */
async function comeBackAtNeighbours(app: App) {
  orders.phoneJoinsWifi(app.world, { name: "Lighthouse" });
  await app.wait(10);
  orders.phonePauses(app.world);
  await app.wait(130);
  orders.phoneResumes(app.world);
  await app.wait(5);
}

test.each([
  ["vantrel_login/login2/showLocal", 0],
  ["vantrel_login/login2/showLocal", 4],
  ["vantrel_login/routerAssociation", 10],
])(
  "who unplugs the router to read its key, and on %s taps Reset Password %i s later, gets in after the phone was locked",
  async (screen, seconds) => {
    const app = await startApp({ screen, scene: "neighbour" });
    // The waits of 0, 4 and 10 seconds put the tap at different moments of the restart.
    orders.routerRestarts(app.world);
    await app.wait(seconds);
    await app.tap("Reset Password");
    await comeBackAtNeighbours(app);
    // On the neighbour's Wi-Fi the key must run into a timeout. The same key is accepted once the
    // phone is back on its own network.
    await typeKey(app);
    await app.sees("Your request timed out.");
    orders.phoneJoinsWifi(app.world);
    await app.wait(10);
    await typeKey(app);
    await app.until("The account holder will be notified");
  },
);

test("a router's password or key that was looked for is not sent to the neighbour's, on whose Wi-Fi the phone is by then", async () => {
  const app = await startApp({ screen: "vantrel_login/routerAssociation", scene: "neighbour" });
  await comeBackAtNeighbours(app);
  await app.type("Router Password", "Harbour-2026!");
  await app.tap("Add to Account");
  // A timeout, and not a word about a wrong password, which would mean that the neighbour's router
  // had been asked.
  await app.sees("Your request timed out.");
  await app.tap("Reset password");
  await typeKey(app);
  await app.sees("Your request timed out.");
});

test("a router that is found only after the screen for its recovery key has opened gets the key", async () => {
  const app = await startApp();
  orders.routerRestarts(app.world);
  await app.wait(10);
  await app.open("vantrel_login/enterNodePin");
  // The router is away when the screen opens, and this wait gives it time to come back.
  await app.wait(100);
  await typeKey(app);
  await app.until("The account holder will be notified");
});

test.each([
  ["Harbour Home", "Half-typed-1"],
  ["Lighthouse", ""],
])("who typed a router password, lost the Wi-Fi and joins %s finds '%s' in the field", async (name, kept) => {
  const app = await startApp({ screen: "vantrel_login/login2/showLocal", scene: "neighbour" });
  await app.type("Router password", "Half-typed-1");
  orders.phoneLeavesWifi(app.world);
  await app.until("Connect to your router's Wi-Fi");
  orders.phoneJoinsWifi(app.world, { name });
  await app.tap("Try Again");
  await app.until("Show Hint");
  // The text stays for the router it was meant for, and is dropped when the phone joins another
  // one's network.
  expect(await app.valueIn("Router password")).toBe(kept);
});

const logIn = async (app: App) => {
  await app.type("Router password", "Harbour-2026!");
  await app.tap(/^Log in$/);
};

test.each([
  ["the recovery key", "vantrel_login/enterNodePin", "/nodes/setup/VerifyRouterResetCode", typeKey],
  ["the router's password", "vantrel_login/login2/showLocal", "/core/CheckAdminPassword", logIn],
])("who types %s while the connection breaks is told", async (_, screen, action, enter) => {
  const app = await startApp({ screen });
  // Repeats of the request are lost as well, so trying again behind the scenes cannot hide the
  // failure.
  app.world.staging.add(action, { cut: "request", times: "always" });
  await enter(app);
  await app.sees("Your request timed out. Please check your connection and try again.");
});
