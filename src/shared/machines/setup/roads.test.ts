import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { Router } from "../../../../simulator/router/router";
import { startSetup, typed } from "../../../../testing/setupUser";

const networksOf = ({ settings }: Router) =>
  new Set(
    settings.radios.radios.map(
      ({ settings }) => `${settings.ssid} ${settings.wpaPersonalSettings?.passphrase}`,
    ),
  );
const namesOf = ({ devices }: Router) =>
  devices.nodes.map(({ properties }) => properties.find(({ name }) => name === "userDeviceLocation")?.value);
const typedNetwork = new Set([`${typed.ssid} ${typed.passphrase}`]);

test("a new mesh of two, over Bluetooth and with an account", async () => {
  const user = await startSetup();
  await user.start("START");
  await user.goTo("personalize");
  expect(user.screens.join(" ")).toBe(
    [
      "startSetup grantPermissions termsAndConditions turnOnBluetooth plugNode connectModem moreNodes doneBooting",
      "searchNode checkConnection signUp login cloudProvisioning wifiSettings newNodeConnect wifiCreated",
      "configuringChildren nodeLocation configuringChildren nodeLocation successSetup moveNodesBack",
      "customizePowerTable diagnostics personalize",
    ].join(" "),
  );
  await user.finish();

  const { parent, world, app } = user;
  expect(networksOf(parent)).toEqual(typedNetwork);
  expect(namesOf(parent)).toEqual(["Hall", "Attic"]);
  expect(parent.settings.firmwareUpdate.updatePolicy).toBe("AutomaticallyCheckAndInstall");
  expect(world.cloud.networks).toMatchObject([{ networkId: parent.networkId, friendlyName: typed.ssid }]);
  expect(app.sandbox.connectivity.getCredentials()).toMatchObject({
    loginType: "cloud",
    networkId: parent.networkId,
  });
  expect(app.stored()).not.toMatch(/setupSecrets|originalCredentials|resumeAt/);
  expect(app.log.join()).not.toContain(typed.passphrase);
  expect(app.errors).toEqual([]);
});

test("without an account, by the router's password", async () => {
  const user = await startSetup({ answers: { login: "ADMINLOGIN" } });
  await user.start("START");
  await user.finish();

  expect(networksOf(user.parent)).toEqual(typedNetwork);
  expect(namesOf(user.parent)).toEqual(["Hall", "Attic"]);
  expect(user.world.cloud.networks).toEqual([]);
  expect(user.app.sandbox.connectivity.getCredentials()).toMatchObject({
    loginType: "local",
    adminPassword: typed.adminPassword,
  });
});

test("without Bluetooth: the parent over its setup Wi-Fi, the child by the parent's radio", async () => {
  const user = await startSetup({
    arrange: (world) => orders.userRefuses(world, { what: "bluetooth", forGood: true }),
    answers: { howToEnableBluetooth: "WITHOUTBLUETOOTH", addNode: "SETUPCHILD" },
  });
  await user.start("START");
  await user.finish();

  expect(networksOf(user.parent)).toEqual(typedNetwork);
  expect(namesOf(user.parent)).toEqual(["Hall", "Attic"]);
  expect(user.world.cloud.networks).toHaveLength(1);
});

test("a phone that is on the setup Wi-Fi already is asked neither to plug in nor to replace that Wi-Fi", async () => {
  const user = await startSetup({ arrange: (world) => orders.phoneJoinsSetupWifi(world) });
  await user.start("START");
  await user.goTo("successSetup");
  for (const screen of ["plugNode", "searchNode", "tmpWifiSetup", "askToReplace"])
    expect(user.screens).not.toContain(screen);
  expect(networksOf(user.parent)).toEqual(typedNetwork);
});

test.each([
  { signedIn: "local", radio: "the phone's" },
  { signedIn: "cloud", radio: "the phone's" },
  { signedIn: "local", radio: "the parent's" },
  { signedIn: "cloud", radio: "the parent's" },
] as const)("a child from the menu, signed in $signedIn, by $radio radio", async ({ signedIn, radio }) => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn,
    arrange: (world) => orders.phoneIsSet(world, { what: "bluetooth", isOn: radio === "the phone's" }),
  });
  await user.start("CHILD", { fromDashboard: true });
  await user.goTo("moveNodesBack");
  expect(user.machine.context.validChildren).toMatchObject([{ modelNumber: "QX300" }]);
  user.answers["diagnostics"] = undefined;
  await user.finish();

  expect(namesOf(user.world.router)).toEqual(["Living room", "Office", "Hall"]);
  expect(user.app.sandbox.connectivity.getCredentials().loginType).toBe(signedIn);
});

test("an upgrade takes over the old Wi-Fi and guest network, and removes the old network from the account", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn: "cloud",
    answers: { askToUpgrade: "YES", removeOld: "YES" },
  });
  const { world, parent } = user;
  const old = structuredClone(world.router.settings);
  orders.cablesAre(world, { node: 1, count: 1 });
  await user.start("START", { upgradeNetwork: true });
  await user.goTo("diagnostics");

  expect(networksOf(parent)).toEqual(new Set(["Harbour Home sail-away-2026"]));
  expect(parent.settings.guestNetwork.radios[0]?.guestSSID).toBe(old.guestNetwork.radios[0]?.guestSSID);
  expect(world.cloud.networks).toMatchObject([{ networkId: parent.networkId, friendlyName: "Harbour Home" }]);
  expect(world.phone.secrets.has("wifi")).toBe(false);
});

test("an upgrade that is left by the back key gives the sign-in back, and the next setup is no upgrade", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { app, world } = user;
  await user.start("START", { upgradeNetwork: true });
  await user.goTo("plugNode");
  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBeUndefined();
  await app.back();

  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBe(world.router.account.password);
  expect(app.sandbox.connectivity.isSetup).toBe(false);
  await user.start("START");
  expect(user.screen).toBe("startSetup");
});

test("behind a mesh, somebody who is not signed in must leave its Wi-Fi first", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    answers: { needsToLogin: "DISCONNECTCONFIGURED" },
  });
  await user.start("START");
  await user.goTo("disconnectConfigured");
  await user.send("DISCOVER");
  await user.app.wait(30);
  expect(user.machine.service.currentState).toBe("disconnectConfigured");

  orders.phoneLeavesWifi(user.world);
  await user.send("DISCOVER");
  await user.goTo("plugNode");
});

test("a node that can only be a child leads through the wiring and back to the scan", async () => {
  const user = await startSetup({
    arrange: (world) => {
      for (const node of [1, 2]) orders.nodeIsUnplugged(world, { node });
      orders.nodeIsUnpacked(world, { modeLimitation: 4, isPluggedIn: true }).router.isCablePlugged = true;
    },
    answers: {
      chooseRouterType: "NIMBRA",
      chooseSetup: "SINGLE",
      placeInTheOpen: "NEXT",
      avoidHiding: "NEXT",
    },
  });
  await user.start("START");
  await user.goTo("setupMasterFirst");
  orders.cablesAre(user.world, { node: 3, count: 0 });
  orders.nodeIsPluggedIn(user.world, { node: 1 });
  await user.app.wait(60);
  await user.send("WIRING");
  await user.goTo("signUp");
  expect(user.machine.context.parent?.serialNumber).toBe(user.parent.node.serialNumber);
});

test("a node of the other line is not joined, and the screen learns which models would fit", async () => {
  const user = await startSetup({
    arrange: (world) => orders.nodeIsUnpacked(world, { modelNumber: "TR410", isPluggedIn: true }),
  });
  await user.start("START");
  await user.goTo("successSetup");
  await user.send("UNSUPPORTEDCHILDREN");
  const { validChildren, unsupportedChildren, compatibleNodes } = user.machine.context;
  expect([validChildren, unsupportedChildren]).toMatchObject([
    [{ modelNumber: "QX300" }],
    [{ modelNumber: "TR410" }],
  ]);
  expect(compatibleNodes).toContainEqual({ modelNumber: "QX300" });
  expect(user.world.newNodes[2]?.isUnconfigured).toBe(true);
});
