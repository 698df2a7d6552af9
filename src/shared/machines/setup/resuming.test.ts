import { describe, expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import { type SetupUser, startSetup, withoutAccount } from "../../../../testing/setupUser";
import { newcomer } from "../../../../testing/throughSetup";

async function closeIn(user: SetupUser, step: string): Promise<void> {
  await user.goTo(() => user.hasEntered(step));
  await user.reopen();
}

const afterWifi = [
  "setupMachine:enterWifiSettings",
  "setupWifiMachine:saveAllSettings",
  "setupMachine:setupWifiComplete",
  "setupLocationMachine:setLocation",
  "setupMachine:setupChildren",
  "setupChildMachine:monitorSetupStatus",
  "setupMachine:success",
  "setupMachine:moveNodesBack",
  "setupMachine:powerTableSetup",
  "setupMachine:welcome",
  "setupMachine:setupComplete",
];

describe.each([
  {
    road: "with an account",
    answers: {},
    steps: ["provisionMachine:monitorProvision", "provisionMachine:routerReached", ...afterWifi],
  },
  { road: "without an account", answers: withoutAccount, steps: afterWifi },
])("$road", ({ answers, steps }) => {
  test.each(steps)("an app that is closed in %s offers to resume, and the home is finished", async (step) => {
    const user = await startSetup({ answers });
    await closeIn(user, step);
    expect(user.screen).toBe("resumeSetup");
    const { passphrase, adminPassword, password } = newcomer;
    for (const secret of [passphrase, adminPassword, password, user.world.newNodes[1]?.pin]) {
      expect(JSON.stringify({ ...localStorage })).not.toContain(secret);
    }

    orders.tokensExpire(user.world);
    await user.app.wait(60);
    await user.finish();
    expect(user.parent.networkName).toBe(newcomer.ssid);
    expect(user.parent.devices.nodes).toHaveLength(2);
    expect(user.app.errors).toEqual([]);
  });
});

test.each([
  "setupMachine:startSetup",
  "permissionsMachine:requestLocationMessage",
  "setupMachine:setEula",
  "setupMachine:plugIn",
  "setupMachine:connectToModem",
  "setupMachine:moreNodes",
  "setupMachine:doneBooting",
  "setupMachine:getInternetConnectionStatus",
  "setupMachine:createAccount",
  "setupMachine:addPhoneNumber",
])("an app that is closed in %s starts cleanly, and the home is finished", async (step) => {
  const user = await startSetup();
  await closeIn(user, step);
  expect(user.screen).toBe("vantrel_login");
  if (user.world.cloud.accounts.has(newcomer.username)) user.answers["signUp"] = "Log in";
  await user.finish();
  expect(user.parent.devices.nodes).toHaveLength(2);
});

test("who does not want to resume is not asked again, and nothing of the setup stays", async () => {
  const user = await startSetup();
  await closeIn(user, "setupLocationMachine:setLocation");
  await user.app.tap("I don't want to continue setup");
  await user.app.tap("Quit setup");
  await user.app.until(() => user.app.restarts === 2);
  await user.app.until("Log in");
  expect(user.app.stored()).not.toMatch(new RegExp(`resumeAt|${newcomer.passphrase}`));
});

test("a saved setup of the wrong shape is dropped", async () => {
  const user = await startSetup();
  localStorage.setItem("setup", '{"resumeAt":7}');
  await user.reopen();
  await user.app.tap("Complete setup");
  await user.app.until(() => user.app.restarts === 2);
  await user.app.until("Log in");
  expect(localStorage.getItem("setup")).toBeNull();
});

test("a key store that does not answer loses no setup", async () => {
  const user = await startSetup();
  await closeIn(user, "setupLocationMachine:setLocation");
  orders.plugin(user.world, { service: "SecureStorePlugin", fault: "silent" });
  await user.app.tap("Complete setup");
  await user.app.until(() => user.app.all("[aria-busy=true]").length === 0);
  orders.plugin(user.world, { service: "SecureStorePlugin" });
  await user.finish();
});

test("an iPhone's host starts the setup, and hears that it is resumed and complete", async () => {
  const user = await startSetup({ platform: "iPhone", atOnce: true, answers: { vantrel_login: undefined } });
  const { app, world } = user;
  const launch = async () => {
    await app.wait(5);
    orders.hostSends(world, { event: "Setup" });
  };
  await launch();
  await user.goTo("nodeLocation");
  await user.reopen();
  await launch();
  await user.goTo(() => app.restarts === 2);

  expect(user.parent.devices.nodes).toHaveLength(2);
  for (const message of ["hideSetupSpinner", "setupResumed", "setupCompleted"]) {
    expect(JSON.stringify(world.log.entries)).toContain(message);
  }
});

test("a child that has failed stays in the saved setup while the next one joins", async () => {
  const user = await startSetup({
    arrange: (world) => {
      orders.nodeIsUnpacked(world, { isPluggedIn: true });
      for (const node of [2, 3]) orders.joinGoes(world, { node, failsIn: "Onboarding" });
    },
  });
  const joins = () => user.app.log.filter((line) => line.endsWith("setupChildMachine:startServer")).length;
  await user.goTo(() => joins() === 2);
  expect(JSON.parse(localStorage.getItem("setup") ?? "{}").erroredChildren).toHaveLength(1);
});

test("a refusal to send diagnostics is still one in the resumed setup", async () => {
  const user = await startSetup();
  const consent = () => user.app.all("input[type=checkbox]")[0] as HTMLInputElement;
  await user.goTo("diagnostics");
  await user.app.wait(2);
  consent().click();
  await closeIn(user, "setupMachine:setupComplete");
  await user.goTo("diagnostics");
  await user.app.wait(2);
  expect(consent().checked).toBe(false);
});

test("adding a node is not resumed while the router is out of reach, and the user is told so", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "cloud" });
  await user.startFromMenu(/^Add a node to/);
  await closeIn(user, "setupChildMachine:monitorSetupStatus");
  orders.phoneLeavesWifi(user.world);
  orders.cloudGoesDown(user.world);
  await user.app.tap("Complete setup");
  await user.app.until("We can't reach your router", 300);
  orders.cloudComesBack(user.world);
  await user.app.tap("OK");
  await user.finish();
  expect(user.world.router.devices.nodes).toHaveLength(3);
});

test.each([
  { step: "setupChildMachine:monitorSetupStatus", times: 1 },
  { step: "setupLocationMachine:setLocation", times: 2 },
])("a child that was interrupted in $step gets its name, and the next one joins", async ({ step, times }) => {
  const user = await startSetup({
    arrange: (world) => orders.nodeIsUnpacked(world, { isPluggedIn: true }),
    answers: { nodeLocation: [/^(Living Room|Office|Kitchen)$/, "Next"] },
  });
  await user.goTo(() => user.app.log.filter((line) => line.endsWith(step)).length === times);
  await user.reopen();
  await user.finish();
  const isNamed = user.parent.devices.nodes.map(({ properties }) =>
    properties.some(({ name }) => name === "userDeviceLocation"),
  );
  expect(isNamed).toEqual([true, true, true]);
});

test("an iPhone's host hears at its sign-in that a setup waits, and that the user has quit it", async () => {
  const user = await startSetup({
    platform: "iPhone",
    scene: "newNodePluggedIn",
    signedIn: "local",
    atOnce: true,
  });
  const { app, world } = user;
  const hasHeard = (status: string) =>
    world.log.entries.some((entry) => entry.to === "host" && JSON.stringify(entry).includes(`"${status}"`));
  await app.wait(10);
  await app.open("vantrel_add_devices");
  await app.tap(/^Add a node to/);
  await user.goTo(() => user.hasEntered("setupChildMachine:monitorSetupStatus"));
  expect(hasHeard("resumeSetup")).toBe(false);
  await user.reopen();
  await app.until(() => hasHeard("resumeSetup"));
  await app.tap("I don't want to continue setup");
  await app.tap("Quit setup");
  await app.until(() => hasHeard("cancelSetupResume"));
  expect(app.stored()).not.toMatch(/resumeAt|setupSecrets/);
});

test("a change of network does not put the dashboard over the offer to resume", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { app, world } = user;
  await user.startFromMenu(/^Add a node to/);
  await closeIn(user, "setupLocationMachine:setLocation");
  await app.wait(30);
  orders.phoneLeavesWifi(world);
  await app.wait(30);
  world.phone.joinAsUser(world.router.networkName);
  await app.wait(30);
  expect(user.screen).toBe("resumeSetup");
  await user.goTo("nodeLocation");
  await user.finish();
});

test.each([
  { signedIn: "local", scene: ["plainRouter", "newNodePluggedIn"] },
  { signedIn: "cloud", scene: ["newNodePluggedIn"] },
] as const)(
  "an app that is closed on the Wi-Fi of the node that replaces a router (signed in $signedIn) opens its setup",
  async ({ signedIn, scene }) => {
    const user = await startSetup({
      scene: [...scene],
      signedIn,
      isIdle: true,
      arrange: (world) => orders.phoneIsSet(world, { what: "bluetooth", status: "denied_always" }),
      answers: { howToEnableBluetooth: "I would rather set up without Bluetooth" },
    });
    user.parent.isCablePlugged = true;
    await user.startFromMenu(/^Replace Vantrel router/);
    await user.goTo("tmpWifiSetup");
    orders.phoneJoinsSetupWifi(user.world);
    await user.reopen();
    await user.app.wait(60);
    expect(user.screen).toBe("startSetup");
    await user.finish();
    expect(user.parent.networkName).toBe(newcomer.ssid);
  },
);
