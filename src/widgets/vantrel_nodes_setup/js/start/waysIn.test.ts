/*
 * Checks the many ways into setup: by itself on a new node's Wi-Fi, from the sign-in, from a
 * search, from an offline screen, from an iPhone's host and from a node that is already set up.
 * Each test arranges a simulated home and starts the app in it, then moves the phone, the nodes or
 * the host through `orders` where the case needs it. Several also go back, to see that the screen
 * beneath has survived.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";
import { answer, goThroughSetup, newcomer, usualAnswers } from "../../../../../testing/throughSetup";

test("on a new node's setup Wi-Fi the app begins setup by itself", async () => {
  const app = await startApp({
    scene: "newHomePluggedIn",
    isIdle: true,
    arrange: (world) => orders.phoneJoinsSetupWifi(world),
  });
  // Nothing is tapped or opened before this, so the screen can only come from the app's own doing.
  await app.until("What are you setting up?", 30);
});

test.each([
  ["cloud", false, "offline"],
  ["local", false, "localNotBehindRouter"],
  // There the setup is the first screen.
  ["local", true, "localNotBehindRouter"],
] as const)(
  "whoever is signed in through %s (slow phone: %s) is led to a new node's setup once, and can go back",
  async (signedIn, hasSlowPhone, screen) => {
    const app = await startApp({
      scene: "newNodePluggedIn",
      signedIn,
      hasSlowPhone,
      atOnce: true,
      isIdle: true,
      arrange: (world) => orders.phoneJoinsSetupWifi(world),
    });
    await app.until("What are you setting up?", 60);
    await app.wait(30);
    await app.back();
    // Time for the app to lead the user to setup a second time, which it must not do. Without this
    // wait the path would be right merely because it was read too early.
    await app.wait(30);
    expect(app.path).toBe(`vantrel_connectivity/${screen}`);
  },
);

test("a new node on the home's cable does not cover the dashboard with its setup", async () => {
  const app = await startApp({
    scene: "newNodePluggedIn",
    signedIn: "cloud",
    atOnce: true,
    isIdle: true,
    arrange({ router, routers }) {
      // The home's router is made slow to answer, and the new node hangs behind it by `uplink`, so
      // the node can be reached although the phone has not joined its setup Wi-Fi.
      router.timing.answer = 2100;
      Object.assign(routers.at(-1)!, { address: "192.168.1.77", uplink: router });
    },
  });
  // That something does not appear can't be waited for, so the full time passes before the one
  // check.
  await app.wait(60);
  expect(app.path).toBe("vantrel_homescreen");
});

test("whoever tries to sign in to a new node is led to its setup", async () => {
  const app = await startApp({
    scene: "newHomePluggedIn",
    arrange: (world) => orders.phoneJoinsSetupWifi(world),
  });
  await app.wait(10);
  await app.open("vantrel_login/login2", { loginType: "cloud" });
  await app.until("What are you setting up?", 30);
});

test("the search for a router to add finds a new node, and begins its setup", async () => {
  const app = await startApp({ scene: "newHomePluggedIn" });
  await app.open("vantrel_login/asociateNetwork");
  // Joined only now, not in `arrange`, so that the search screen is already open when the Wi-Fi
  // changes.
  orders.phoneJoinsSetupWifi(app.world);
  await app.wait(5);
  await app.tap("Find My Router");
  await app.until("What are you setting up?", 60);
  // Setup was opened above the search, and going back must uncover that screen.
  await app.back();
  await app.sees("Add an existing router");
});

test("a router that has died is replaced from its offline screen, and the new one takes over its Wi-Fi", async () => {
  const app = await startApp({ scene: "newNode", signedIn: "cloud" });
  await app.wait(5);
  orders.routerFallsSilent(app.world);
  await app.until("Replace Vantrel router/nodes", 300);
  await app.tap(/^Replace Vantrel router/);
  // Its Wi-Fi leads nowhere, so the phone needs its mobile data.
  orders.phoneLeavesWifi(app.world);
  // The helper walks the stretches that are like a first setup. The questions that belong to a
  // replacement are answered one by one between them.
  await goThroughSetup(app, { from: "Terms and Conditions", to: "Getting connected" });
  await app.until("Use the same Wi-Fi settings as Harbour Home?", 300);
  // Taking over the old Wi-Fi settings leads straight to the node's place, with no step for a new
  // name and password.
  await app.tap("Yes");
  await app.until("Where is this node?", 300);
  await app.tap("Kitchen");
  await app.tap("Next");
  await app.tap("That's it for Now");
  await app.tap("Next");
  await app.tap("Remove from my account");
  await app.until("Disconnect and remove your old system");
  await app.tap("Next");
  await goThroughSetup(app, { from: "Customize your", to: "Help us help you" });
  await app.tap("Next");
  await app.until("Upgrade complete");
  await app.tap("Go to dashboard");
  await app.until("Harbour Home is Online");
  // An array must match in length too, so this also proves that the old network is gone from the
  // account and only the new node's is left.
  expect(app.world.cloud.networks).toMatchObject([{ networkId: app.world.newNodes[0]?.router.networkId }]);
});

test("an iPhone's host starts the setup, and hears of the new account, the late child and the end", async () => {
  const app = await startApp({ scene: "newHome", platform: "iPhone", atOnce: true });
  // The second node joins, but is listed only after 600. The wait for "Child node 1" below allows
  // 900 and must stay above that figure.
  orders.joinGoes(app.world, { node: 2, listedAfter: 600 });
  await app.wait(5);
  // The host's message takes the place of a tap on "Launch setup".
  orders.hostSends(app.world, { event: "Setup" });
  await goThroughSetup(app, { from: "What are you setting up?", to: "Adding your child nodes" });
  await app.until("Child node 1", 900);
  await goThroughSetup(app, { from: "Add more nodes" });
  await app.until(() => app.restarts === 1);
  await app.until(() => document.querySelector(".cloud-login .homescreen"));

  expect(app.sandbox.connectivity.getCredentials().networkId).toBe(app.world.newNodes[0]?.router.networkId);
  expect(app.world.newNodes[0]?.router.networkName).toBe(newcomer.ssid);
  // The whole log is searched as one text, so the check proves that each message was sent, but not
  // in what order or how often.
  const heard = JSON.stringify(app.world.log.entries);
  for (const message of ["signupCredentials", "postSetupDashboardData", "setupCompleted"]) {
    expect(heard).toContain(message);
  }
});

test("whoever signs in to add a node to the mesh that is there gets the choices, above the dashboard", async () => {
  const app = await startApp({ scene: "newNode", screen: "vantrel_nodes_setup/nodeAlreadyConfigured" });
  await app.sees("This node is already set up");
  await app.tap("Add a new node to Harbour Home");
  await app.sees("Login to add a node to your system.");
  await answer(app, usualAnswers.login);
  await app.until("Add a node to Harbour Home");
  await app.wait(1);
  // Going back from the choices must uncover the dashboard and not the login, which shows that
  // they were opened above it.
  await app.back();
  await app.sees("Harbour Home is Online");
});
