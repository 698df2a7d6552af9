import { describe, expect, test, vi } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { World } from "../../../../simulator/world";
import { type SetupUser, startSetup, withoutAccount } from "../../../../testing/setupUser";
import { answer, form, newcomer, usualAnswers } from "../../../../testing/throughSetup";
import type { User } from "../../../../testing/user";

/** What a patient user answers when something has gone wrong */
const retrying = {
  restartRouter: "I've done this",
  nodeNotFound: async (user: User) => {
    for (const box of [/^Keep your phone near/, /^Make sure your router's light/]) await user.toggle(box);
    await user.tap("Search again");
  },
  errorNoCables: "It's connected",
};

/** Goes on to the goal, and answers a dialog with its first button. */
async function persevere(user: SetupUser, goal: string): Promise<void> {
  const button = () => user.app.all("[role=alertdialog] button")[0];
  for (let dialogs = 0; dialogs < 10; dialogs++) {
    await user.goTo(() => user.screen === goal || button());
    if (user.screen === goal) return;
    await user.app.wait(30);
    button()?.click();
    await user.app.wait(1);
  }
  throw new Error("the dialogs do not end");
}

const forAWhile = (
  world: World,
  seconds: number,
  begin: (world: World) => void,
  end: (world: World) => void,
) => {
  begin(world);
  world.clock.after(seconds * 1000, () => end(world));
};

/** An iPhone's host starts the setup. */
async function startOn(platform: "Android" | "iPhone"): Promise<SetupUser> {
  if (platform === "Android") return startSetup();
  const user = await startSetup({ platform, atOnce: true, answers: { vantrel_login: undefined } });
  await user.app.wait(5);
  orders.hostSends(user.world, { event: "Setup" });
  return user;
}

const lostLinks = {
  "Bluetooth goes off": (world: World) => orders.phoneIsSet(world, { what: "bluetooth", isOn: false }),
  "the phone is carried away": (world: World) => orders.phoneMoves(world, { inReach: false }),
};

const mishaps: Record<string, (user: SetupUser) => void> = {
  "Bluetooth drops": ({ world }) => orders.bluetoothDrops(world),
  "the parent restarts": ({ world }) => orders.nodeRestarts(world, { node: 1 }),
  "the child restarts": ({ world }) => orders.nodeRestarts(world, { node: 2 }),
  "the cloud fails": ({ world }) => forAWhile(world, 60, orders.cloudGoesDown, orders.cloudComesBack),
};

const steps = [
  "scanMachine:startScan",
  "setupMachine:getInternetConnectionStatus",
  "provisionMachine:getProvisionId",
  "provisionMachine:sendProvisionId",
  "provisionMachine:monitorProvision",
  "provisionMachine:reachRouter",
  "setupWifiMachine:setWifiSettings",
  "setupWifiMachine:saveAllSettings",
  "setupLocationMachine:getDevices",
  "setupLocationMachine:saveName",
  "setupMachine:setupChildren",
  "setupChildMachine:startServer",
  "setupChildMachine:monitorSetupStatus",
  "setupMachine:enableAutoUpdate",
];

/** The child matters only to the scan and to its own join, and no Bluetooth link is open between the two. */
const stepsOf = (mishap: string) =>
  steps.filter((step) => {
    if (mishap === "the child restarts") return /scanMachine|Child/.test(step);
    return mishap !== "Bluetooth drops" || !/reachRouter|setupWifi|setupLocation|AutoUpdate/.test(step);
  });

function whenEntering(user: SetupUser, step: string, task: () => void): void {
  const stop = user.app.sandbox.globalEvent.on("setupTransition", ({ id, currentState }) => {
    if (`${id}:${currentState}` !== step) return;
    stop();
    task();
  });
}

describe.each(Object.entries(mishaps))("%s", (name, mishap) => {
  test.each(stepsOf(name))(
    "in %s: the home is finished, and what setup says of the child is true",
    async (step) => {
      const user = await startSetup({ answers: retrying });
      whenEntering(user, step, () => mishap(user));
      await user.goTo(() => user.hasEntered("scanMachine:startScan"));
      const isBeforeAccount = steps.indexOf(step) < 2;
      // The internet check finds the cloud down, and setup goes on without an account.
      const isLocal = isBeforeAccount && name === "the cloud fails";
      // The sign-in has its own screen for failures.
      if (isBeforeAccount && !isLocal) await user.goTo("signUp").then(() => user.app.wait(60));
      await persevere(user, "personalize");
      const { validChildren } = await user.context();
      // The app restarts and signs in anew, which needs the cloud.
      await user.app.wait(60);
      await user.finish();

      expect(user.hasEntered(step)).toBe(true);
      expect(user.parent.networkName).toBe(newcomer.ssid);
      expect(user.world.cloud.networks).toHaveLength(isLocal ? 0 : 1);
      if (validChildren.length > 0) expect(user.parent.devices.nodes).toHaveLength(2);
      // A request that the mishap has cut off is logged too.
      expect(user.app.errors.filter((error) => !error.startsWith("ERRORHANDLER"))).toEqual([]);
    },
  );
});

test.each(steps.slice(steps.indexOf("setupWifiMachine:saveAllSettings")))(
  "without an account, a phone that is off the Wi-Fi for a minute from %s on finishes the home",
  async (step) => {
    const user = await startSetup({ answers: { ...retrying, ...withoutAccount } });
    const rejoin = ({ phone }: World) => phone.joinAsUser(user.parent.networkName);
    whenEntering(user, step, () => forAWhile(user.world, 60, orders.phoneLeavesWifi, rejoin));
    await persevere(user, "personalize");
    await user.finish();
    expect([user.hasEntered(step), user.parent.networkName]).toEqual([true, newcomer.ssid]);
    expect(user.app.errors).toEqual([]);
  },
);

test.each(["Android", "iPhone"] as const)(
  "%s: without an account, a phone that strays from the setup Wi-Fi goes on once it is back",
  async (platform) => {
    const user = await startOn(platform);
    Object.assign(user.answers, withoutAccount);
    await user.goTo("wifiSettings");
    orders.phoneStrays(user.world);
    await user.app.until("Router Disconnected");
    await user.app.wait(10);
    await user.app.seesNo("Router Disconnected");
    await user.goTo("successSetup");
  },
);

test("a node that refuses to open its setup Wi-Fi once is not taken for one out of reach", async () => {
  const user = await startSetup({ answers: withoutAccount });
  await user.goTo("tmpWifiSetup");
  orders.answer(user.world, { action: "/core/SetUnsecuredWiFiWarning", result: "_ErrorNotReady" });
  await user.goTo(() => user.screen === "routerPassword" || user.hasEntered("setupMachine:wifiSetupError"));
  expect(user.screen).toBe("routerPassword");
});

test("without an account, a phone that drops off with the Wi-Fi's answer is led onto it, past the cloud", async () => {
  const user = await startSetup({ answers: withoutAccount });
  await user.goTo("wifiSettings");
  orders.answer(user.world, { action: "/nodes/setup/SetSimpleWiFiSettings", cut: "answer" });
  await user.goTo("connectToNewWifi");
  expect(user.world.log.entries.filter(({ what }) => what === "POST /VREX/")).toEqual([]);
  await user.finish();
  expect(user.parent.networkName).toBe(newcomer.ssid);
});

test.each([
  { name: "with a typed Wi-Fi", forms: 1 },
  { name: "with the old router's", isUpgrade: true, forms: 0 },
  { name: "with a phone that loses it meanwhile", goneFor: 30, forms: 2 },
])("a busy node that keeps what it has taken ends as a parent without a warning, $name", async (one) => {
  const user = await startSetup({
    ...(one.isUpgrade && { scene: "newNodePluggedIn", signedIn: "cloud" }),
    answers: { askToUpgrade: "Yes" },
  });
  const { world, parent } = user;
  orders.cablesAre(world, { node: 1, count: 1 });
  parent.undoesTransactions = false;
  const [warning, simple, radios] = [
    "/core/SetUnsecuredWiFiWarning",
    "/nodes/setup/SetSimpleWiFiSettings",
    "/wirelessap/SetRadioSettings",
  ];
  for (const action of [warning, simple, radios])
    orders.answer(world, { action, result: "_ErrorNotReady", times: 3 });
  if (one.goneFor)
    whenEntering(user, "setupWifiMachine:retryAllSettings", () => orders.connectionIs(world, one));
  if (one.isUpgrade) await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("wifiCreated");
  expect(parent.networkName).toBe(one.isUpgrade ? "Harbour Home" : newcomer.ssid);
  expect(parent.settings.unsecuredWiFiWarning).toBe(false);
  expect(user.screens.filter((screen) => screen === "wifiSettings")).toHaveLength(one.forms);
});

test("a phone that was off the setup Wi-Fi when the new one was sent is led back to it, and saves again", async () => {
  const user = await startSetup({ answers: withoutAccount });
  const { app, world } = user;
  await user.goTo("wifiSettings");
  orders.phoneLeavesWifi(world);
  await answer(app, usualAnswers.wifiSettings);
  await app.until(() => user.screen === "connectToNewWifi", 300);
  await app.wait(2);
  await app.tap("Next");
  await app.until("connect to your node's setup Wi-Fi again", 300);
  orders.phoneJoinsSetupWifi(world);
  await app.wait(3);
  await app.tap("Next");
  await user.finish();
  expect(user.parent.networkName).toBe(newcomer.ssid);
});

test("a phone that does not rejoin is told the new Wi-Fi, and setup goes on when it is there", async () => {
  const user = await startSetup({ answers: withoutAccount });
  const { app, world } = user;
  await user.goTo("newNodeConnect");
  await app.wait(1.5);
  orders.phoneSwitchesWifi(world, { on: false });
  await user.goTo("connectToNewWifi");
  await app.sees(`Wi-Fi name: ${newcomer.ssid}`);
  await app.sees(`Wi-Fi password: ${newcomer.passphrase}`);

  await app.tap("Next");
  await app.until("Looks like you're not connected to your new Wi-Fi.", 300);
  orders.phoneSwitchesWifi(world, { on: true });
  await user.finish();
});

test.each([
  { mishap: { status: "invalid" }, choice: "Continue without an account", loginType: "local" },
  { mishap: { reachedAfter: 90 }, choice: "Continue on its Wi-Fi", loginType: "cloud" },
] as const)("a link that fails can be left by '$choice'", async ({ mishap, choice, loginType }) => {
  const user = await startSetup({ arrange: (world) => orders.provisionGoes(world, mishap) });
  await user.goTo(() => user.hasEntered("setupMachine:provisionError"));
  await user.app.tap(choice);
  await user.finish();
  expect(user.parent.networkName).toBe(newcomer.ssid);
  expect(user.app.sandbox.connectivity.getCredentials().loginType).toBe(loginType);
});

test.each([
  ["Bluetooth goes off", "Make sure Bluetooth is on."],
  ["the phone is carried away", "Keep your phone near the router you're setting up."],
] as const)(
  "a link to the account that fails because %s says so, and works afterwards",
  async (loss, advice) => {
    const user = await startSetup();
    await user.goTo("addPhoneNumber");
    lostLinks[loss](user.world);
    await user.goTo(() => user.hasEntered("setupMachine:provisionError"));
    await user.app.until(advice);
    orders.phoneIsSet(user.world, { what: "bluetooth", isOn: true });
    orders.phoneMoves(user.world, { inReach: true });
    await user.app.tap("Try Again");
    await user.goTo("wifiSettings");
  },
);

test("a child that fails twice is reported as failing, and no longer once it has joined", async () => {
  const fail = (world: World) => orders.joinGoes(world, { node: 2, failsIn: "Onboarding" });
  const user = await startSetup({ arrange: fail });
  const anotherBatch = async () => {
    await user.app.tap(/^(Add more nodes|Keep trying)$/);
    await user.goTo("moreNodes");
    await user.goTo("successSetup");
  };
  await user.goTo("successSetup");
  const context = await user.context();
  expect(context).toMatchObject({ erroredChildren: [{}], validChildren: [] });
  expect(context.hasFailedChildren).toBeFalsy();

  fail(user.world);
  await anotherBatch();
  expect(context).toMatchObject({ erroredChildren: [{}], hasFailedChildren: true });
  await anotherBatch();
  expect(context).toMatchObject({ erroredChildren: [], validChildren: [{}], hasFailedChildren: false });
  await anotherBatch();
  await user.app.sees("We didn't find any nodes.");
});

test.each([
  ["joins all the same, also if the parent has no radio", 8, false],
  ["is left to the parent's radio in the end", 60, true],
])("a node that is busy when it is asked for its model %s", async (_end, times, hasRadio) => {
  const user = await startSetup();
  for (const version of ["", "2"])
    user.parent.services.switch(`/nodes/bluetooth/Bluetooth${version}`, hasRadio);
  const busy = { action: "/nodes/setup/GetMACAddress", result: "_ErrorNotReady", times };
  whenEntering(user, "setupMachine:setupChildren", () => orders.answer(user.world, busy));
  await user.goTo("successSetup");
  expect((await user.context()).validChildren).toHaveLength(1);
});

test.each(["doneBooting", "searchNode", "checkConnection"])(
  "Bluetooth that is switched off on the screen %s is asked for, and no restart of the router",
  async (screen) => {
    const user = await startSetup({ answers: { turnOnBluetooth: "Turn on Bluetooth" } });
    await user.goTo(screen);
    orders.phoneIsSet(user.world, { what: "bluetooth", isOn: false });
    await user.goTo("signUp");
    expect(user.screens).not.toContain("restartRouter");
    expect(user.screens).not.toContain("nodeNotFound");
    expect(user.screens.filter((shown) => shown === "plugNode")).toHaveLength(1);
  },
);

test.each([
  { name: "the parent's radio finds it", hasRadio: true },
  { name: "it is asked for if the parent has no radio", hasRadio: false },
])("when Bluetooth was switched off before the search for a child, $name", async ({ hasRadio }) => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn: "local",
    arrange: ({ router }) => {
      for (const version of ["", "2"])
        router.services.switch(`/nodes/bluetooth/Bluetooth${version}`, hasRadio);
    },
    answers: { turnOnBluetooth: "Turn on Bluetooth" },
  });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("doneBooting");
  orders.phoneIsSet(user.world, { what: "bluetooth", isOn: false });
  await user.goTo("successSetup");
  expect(user.screens).not.toContain("restartRouter");
  expect(user.screens.includes("turnOnBluetooth")).toBe(!hasRadio);
  expect(user.world.router.devices.nodes).toHaveLength(3);
});

test.each([
  ["Android", "Bluetooth goes off", "setupMachine:setupChildren"],
  ["iPhone", "Bluetooth goes off", "setupMachine:setupChildren"],
  ["Android", "the phone is carried away", "setupMachine:setupChildren"],
  ["iPhone", "the phone is carried away", "setupMachine:setupChildren"],
  ["Android", "the phone is carried away", "setupChildMachine:btPin"],
  ["iPhone", "the phone is carried away", "setupChildMachine:btStartClient"],
] as const)("%s: when %s in %s, the child joins over the parent's radio", async (platform, loss, step) => {
  const user = await startOn(platform);
  whenEntering(user, step, () => lostLinks[loss](user.world));
  await user.goTo("successSetup");
  expect([user.hasEntered(step), (await user.context()).validChildren.length]).toEqual([true, 1]);
});

test("a node that is slow over the parent's radio is added", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { world } = user;
  orders.phoneIsSet(world, { what: "bluetooth", isOn: false });
  orders.nodeTakes(world, { read: 25 });
  for (const action of ["/nodes/setup/GetDeviceID", "/nodes/plyvo/GetSlaveSetupStatus"])
    orders.answer(world, { action, delay: 12_000, times: "always" });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("successSetup");
  expect((await user.context()).validChildren).toHaveLength(1);
});

test("a node is looked for by the phone and then by the parent, each time anew", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { app, world } = user;
  const isOutOfReach = {
    action: "/nodes/bluetooth/BTGetScanResult",
    result: "OK",
    output: { discovery: [] },
  };
  orders.phoneMoves(world, { inReach: false });
  orders.answer(world, isOutOfReach);
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("successSetup");
  await app.sees("We didn't find any nodes.");

  orders.answer(world, { ...isOutOfReach, times: "always" });
  orders.phoneMoves(world, { inReach: true });
  await app.tap("Add more nodes");
  await user.goTo("moreNodes");
  await user.goTo("successSetup");
  expect(world.router.devices.nodes).toHaveLength(3);

  world.staging.clear();
  orders.nodeIsUnpacked(world, { isPluggedIn: true });
  orders.phoneMoves(world, { inReach: false });
  user.answers["nodeLocation"] = [/Room/, "Next"];
  await app.tap("Add more nodes");
  await user.goTo("moreNodes");
  await user.goTo("successSetup");
  expect(world.router.devices.nodes).toHaveLength(4);
});

test("nobody has to restart a parent that refuses to look for a node, too", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  orders.nodeMoves(user.world, { inReach: false });
  const action = "/nodes/bluetooth/BTRequestScanUnconfigured";
  orders.answer(user.world, { action, result: "ErrorBTUnsupportedMode", times: "always" });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("successSetup");
  await user.app.sees("We didn't find any nodes.");
});

const refused = {
  join: { action: "/nodes/plyvo/StartPlyvoServer", result: "_ErrorUnexpected", times: 7 },
  search: { action: "/nodes/bluetooth/BTRequestScanUnconfigured", result: "_ErrorUnexpected", times: 4 },
} as const;

/** While a node is added, the screen asks for a restart of the router. */
async function askedForRestart(signedIn: "local" | "cloud", step: keyof typeof refused): Promise<SetupUser> {
  const user = await startSetup({ scene: ["slowToStart", "newNodePluggedIn"], signedIn });
  orders.phoneIsSet(user.world, { what: "bluetooth", isOn: step === "join" });
  orders.answer(user.world, refused[step]);
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("restartRouter");
  return user;
}

test.each([
  { signedIn: "local", step: "join" },
  { signedIn: "cloud", step: "join" },
  { signedIn: "local", step: "search" },
  { signedIn: "cloud", step: "search" },
] as const)("a node is added once the router has restarted, as was asked: %j", async ({ signedIn, step }) => {
  const user = await askedForRestart(signedIn, step);
  const { app, world } = user;
  orders.routerRestarts(world, { seconds: 100 });
  // Its Wi-Fi is back before it answers.
  world.clock.after(100_001, () => orders.routerFallsSilent(world));
  world.clock.after(120_000, () => orders.routerComesBack(world));
  await app.tap("I've done this");
  await user.goTo("successSetup");
  expect(user.world.router.devices.nodes).toHaveLength(3);
});

test.each(["local", "cloud"] as const)(
  "a router that stays off is waited for three minutes, signed in %s",
  async (signedIn) => {
    const user = await askedForRestart(signedIn, "join");
    const { app, world } = user;
    orders.routerRestarts(world, { seconds: 3600 });
    await app.tap("I've done this");
    await app.until("Waiting for router");
    let isOver = false;
    whenEntering(user, "setupMachine:setupChildren", () => (isOver = true));
    await app.wait(170);
    expect(isOver).toBe(false);
    await app.until(() => isOver, 11);
    await app.until("There was a problem adding child nodes.", 60);
  },
);

/** Does as the screen says, and leaves a node the time to start. */
const waitForLight = {
  doneBooting: async (user: User) => {
    await user.wait(60);
    await user.tap("Node light is solid");
  },
};

test("who restarts the new node is asked for its light, and not sent to check the wiring", async () => {
  const user = await startSetup({ answers: waitForLight });
  await user.goTo("doneBooting");
  orders.scanFails(user.world);
  await user.goTo("restartRouter");
  orders.nodeRestarts(user.world, { node: 1 });
  await user.app.tap("I've done this");
  await user.goTo("signUp");
  expect(user.screens).not.toContain("errorNoCables");
});

test("a further node that is plugged in only when it is its turn is looked for once it has started", async () => {
  const user = await startSetup({
    arrange: (world) => orders.nodeIsUnplugged(world, { node: 2 }),
    answers: { ...waitForLight, addNode: "Add a Node" },
  });
  whenEntering(user, "setupChildMachine:plugIn", () => orders.nodeIsPluggedIn(user.world, { node: 2 }));
  await user.goTo("successSetup");
  expect(user.parent.devices.nodes).toHaveLength(2);
});

test("after a restart for a node that joins by itself, people are led through its join again", async () => {
  const user = await startSetup({
    arrange: (world) => orders.nodeIsUnplugged(world, { node: 2 }),
    answers: { addNode: "Add a Node" },
  });
  await user.goTo("addNode");
  orders.nodeIsPluggedIn(user.world, { node: 2 });
  orders.answer(user.world, refused.join);
  await user.goTo("restartRouter");
  orders.nodeRestarts(user.world, { node: 1 });
  user.screens.length = 0;
  await user.app.tap("I've done this");
  await user.goTo("successSetup");
  expect(user.screens).toContain("plugNode");
  expect(user.parent.devices.nodes).toHaveLength(2);
});

test.each([
  { seconds: 30, policy: "AutomaticallyCheckAndInstall" },
  { seconds: 3600, policy: "Manual" },
])(
  "a phone that is off for $seconds s once the old router is unplugged: updates are $policy",
  async (one) => {
    const user = await startSetup({
      scene: ["newHomePluggedIn", "oldRouterRunsOn"],
      answers: { askToReplace: form({ "Wi-Fi Password": "rusty-anchor-1987" }, "Next") },
    });
    const { app, world, parent } = user;
    await user.goTo("disconnectOld");
    orders.scene(world, { name: "routerDies" });
    orders.connectionIs(world, { goneFor: one.seconds });
    await app.tap("Next");
    await app.until(() => user.hasEntered("setupMachine:powerTableGetProperties"), 41);
    expect(parent.settings.firmwareUpdate.updatePolicy).toBe(one.policy);
  },
);

test("a router that takes 6 s for each answer gets its updates switched on", async () => {
  const user = await startSetup();
  whenEntering(user, "setupMachine:enableAutoUpdate", () => (user.parent.timing.answer = 6000));
  await user.goTo("diagnostics");
  expect(user.parent.settings.firmwareUpdate.updatePolicy).toBe("AutomaticallyCheckAndInstall");
});

test.each([
  { name: "a new home", isNew: true },
  { name: "one more node", isNew: false },
])("the back key on the question for Bluetooth leads back to the search ($name)", async ({ isNew }) => {
  const user = await startSetup({
    ...(!isNew && { scene: "newNodePluggedIn", signedIn: "local" }),
    arrange: ({ router }) => {
      for (const version of ["", "2"]) router.services.switch(`/nodes/bluetooth/Bluetooth${version}`, false);
    },
  });
  if (!isNew) await user.startFromMenu(/^Add a node to/);
  await user.goTo("doneBooting");
  orders.phoneIsSet(user.world, { what: "bluetooth", isOn: false });
  await user.goTo("turnOnBluetooth");
  await user.app.back();
  await user.app.until(() => user.screen === "doneBooting", 2);
  orders.phoneIsSet(user.world, { what: "bluetooth", isOn: true });
  await user.goTo(isNew ? "signUp" : "nodeLocation");
  expect(user.screens).not.toContain("tmpWifiSetup");
});

test("a child is named although the router refuses its list of devices once", async () => {
  const user = await startSetup();
  const refusal = { action: "/devicelist/GetDevices", result: "_ErrorUnexpected" };
  await user.goTo(() => user.hasEntered("setupChildMachine:monitorSetupStatus"));
  whenEntering(user, "setupLocationMachine:getDevices", () => orders.answer(user.world, refusal));
  await user.goTo("successSetup");
  expect(user.screens.filter((screen) => screen === "nodeLocation")).toHaveLength(2);
});

test("a child that the parent lists some seconds late is named all the same", async () => {
  const user = await startSetup({ arrange: (world) => orders.joinGoes(world, { node: 2, listedAfter: 25 }) });
  await user.goTo("successSetup");
  expect(user.screens.filter((screen) => screen === "nodeLocation")).toHaveLength(2);
});

test.each([
  { name: "a new home", isNew: true },
  { name: "one more node", isNew: false },
])("a child is named once a phone that has lost the Wi-Fi is back ($name)", async ({ isNew }) => {
  const user = await startSetup(
    isNew ? { answers: withoutAccount } : { scene: "newNodePluggedIn", signedIn: "local" },
  );
  const { router } = isNew ? { router: user.parent } : user.world;
  if (!isNew) await user.startFromMenu(/^Add a node to/);
  await user.goTo(() => user.hasEntered("setupChildMachine:monitorSetupStatus"));
  const rejoin = ({ phone }: World) => phone.joinAsUser(router.networkName);
  whenEntering(user, "setupLocationMachine:getDevices", () =>
    forAWhile(user.world, 20, orders.phoneLeavesWifi, rejoin),
  );
  await user.goTo("connectToNewWifi");
  await user.app.sees(isNew ? `Wi-Fi name: ${newcomer.ssid}` : "You aren't connected to your router");
  await user.goTo("successSetup");
  expect(user.screens.filter((screen) => screen === "nodeLocation")).toHaveLength(isNew ? 2 : 1);
});

test.each(["the phone's", "the parent's"])(
  "the last child fails over %s radio: setup looks for no further node, and does not say that it found none",
  async (radio) => {
    const user = await startSetup({
      scene: "newNodePluggedIn",
      signedIn: "local",
      arrange(world) {
        orders.phoneIsSet(world, { what: "bluetooth", isOn: radio === "the phone's" });
        orders.joinGoes(world, { failsIn: "Onboarding" });
      },
    });
    await user.startFromMenu(/^Add a node to/);
    await user.goTo("successSetup");
    await user.app.sees("There was a problem adding child nodes.");
    await user.app.seesNo("We didn't find any nodes.");
    expect(user.screens).not.toContain("placementTip");

    await user.app.tap(/^(Add more nodes|Keep trying)$/);
    await user.goTo("moreNodes");
    await user.goTo("successSetup");
    expect(user.world.router.devices.nodes).toHaveLength(3);
  },
);

test("a phone that leaves the node's Wi-Fi gets the popup, which stays until it is back or quits", async () => {
  const user = await startSetup({ answers: withoutAccount });
  const { app, world, parent } = user;
  await user.goTo("wifiSettings");
  orders.phoneLeavesWifi(world);
  await app.until(`serial number ${parent.node.serialNumber}`);
  await app.tap("Okay, try it now");
  await app.until("Okay, try it now");

  orders.phoneJoinsSetupWifi(world);
  await app.until(() => app.all("[role=alertdialog]").length === 0);
  orders.phoneLeavesWifi(world);
  await app.until("Router Disconnected");
  await app.back();
  await app.until(() => app.restarts === 1);
  expect(app.stored()).not.toMatch(/resumeAt|setupSecrets/);
});

test("a phone that leaves the node's Wi-Fi while the welcome mail is read gets the popup too", async () => {
  const user = await startSetup({
    arrange: (world) => orders.userRefuses(world, { what: "bluetooth", forGood: true }),
    answers: { howToEnableBluetooth: "I would rather set up without Bluetooth" },
  });
  const { app, world, parent } = user;
  await user.goTo("addPhoneNumber");
  orders.phonePauses(world);
  orders.phoneLeavesWifi(world);
  await app.wait(20);
  orders.phoneResumes(world);
  await app.until(`serial number ${parent.node.serialNumber}`);
  orders.phoneJoinsSetupWifi(world);
  await app.until(() => app.all("[role=alertdialog]").length === 0);
  await user.goTo("wifiSettings");
  expect(user.hasEntered("setupMachine:provisionError")).toBe(false);

  // From here on the way leads through the cloud.
  orders.phoneLeavesWifi(world);
  await app.wait(30);
  await app.seesNo("Router Disconnected");
});

test("whoever adds a node and leaves the home's Wi-Fi is told its name", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("moreNodes");
  orders.phoneLeavesWifi(user.world);
  await user.app.until("Please reconnect to Harbour Home to continue setup.");
});

test("the back key never leaves the app, on any screen of the straight road", async () => {
  const user = await startSetup();
  const onClosed = vi.fn();
  user.world.phone.events.on("closed", onClosed);
  await user.goTo("cloudProvisioning");
  while (user.screen !== "personalize") {
    const { length } = user.screens;
    for (const _ of [1, 2, 3]) await user.app.back();
    await user.goTo(() => user.screens.length > length);
  }
  expect(onClosed).not.toHaveBeenCalled();
  await user.finish();
});

test.each([
  { where: "on the new Wi-Fi", joins: true },
  { where: "on mobile data", joins: false },
])(
  "a cloud that is down when setup ends leads to the dashboard once it is back, $where",
  async ({ joins }) => {
    const user = await startSetup();
    const { app, world } = user;
    await user.goTo("personalize");
    if (joins) world.phone.joinAsUser(user.parent.networkName);
    await app.wait(5);
    orders.cloudGoesDown(world);
    await user.goTo(() => app.restarts === 1);
    await app.until("cloud service is unavailable");
    await app.wait(600);
    orders.cloudComesBack(world);
    await app.wait(40);
    await app.sees(`${newcomer.ssid} is Online`);
    expect(document.body.textContent).not.toContain("cloud service is unavailable");
  },
);

test("the popup gives way to a step that leads the phone onto a Wi-Fi itself", async () => {
  const user = await startSetup({ answers: withoutAccount });
  const { app, world } = user;
  await user.goTo("nodeLocation");
  await app.wait(2);
  orders.answer(world, { action: "/devicelist/SetDeviceProperties", result: "_ErrorUnexpected", times: 1 });
  await answer(app, usualAnswers.nodeLocation);
  await app.until("The name was not saved");
  orders.answer(world, { action: "/devicelist/GetDevices", silent: true, times: 1 });
  await app.tap("OK");
  orders.phoneSwitchesWifi(world, { on: false });
  await app.until("Router Disconnected");
  await app.until(() => user.screen === "connectToNewWifi", 600);
  await app.wait(1);
  expect(app.all("[role=alertdialog]")).toEqual([]);
});

test.each([
  { platform: "Android", back: undefined },
  { platform: "iPhone", back: "Back" },
] as const)(
  "$platform: who cannot connect a cable gets back to the screen before the search",
  async ({ platform, back }) => {
    const user = await startOn(platform);
    orders.cablesAre(user.world, { node: 1, count: 0 });
    await user.goTo("errorNoCables");
    await (back ? user.app.tap(back) : user.app.back());
    await user.app.until(() => user.screen === "doneBooting", 3);
    orders.cablesAre(user.world, { node: 1, count: 1 });
    await user.goTo("signUp");
  },
);

test("a parent that an earlier setup has left, and whose cable is fine, is looked for until it is reset", async () => {
  const user = await startSetup({ answers: retrying });
  const { settings } = user.parent;
  settings.deviceMode = "Master";
  await user.goTo("nodeNotFound");
  expect(user.screens.filter((screen) => screen === "errorNoCables")).toHaveLength(1);
  await user.app.sees("Your router belongs to an existing network.");
  await answer(user.app, ["Show me how", "I've done this"]);
  settings.deviceMode = "Unconfigured";
  await user.finish();
  expect([user.parent.networkName, user.parent.devices.nodes.length]).toEqual([newcomer.ssid, 2]);
});

test.each(["Android", "iPhone"] as const)(
  "%s: setup goes on by itself when Bluetooth is switched on over the app, which does not pause it",
  async (platform) => {
    const user = await startOn(platform);
    orders.phoneIsSet(user.world, { what: "bluetooth", isOn: false });
    await user.goTo(() => user.hasEntered("setupMachine:turnOnBluetooth"));
    await user.app.wait(10);
    expect(user.screens).not.toContain("plugNode");
    orders.phoneIsSet(user.world, { what: "bluetooth", isOn: true });
    await user.app.until(() => user.screen === "plugNode", 5);
  },
);

test("an iPhone that keeps the app off the local network is told where to allow it", async () => {
  const user = await startOn("iPhone");
  const { app, world } = user;
  orders.userRefuses(world, { what: "bluetooth", forGood: true });
  user.answers["howToEnableBluetooth"] = "I would rather set up without Bluetooth";
  orders.phoneRoutes(world, { by: "vpn" });
  await user.goTo(() => app.all("[role=alertdialog]").length > 0);
  await app.sees("Connection not detected");
  await app.tap("turn on local network access");
  expect(world.log.entries.some(({ what }) => what === "NativeSettingsPlugin.open")).toBe(true);
  orders.phoneRoutes(world, { by: "wifi" });
  await app.tap("Back");
  await user.goTo("signUp");
});

test("a node that was part of another mesh is found after the reset that the help names", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { settings } = user.parent;
  settings.deviceMode = "Slave";
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("successSetup");
  await user.app.tap(/^We didn't find any nodes/);
  await user.app.sees(/^On the node you're currently setting up, press and hold the reset button/);
  settings.deviceMode = "Unconfigured";
  await answer(user.app, ["Back", "Add more nodes"]);
  await user.goTo("moveNodesBack");
  expect(user.world.router.devices.nodes).toHaveLength(3);
});

test.each(["Android", "iPhone"] as const)(
  "%s: a mesh router that is taken for an older one, by its model number, is set up as a mesh",
  async (platform) => {
    const user = await startOn(platform);
    user.parent.node.modelNumber = "RV7150";
    Object.assign(user.answers, {
      addNode: "Add a Node",
      startSetup: /^Non-Mesh Routers/,
      setupRvRouter: async () => {
        // The phone still gets its address on that Wi-Fi.
        user.world.clock.after(4000, () => orders.phoneJoinsSetupWifi(user.world));
        await user.app.tap("Find My Router");
      },
    });
    await user.goTo("personalize");
    expect([user.parent.networkName, user.parent.devices.nodes.length]).toEqual([newcomer.ssid, 2]);
  },
);

test("until the node is changed, the back key leads to the screen before", async () => {
  const user = await startSetup();
  for (const [screen, before] of Object.entries({
    startSetup: "vantrel_login",
    termsAndConditions: "startSetup",
    plugNode: "startSetup",
    connectModem: "plugNode",
    moreNodes: "connectModem",
    doneBooting: "moreNodes",
    signUp: "doneBooting",
  })) {
    await user.goTo(screen);
    await user.app.back();
    await user.app.until(() => user.screen === before, 5);
  }
  await user.goTo("signUp");
});
