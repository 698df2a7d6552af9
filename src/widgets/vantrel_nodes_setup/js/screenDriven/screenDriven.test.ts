import { expect, test, vi } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { provider } from "../../../../../simulator/router/modem";
import { lastCode } from "../../../../../testing/account";
import { type App, startApp } from "../../../../../testing/startApp";
import { answer, newcomer, usualAnswers } from "../../../../../testing/throughSetup";

const path = (view: string) => `vantrel_nodes_setup/${view}`;

test.each(["placementTip", "extraCable"])("the screen %s does not start it for a machine", async (view) => {
  const machine = { context: {}, service: { can: () => true, send() {} } };
  const app = await startApp({ signedIn: "local", screen: [path(view), { machine }] });
  const { getActiveView } = await import("../../../../runtime/screens");
  await app.wait(5);
  expect([app.path, getActiveView()?.sandbox.state]).toEqual([path(view), undefined]);
});

test("the missing modem is repeated in a popup from the second display on", async () => {
  const send = vi.fn();
  const options = { machine: { service: { send } } };
  const app = await startApp({ signedIn: "local", screen: [path("wanNotDetected"), options] });
  await app.seesNo("Still can't detect");
  await app.open(path("extraCable"), options);
  await app.tap("Try again");
  await app.open(path("wanNotDetected"), options);
  await app.sees("Still can't detect");
  await app.tap("Continue without internet");
  expect(send.mock.calls.flat()).toEqual(["TRYAGAIN", "WITHOUTINTERNET"]);
});

test("a node behind a router gets its password and its Wi-Fi without the setup machine", async () => {
  const app = await startApp({ scene: "newHomePluggedIn", screen: path("wanBehindRouter") });
  const { phone, newNodes, internet } = app.world;
  const { router } = newNodes[0] ?? expect.unreachable();
  internet.up = false;
  await app.tap("That's okay, let's continue");
  phone.joinAsUser(router.networkName);
  await app.tap("Okay, try it now");
  await app.until("Create your router password");
  await app.type("Router Password", "Tide-table-1874!");
  await app.tap("Next");
  await app.until(() => router.account.password === "Tide-table-1874!");
  await app.until(/Wi.Fi name/i);
  await app.type(/Wi.Fi name/i, "Sea breeze");
  await app.type(/Wi.Fi password/i, "salt-and-spray");
  await app.tap("Next");
  await app.until(() => router.networkName === "Sea breeze");
});

test("a refused password leaves the credentials as they were", async () => {
  const app = await startApp({ signedIn: "local" });
  const { sharedFunctions } = await import("./sharedFunctions");
  const refused = vi.fn();
  sharedFunctions.nodesSetupLocal({ adminPassword: "not-this-one" }, {}).catch(refused);
  await app.until(() => refused.mock.calls.length > 0);
  expect(app.world.phone.secrets.get("usercredentials")).toContain(app.world.router.account.password);
});

test("the popup's links reach support, and leave the app in its web view", async () => {
  const send = vi.fn();
  const options = { machine: { service: { send } } };
  const app = await startApp({ signedIn: "local", screen: [path("wanNotDetected"), options] });
  const browse = vi.spyOn(app.sandbox.util.inAppBrowser, "open").mockReturnValue(undefined);
  for (const names of [["Chat With Us", "Close"], ["Call us"]]) {
    await app.open(path("extraCable"), options);
    await app.open(path("wanNotDetected"), options);
    await answer(app, names);
    await app.seesNo("Still can't detect");
  }
  expect([browse.mock.calls.length, send.mock.calls.flat()]).toEqual([1, ["HELP"]]);
});

async function reachNode(app: App) {
  orders.phoneJoinsSetupWifi(app.world, { node: 1 });
  await app.until("Choose your node's network");
  await app.tap("Okay, try it now");
}

test("a parent is found without a machine, linked after one start-over, and ends on the dashboard", async () => {
  const app = await startApp({ scene: "newHomePluggedIn", screen: path("searchNode") });
  orders.provisionGoes(app.world, { status: "pending" });
  await reachNode(app);
  await app.until("Have an account?");
  await answer(app, usualAnswers.signUp);
  await app.until("Add a mobile number");
  await app.tap("Skip");
  await app.until("Can we start over?");
  await app.tap("I've Done This");
  await app.until("Name your Wi-Fi");
  await answer(app, usualAnswers.wifiSettings);
  await app.until(() => app.path === "vantrel_homescreen", 400);
  await app.until(newcomer.ssid);
});

test("an account that wants a code goes on without a machine too", async () => {
  const app = await startApp({
    scene: "newHomePluggedIn",
    screen: path("searchNode"),
    arrange: (world) => orders.accountWantsCode(world, { methods: ["email"] }),
  });
  await reachNode(app);
  await app.until("Have an account?");
  await app.tap("Log in");
  await answer(app, usualAnswers.login);
  await app.until("Enter Verification Code");
  await app.wait(2);
  await app.type("One-time verification code", lastCode(app.world));
  await app.tap("Continue");
  await app.until("Name your Wi-Fi");
});

test.each([
  { password: "right", isCloudUp: true, view: "grantPermissions", isSignedIn: true },
  { password: "wrong", isCloudUp: true, view: "signUp", isSignedIn: false },
  { password: "no", isCloudUp: true, view: "signUp", isSignedIn: false },
  { password: "right", isCloudUp: false, view: "grantPermissions", isSignedIn: false },
])("an unblocked node leads to $view ($password password, cloud up: $isCloudUp)", async (row) => {
  const app = await startApp({
    scene: "newHomePluggedIn",
    screen: path("chooseSetup"),
    arrange: (world) => orders.phoneJoinsSetupWifi(world, { node: 1 }),
  });
  const { connectivity, discoveredRouters } = app.sandbox;
  const { sharedFunctions } = await import("./sharedFunctions");
  const { settings } = (app.world.newNodes[0] ?? expect.unreachable()).router;
  const { username, password } = newcomer;
  app.world.cloud.addAccount(username, password);
  await app.until(() => discoveredRouters.getLocal());
  if (row.password !== "no")
    await connectivity.setCredentials({
      username,
      password: row.password === "right" ? password : "Not-it-1!",
    });
  if (!row.isCloudUp) orders.cloudGoesDown(app.world);
  expect(settings.unsecuredWiFiWarning).toBe(true);

  void sharedFunctions.unblockNodeAndContinue();
  await app.until(() => app.path === path(row.view));
  await app.wait(1);
  await app.seesNo("Please wait...");
  expect([settings.unsecuredWiFiWarning, Boolean(connectivity.getCredentials().token)]).toEqual([
    false,
    row.isSignedIn,
  ]);
  if (!row.isCloudUp) expect(connectivity.getCredentials().password).toBeUndefined();
  expect(app.log.join()).not.toContain(password);
});

test("a router that is set up already is not taken for a new node", async () => {
  const app = await startApp({ screen: path("connectToNetworkInitial") });
  await app.tap("Okay, try it now");
  await app.until("Connection not detected");
  expect(app.world.phone.secrets.get("usercredentials") ?? "").not.toContain("adminPassword");
});

test("the next try behind a router leads to the provider's form that was used last", async () => {
  const app = await startApp({ signedIn: "local" });
  app.sandbox.globalEvent.emit("setupStarted");
  orders.lineIs(app.world, { kind: "any" });
  const { openIspForm } = await import("./line");
  const tryAgain = async () => {
    await app.open(path("wanBehindRouter"));
    if (app.all("[role=alertdialog]").length > 0) await app.back();
    await app.tap("Try again");
    await app.wait(1);
    return app.path;
  };
  openIspForm("pppoeDetected");
  await app.until("Enter ISP Settings");
  expect(await tryAgain()).toBe(path("pppoeDetected"));

  openIspForm("staticIP");
  await app.until("Static IP Address");
  await app.type("IP Address", provider.static.ipAddress);
  await app.type("Subnet mask", provider.static.subnetMask);
  await app.type("Default gateway", provider.static.gateway);
  await app.type("DNS 1", "198.51.100.53");
  await app.tap("Next");
  await app.wait(40);
  expect(await tryAgain()).toBe(path("staticIP"));
  await app.sees("We were unable to connect to the internet.");
  await app.tap("I don't have a static IP address");
  await app.back();
  await app.tap("Try again");
  await app.until(() => app.path !== path("wanBehindRouter"));
  expect(app.path).not.toBe(path("staticIP"));
});

async function searchChild() {
  const app = await startApp({ scene: "newNodePluggedIn", signedIn: "local", screen: path("placementTip") });
  const { sharedFunctions } = await import("./sharedFunctions");
  await app.until(() => sharedFunctions.getNthNodeSetup(), 5);
  void sharedFunctions.connectToNode();
  await app.until("Getting connected...");
  return { app, node: app.world.newNodes[0] ?? expect.unreachable() };
}

test("a child is found through the parent without a machine, at the second search", async () => {
  const { app, node } = await searchChild();
  orders.nodeIsUnplugged(app.world);
  await app.until("I've Done This", 200);
  orders.nodeIsPluggedIn(app.world);
  await app.wait(120);
  await app.tap("I've Done This");
  await app.until(() => app.path === path("newNodeConnect"), 200);
  await app.until(() => app.path === "vantrel_homescreen", 600);
  expect(app.world.router.devices.find(node.deviceID)).toBeDefined();
  expect(localStorage.getItem("setup:state")).toBeNull();
});

test("a search that the user has left adds no node", async () => {
  const { app, node } = await searchChild();
  await app.back();
  await app.wait(300);
  expect([app.path, app.world.router.devices.find(node.deviceID)]).toEqual([path("placementTip"), undefined]);
});

test.each([
  [{ stage: 1, onboarding: "complete" }, "newNodeConnect", "Restart your node"],
  [{ stage: 1, onboarding: false }, "searchNode", "I've Done This"],
  [{ stage: 0 }, "grantPermissions", "Allow Location Access"],
] as const)("a setup resumed with %o opens %s, and does not wait for ever", async (fields, view, end) => {
  const app = await startApp({ signedIn: "local", screen: path("chooseSetup") });
  const { setupState } = await import("../../../../shared/setupState");
  const { getActiveView } = await import("../../../../runtime/screens");
  const state = () => (getActiveView()?.view as unknown as Pick<App, "sandbox"> | undefined)?.sandbox.state;
  await app.until(state, 5);
  setupState.set({
    mode: 1,
    path: "newNodeConnect",
    timestamp: Date.now(),
    opts: { uuid: "gone" },
    ...fields,
  });
  state()?.resume();
  await app.until(() => app.path === path(view), 5);
  await app.until(end, 260);
});

test.each(["grantPermissions", "turnOnBluetooth", "termsAndConditions"])(
  "%s, opened by the node store, starts the setup machine",
  async (view) => {
    const app = await startApp({ scene: "newHomePluggedIn", screen: path(view) });
    const { setupMachine } = await import("../../../../shared/machines/setupMachine");
    await app.tap(/^(Next|Turn on Bluetooth|Agree)$/);
    await app.until(() => setupMachine.currentState !== "idle", 5);
    expect(app.errors).toEqual([]);
  },
);

test("the location screen starts a setup that waits for the app's return", async () => {
  const app = await startApp({ scene: "newHome", screen: path("grantPermissions") });
  const { setupMachine } = await import("../../../../shared/machines/setupMachine");
  app.sandbox.globalEvent.emit("onResume");
  await app.wait(5);
  expect(setupMachine.currentState).toBe("idle");
  setupMachine.context.resumePoint = "START";
  app.sandbox.globalEvent.emit("onResume");
  await app.until("What are you setting up?");
});

test("the widget's progress bar is finished by an event, and leads on two seconds later", async () => {
  const app = await startApp();
  const { progressBar } = await import("../progressBar");
  progressBar.init({ el: document.body, sandbox: app.sandbox });
  progressBar.start(60);
  app.sandbox.events.emit("progressBarFinished", path("restartNode"));
  await app.wait(1);
  expect(localStorage.getItem("progressBar")).toBe("true");
  await app.until("Restart your node", 3);
  expect(localStorage.getItem("progressBar")).toBeNull();
});

test("a lost setup Wi-Fi is announced until the phone is back on it", async () => {
  const app = await startApp({ scene: "newHomePluggedIn", screen: path("connectToNetworkInitial") });
  await reachNode(app);
  await app.until("Have an account?");
  app.sandbox.globalEvent.emit("offline");
  await app.sees("Reconnect to _VantrelSetup001");
  vi.spyOn(app.sandbox.connectivity, "getRouterChanged").mockResolvedValue(true);
  app.sandbox.globalEvent.emit("online");
  await app.wait(1);
  await app.seesNo("Reconnect to");
});

test.each([
  [false, "onMain"],
  [true, "elsewhere"],
])("the main Wi-Fi is waited for within a limit (away: %s)", async (away, outcome) => {
  const app = await startApp({ signedIn: "cloud", away });
  const { sharedFunctions } = await import("./sharedFunctions");
  const outcomes: string[] = [];
  void sharedFunctions.reviewMainNetwork(
    () => outcomes.push("onMain"),
    () => outcomes.push("elsewhere"),
  );
  await app.wait(40);
  expect(outcomes).toEqual([outcome]);
  await app.seesNo("Checking connection");
});

test("the screen about a router that exists already starts the shared listeners", async () => {
  const app = await startApp({ screen: path("alreadyConfigured") });
  const hides = vi.fn();
  app.sandbox.globalEvent.on("setupHideErrorMessages", hides);
  await app.until(() => {
    app.sandbox.globalEvent.emit("offlineNodeSetup");
    return hides.mock.calls.length > 0;
  }, 5);
});

test("the last screen of setup removes the stored progress", async () => {
  const app = await startApp({ signedIn: "local", screen: path("personalize") });
  const { setupState } = await import("../../../../shared/setupState");
  setupState.record();
  setupState.set({ onboarding: "complete" });
  await app.tap("Go to dashboard");
  await app.until(() => localStorage.getItem("setup:state") === null, 30);
  expect(setupState.get("onboarding")).toBeUndefined();
});
