/*
 * Walks a simulated user through whole setups of a mesh router and checks what remains in the
 * router, the cloud, the phone and the app. Except for the timed run, which starts the app
 * directly, the tests get from startSetup one user that holds the app, the world and the parent
 * being set up. The arrange callback and the orders change the world, while answers, keyed by
 * screen name, say how a screen is replied to. goTo walks to a screen or condition and finish
 * walks to the end, so an order between two walks acts at that point of the setup.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { Router } from "../../../../simulator/router/router";
import { lastCode } from "../../../../testing/account";
import { funnelOf } from "../../../../testing/runMachine";
import { type SetupUser, startSetup, withoutAccount } from "../../../../testing/setupUser";
import { startApp } from "../../../../testing/startApp";
import {
  answer,
  goThroughSetup,
  joinSetupWifi,
  newcomer,
  usualAnswers,
} from "../../../../testing/throughSetup";
import type { User } from "../../../../testing/user";

/**
 * Joins name and password for each radio and lets the Set merge equal pairs. Comparing the result
 * with a set of one pair therefore proves that all radios agree: one deviating band would add a
 * second entry, and a band without a passphrase would show up as "name undefined".
 */
const networksOf = ({ settings }: Router) =>
  new Set(
    settings.radios.radios.map(
      ({ settings }) => `${settings.ssid} ${settings.wpaPersonalSettings?.passphrase}`,
    ),
  );
/**
 * Keeps the order of the device list, so the expectations fix which node has which name and also
 * how many nodes there are. A node without a userDeviceLocation property counts as undefined
 * instead of being dropped.
 */
const namesOf = ({ devices }: Router) =>
  devices.nodes.map(({ properties }) => properties.find(({ name }) => name === "userDeviceLocation")?.value);
/**
 * A single entry, because the name and password that the newcomer types must end up on all the
 * radios.
 */
const typedNetwork = new Set([`${newcomer.ssid} ${newcomer.passphrase}`]);

test("a new mesh of two, over Bluetooth and with an account", async () => {
  const user = await startSetup();
  await user.finish();

  const { parent, world, app } = user;
  expect(networksOf(parent)).toEqual(typedNetwork);
  expect(namesOf(parent)).toEqual(["Living Room", "Office"]);
  expect(parent.settings.firmwareUpdate.updatePolicy).toBe("AutomaticallyCheckAndInstall");
  // toMatchObject ignores further fields but compares the length of an array, so this also proves
  // that the cloud has exactly one network.
  expect(world.cloud.networks).toMatchObject([{ networkId: parent.networkId, friendlyName: newcomer.ssid }]);
  expect(app.sandbox.connectivity.getCredentials()).toMatchObject({
    loginType: "cloud",
    networkId: parent.networkId,
  });
  // What a setup keeps for its own use must be gone from the app's storage once it is finished,
  // the secrets above all.
  expect(app.stored()).not.toMatch(/setupSecrets|originalCredentials|resumeAt/);
  // Looks at the last entry of the funnel, so an event reported after the finish would fail here.
  expect(funnelOf(app).at(-1)).toBe("Setup: FinishTimer");
  // The log is joined into one string, so the password is found even in the middle of a longer
  // entry.
  expect(app.log.join()).not.toContain(newcomer.passphrase);
  expect(app.errors).toEqual([]);
});

test("a new home can be set up by hand in some three minutes, with five seconds for each screen", async () => {
  const app = await startApp({ scene: "newHome" });
  const start = Date.now();
  // The pause counts towards the measured time: at five seconds a screen, forty screens alone
  // would use up the 200 seconds allowed below.
  await goThroughSetup(app, { onEach: () => app.wait(5) });
  await app.until(() => document.querySelector(".homescreen.live"));
  // Date.now() counts milliseconds, hence the division. The limit of 200 seconds is three minutes
  // and twenty seconds.
  expect((Date.now() - start) / 1000).toBeLessThan(200);
});

test("with an existing account and its code", async () => {
  const user = await startSetup({
    arrange: (world) => orders.accountWantsCode(world, { methods: ["email"] }),
    answers: { signUp: "Log in" },
  });
  const { app, world, parent } = user;
  // The walk stops at a condition here, not at a screen: there has to be a message to the mailbox
  // before lastCode can read a code from it.
  await user.goTo(() => world.log.entries.some(({ to }) => to === "mailbox"));
  await app.type("One-time verification code", lastCode(world));
  await app.tap("Continue");
  await user.finish();

  expect([networksOf(parent), namesOf(parent)]).toEqual([typedNetwork, ["Living Room", "Office"]]);
  expect(world.cloud.networks).toMatchObject([
    { networkId: parent.networkId, owner: { username: "owner@example.com" } },
  ]);
  expect(app.errors).toEqual([]);
});

test("on an iPhone, whose host starts the setup and is told the router's password", async () => {
  // The undefined stands after the spread, so it overrides an answer for vantrel_login that
  // withoutAccount may bring along.
  const answers = { ...withoutAccount, vantrel_login: undefined };
  const user = await startSetup({ platform: "iPhone", atOnce: true, answers });
  const { app, world, parent } = user;
  await app.wait(5);
  // On this platform the setup begins with an event from the host, so it is sent by hand after the
  // app has had five seconds to start.
  orders.hostSends(world, { event: "Setup" });
  // The walk ends with a restart of the app, and the home screen of the local login is awaited
  // only after it.
  await user.goTo(() => app.restarts === 1);
  await app.until(() => document.querySelector(".local-login .homescreen"));

  expect([networksOf(parent), namesOf(parent)]).toEqual([typedNetwork, ["Living Room", "Office"]]);
  expect(world.phone.secrets.get("usercredentials")).toContain(newcomer.adminPassword);
  // The entries are turned into one text, so both messages are found however deep they are nested
  // in what the host was sent.
  const heard = JSON.stringify(world.log.entries.filter(({ to }) => to === "host"));
  for (const message of ["adminPassword", "setupCompleted"]) expect(heard).toContain(message);
  expect(app.errors).toEqual([]);
});

test("without an account, by the router's password", async () => {
  const user = await startSetup({ answers: withoutAccount });
  await user.finish();

  expect(networksOf(user.parent)).toEqual(typedNetwork);
  expect(namesOf(user.parent)).toEqual(["Living Room", "Office"]);
  // The counterpart of the account road: a setup by password leaves no network in the cloud.
  expect(user.world.cloud.networks).toEqual([]);
  expect(user.app.sandbox.connectivity.getCredentials()).toMatchObject({
    loginType: "local",
    adminPassword: newcomer.adminPassword,
  });
});

test("without Bluetooth: the parent over its setup Wi-Fi, the child by the parent's radio", async () => {
  const user = await startSetup({
    arrange: (world) => orders.userRefuses(world, { what: "bluetooth", forGood: true }),
    answers: { howToEnableBluetooth: "I would rather set up without Bluetooth", addNode: "Add a Node" },
  });
  await user.finish();

  expect(networksOf(user.parent)).toEqual(typedNetwork);
  expect(namesOf(user.parent)).toEqual(["Living Room", "Office"]);
  expect(user.world.cloud.networks).toHaveLength(1);
});

test("a phone that is on the setup Wi-Fi already is asked neither to plug in nor to replace that Wi-Fi", async () => {
  const user = await startSetup({ arrange: (world) => orders.phoneJoinsSetupWifi(world) });
  await user.goTo("successSetup");
  // Looks back over the screens that were passed, which says something only because the walk has
  // already got as far as successSetup.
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
    // The title's radio decides this switch: for "the parent's" the phone's Bluetooth is off, so
    // the child can only be reached through the parent.
    arrange: (world) => orders.phoneIsSet(world, { what: "bluetooth", isOn: radio === "the phone's" }),
  });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("moveNodesBack");
  // The context is read in mid-setup, while the child that was found is still listed in it.
  expect((await user.context()).validChildren).toMatchObject([{ modelNumber: "QX300" }]);
  // Answers can be changed between two walks. From here on the diagnostics screen has no prepared
  // answer.
  user.answers["diagnostics"] = undefined;
  await user.finish();

  // The first and last names differ in one capital letter: "Living room" belongs to the home
  // already, and "Living Room" is the name given to the new child, which is added at the end.
  expect(namesOf(user.world.router)).toEqual(["Living room", "Office", "Living Room"]);
  expect(user.app.sandbox.connectivity.getCredentials().loginType).toBe(signedIn);
});

test("two new nodes that have cables join a home, and are not taken for parents", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn: "local",
    arrange(world) {
      // Unpacking comes before the cables, since it adds the second new node, which the loop then
      // addresses as node 2.
      orders.nodeIsUnpacked(world, { isPluggedIn: true });
      for (const node of [1, 2]) orders.cablesAre(world, { node, count: 1 });
      world.clock.advance(60_000);
    },
    answers: { nodeLocation: [/Room/, "Next"] },
  });
  await user.startFromMenu(/^Add a node to/);
  await user.goTo("successSetup");
  // The home has two nodes at the start, and both new ones have joined it: 2 + 2 = 4.
  expect(user.world.router.devices.nodes).toHaveLength(4);
});

// The first column only completes the title. The second is called as leaveOld in the middle of the
// setup, and for the router that is left on it does nothing.
test.each([
  ["is unplugged", orders.phoneLeavesWifi],
  ["is left on", () => {}],
])(
  "an upgrade takes over the old Wi-Fi and guest network, and removes the old network, whose router %s",
  async (_, leaveOld) => {
    const user = await startSetup({
      scene: "newNodePluggedIn",
      signedIn: "cloud",
      answers: { askToUpgrade: "Yes", removeOld: "Remove from my account" },
    });
    const { world, parent } = user;
    // A deep copy from before the upgrade, so that the comparison below uses the old values even
    // if the old router's settings change on the way.
    const old = structuredClone(world.router.settings);
    orders.cablesAre(world, { node: 1, count: 1 });
    await user.startFromMenu(/^Replace Vantrel router/);
    await user.goTo("wifiCreated");
    // By the time the new Wi-Fi exists, the phone must no longer keep the old one among its
    // secrets.
    expect(world.phone.secrets.has("wifi")).toBe(false);
    await user.goTo("disconnectOld");
    // Has to happen while the walk is halted at disconnectOld, because finish goes on from there
    // with the old router either gone or still running.
    leaveOld(world);
    await user.finish();

    expect(networksOf(parent)).toEqual(new Set(["Harbour Home sail-away-2026"]));
    expect(parent.settings.guestNetwork.radios[0]?.guestSSID).toBe(old.guestNetwork.radios[0]?.guestSSID);
    // Its radios are on, but it is off as a whole.
    expect(parent.settings.guestNetwork.isGuestNetworkEnabled).toBe(false);
    // One entry in the list means two things: the new network took over the old name, and the old
    // network has left the account.
    expect(world.cloud.networks).toMatchObject([
      { networkId: parent.networkId, friendlyName: "Harbour Home" },
    ]);
  },
);

test("an upgrade does not offer to take over an open network, whose devices know no password", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn: "cloud",
    arrange: ({ router }) => {
      // Only the security changes, and the passphrase stays in the settings. The app must
      // therefore go by the security and not by whether it finds a password.
      for (const { settings } of router.settings.radios.radios) settings.security = "None";
    },
    answers: { askToUpgrade: "Yes" },
  });
  orders.cablesAre(user.world, { node: 1, count: 1 });
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("wifiCreated");
  // The "Yes" prepared for askToUpgrade would take the old network over if the screen came up, so
  // the typed network below confirms that it did not.
  expect(user.screens).not.toContain("askToUpgrade");
  expect(networksOf(user.parent)).toEqual(typedNetwork);
});

test("an upgrade leaves out a guest network with a sign-in page: the new router would open it with the factory's password", async () => {
  const user = await startSetup({
    scene: ["plainRouter", "newNodePluggedIn"],
    signedIn: "cloud",
    arrange({ router: { settings } }) {
      // Takes the WPA passphrase out of each guest radio and puts a guestPassword in its place;
      // the other fields are copied unchanged.
      const radios = settings.guestNetwork.radios.map(({ guestWPAPassphrase: _none, ...radio }) => ({
        ...radio,
        guestPassword: "welcome",
      }));
      // Changes the router's own object in place. The guest network is switched on here, so that
      // finding it off on the new router cannot simply be a copy of the old state.
      Object.assign(settings.guestNetwork, { isGuestNetworkEnabled: true, maxSimultaneousGuests: 5, radios });
    },
    answers: { askToUpgrade: "Yes" },
  });
  orders.cablesAre(user.world, { node: 1, count: 1 });
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("wifiCreated");
  // The main network is taken over all the same; only the guest network is left behind.
  expect(networksOf(user.parent)).toEqual(new Set(["Harbour Home sail-away-2026"]));
  expect(user.parent.settings.guestNetwork.isGuestNetworkEnabled).toBe(false);
});

test("an upgrade gives the band of a radio that was off and open the password of the others", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    signedIn: "cloud",
    arrange: ({ router }) => {
      const radio = router.settings.radios.radios[0]?.settings ?? {};
      // The first radio now has no passphrase at all. Copied as it is, that band would read
      // "Harbour Home undefined" and add a second entry to the set expected below.
      Object.assign(radio, { isEnabled: false, security: "None", wpaPersonalSettings: undefined });
    },
    answers: { askToUpgrade: "Yes" },
  });
  orders.cablesAre(user.world, { node: 1, count: 1 });
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("wifiCreated");
  expect(networksOf(user.parent)).toEqual(new Set(["Harbour Home sail-away-2026"]));
});

test("an upgrade of another home that is offline removes that home's network, not the one of the sign-in", async () => {
  const user = await startSetup({
    scene: ["newNodePluggedIn", "twoHomes"],
    signedIn: "cloud",
    screen: "vantrel_login/networkSelect",
    answers: { askToUpgrade: "No, create new Wi-Fi settings", removeOld: "Remove from my account" },
  });
  const { app, world, parent } = user;
  await app.until("Summer House");
  await app.tap(/Summer House/);
  // Waits for the offline notice of the chosen home before the replacement is tapped, as the test
  // is about a home that cannot be reached.
  await app.until("Summer House has no internet connection");
  orders.cablesAre(world, { node: 1, count: 1 });
  await app.tap(/^Replace Vantrel router/);
  await user.goTo("disconnectOld");
  const networks = world.cloud.networks.map(({ networkId }) => networkId);
  // The signed-in home keeps its place, Summer House is gone and the new network comes last;
  // toEqual checks the order too.
  expect(networks).toEqual(["harbour-home-1", parent.networkId]);
});

test("a new phone, which has seen no dashboard yet, offers to remove the dead router that it replaces", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    arrange: (world) => {
      // A restart of infinite length never ends, which makes the router dead for the whole test.
      world.router.restart(Number.POSITIVE_INFINITY);
      orders.cablesAre(world, { node: 1, count: 1 });
    },
    answers: { removeOld: "Remove from my account" },
  });
  const { app, world, parent } = user;
  // Opens the login page directly, so the app gets from the sign-in to the replacement without a
  // dashboard of the old router.
  await app.open("vantrel_login/login2", { loginType: "cloud" });
  await usualAnswers.login(app);
  await app.tap("Replace Vantrel router/nodes");
  await user.goTo("disconnectOld");
  expect(world.cloud.networks.map(({ networkId }) => networkId)).toEqual([parent.networkId]);
});

test("an upgrade offers to remove no network of an earlier sign-in: it may be that of another home", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "cloud" });
  const { app, world } = user;
  await app.wait(5);
  // The promise is dropped on purpose of the next step: the restart that follows the log-out is
  // what shows that it has worked.
  void app.sandbox.connectivity.logout();
  await app.until(() => app.restarts === 1);
  await app.tap("Log in");
  await app.tap("Router Password");
  // The second sign-in is a local one, with the router's password, whereas the first was to the
  // cloud.
  await app.type("Router Password", world.router.account.password);
  await app.tap("Log in");
  await app.until("is Online");
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("plugNode");
  // No network ID may be left over from the cloud sign-in, since the removal of a network would be
  // based on it.
  expect((await user.context()).nid).toBeUndefined();
});

/**
 * The test below tells the two accounts apart by comparing these objects with ===, so its table
 * has to use these constants and not copies of them.
 */
const thief = { username: "thief@example.com", password: "Jemmy-2026!" };
const owner = { username: "owner@example.com", password: "Harbour-2026!" };

test.each([
  { who: "its owner", account: owner, isOffered: true },
  { who: "its owner, who has another home", account: owner, ownsBoathouse: true, isOffered: true },
  { who: "a thief, for his own router", account: thief, ownsBoathouse: true, isOffered: false },
])("after a log-out, the Wi-Fi of a dead router is offered to $who: $isOffered", async (one) => {
  const { account, ownsBoathouse, isOffered } = one;
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { app, world } = user;
  // Both secrets must be on the phone before the log-out. Otherwise there would be nothing to
  // offer, and the case that expects no offer would pass without proving anything.
  await app.until(() => world.phone.secrets.has("wifi") && world.phone.secrets.has("gn"));
  void app.sandbox.connectivity.logout();
  await app.until(() => app.restarts === 1);
  if (account === thief) {
    // Only the thief's account has to be created and activated here; the owner's is used as it
    // comes with the scene.
    orders.accountIsMade(world, thief);
    orders.accountBecomes(world, { username: thief.username, status: "ACTIVE" });
  }
  // This gives the thief a network of his own to replace, and the owner a second one to choose
  // from.
  if (ownsBoathouse) orders.accountGetsNetwork(world, { name: "Boathouse", username: account.username });
  world.router.restart(Number.POSITIVE_INFINITY);
  orders.cablesAre(world, { node: 1, count: 1 });

  await app.open("vantrel_login/login2", { loginType: "cloud" });
  await app.type("Email", account.username);
  await app.type("Password", account.password);
  await app.tap(/^Log in$/);
  // What follows the login depends on the account: either the replacement is offered at once or a
  // list of offline routers comes first.
  await app.until(/Replace Vantrel router|Offline Routers/);
  // With two homes the owner has to pick the dead one first. The thief has only the Boathouse and
  // is not given this choice.
  if (account === owner && ownsBoathouse) await app.tap(/Harbour Home/);
  await app.until("Replace Vantrel router/nodes");
  await app.tap("Replace Vantrel router/nodes");
  // Halts at whichever of the two screens comes first. Naming just the expected one could let the
  // walk answer the other and go past it.
  await user.goTo(() => ["askToUpgrade", "wifiSettings"].includes(user.screen));
  expect(user.screen).toBe(isOffered ? "askToUpgrade" : "wifiSettings");
});

test("an upgrade that is left by the back key gives the sign-in back, and the next setup is no upgrade", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  const { app, world } = user;
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("plugNode");
  // The old router's password is out of the credentials while the upgrade runs, and going back
  // must restore it.
  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBeUndefined();
  await app.back();

  expect(app.sandbox.connectivity.getCredentials().adminPassword).toBe(world.router.account.password);
  expect(app.sandbox.connectivity.isSetup).toBe(false);
  await app.tap("Create Another Network");
  await app.tap("Let's Go");
  await user.goTo("plugNode");
  // Accepts undefined as well as false: what counts is that the upgrade that was left does not
  // carry over to the next setup.
  expect((await user.context()).upgradeNetwork).toBeFalsy();
});

test("a setup that is left gives the texts and pictures of the router in use back", async () => {
  const user = await startSetup({ scene: ["plainRouter", "newNodePluggedIn"], signedIn: "local" });
  const { app, world } = user;
  // The object is fetched once and read twice, so the app has to change it in place for both
  // expectations to hold.
  const { productConfig } = app.sandbox;
  orders.cablesAre(world, { node: 1, count: 1 });
  await user.startFromMenu(/^Replace Vantrel router/);
  await user.goTo("signUp");
  expect(productConfig.modelNumber).toBe("QX300");
  // These are the screens on the way back from signUp, in the order in which the back key must
  // reach them. Waiting for each one keeps the next press from coming too early.
  for (const screen of ["doneBooting", "moreNodes", "connectModem", "plugNode", "vantrel_add_devices"]) {
    await app.back();
    await app.until(() => user.screen === screen, 3);
  }
  expect(productConfig.modelNumber).toBe(world.router.node.modelNumber);
});

test("behind a mesh, somebody who is not signed in must leave its Wi-Fi first", async () => {
  const user = await startSetup({
    scene: "newNodePluggedIn",
    answers: { needsToLogin: "Set up a new Wi-Fi network" },
  });
  await user.goTo("disconnectConfigured");
  // This first tap is untrue, as the phone is still on the mesh's Wi-Fi. Half a minute later the
  // screen must not have changed.
  await user.app.tap("I've Disconnected");
  await user.app.wait(30);
  expect(user.screen).toBe("disconnectConfigured");

  // Now the phone really leaves, and the same button leads on.
  orders.phoneLeavesWifi(user.world);
  await user.app.tap("I've Disconnected");
  await user.goTo("plugNode");
});

test("a node that can only be a child leads through the wiring and back to the scan", async () => {
  // The type is written out because the answers refer to user inside its own initializer, where
  // TypeScript cannot infer it. For the same reason those functions must not run before startSetup
  // has resolved.
  const user: SetupUser = await startSetup({
    arrange: (world) => {
      // With both ordinary nodes unplugged, the scan can find only the third one, which is
      // unpacked next and cannot be a parent.
      for (const node of [1, 2]) orders.nodeIsUnplugged(world, { node });
      orders.nodeIsUnpacked(world, { modeLimitation: 4, isPluggedIn: true }).router.isCablePlugged = true;
    },
    answers: {
      chooseRouterType: "Nimbra Nodes",
      chooseSetup: () => user.press("SINGLE"),
      placeInTheOpen: "Next",
      avoidHiding: "Next",
      // The wait equals the boot time of 180 that node 1 is given below, so the light is reported
      // as solid only when the node has had time to start.
      doneBooting: (app) => app.wait(180).then(() => app.tap("Node light is solid")),
    },
  });
  await user.goTo("setupMasterFirst");
  orders.cablesAre(user.world, { node: 3, count: 0 });
  // The boot time is set before the node is plugged in, so that it applies to this very start.
  orders.nodeTakes(user.world, { node: 1, boot: 180 });
  orders.nodeIsPluggedIn(user.world, { node: 1 });
  await user.press("WIRING");
  await user.goTo("signUp");
  // The parent is now the node that was wired afterwards, not the child-only node that was found
  // first.
  expect((await user.context()).parent?.serialNumber).toBe(user.parent.node.serialNumber);
});

test("a node that can only be a child is no parent over its setup Wi-Fi either", async () => {
  // Returns an answer for a given node, so the same screen can join the Wi-Fi of node 3 at first
  // and of node 1 later.
  const joinWifiOf = (node: number) => (user: User) => joinSetupWifi(user, node);
  const user: SetupUser = await startSetup({
    arrange: (world) => {
      orders.userRefuses(world, { what: "bluetooth", forGood: true });
      orders.nodeIsUnpacked(world, { modeLimitation: 4, isPluggedIn: true });
    },
    answers: {
      howToEnableBluetooth: "I would rather set up without Bluetooth",
      tmpWifiSetup: joinWifiOf(3),
      chooseRouterType: "Nimbra Nodes",
      chooseSetup: () => user.press("SINGLE"),
      placeInTheOpen: "Next",
      avoidHiding: "Next",
    },
  });
  await user.goTo("setupMasterFirst");
  expect(user.screens).not.toContain("signUp");
  // Has to be replaced before WIRING is pressed, because the way back leads through tmpWifiSetup
  // again and would otherwise join node 3 once more.
  user.answers["tmpWifiSetup"] = joinWifiOf(1);
  await user.press("WIRING");
  await user.goTo("addNode");
  expect((await user.context()).parent?.serialNumber).toBe(user.parent.node.serialNumber);

  // The parent has long started, so the next child is looked for at once.
  await answer(user.app, ["Add a Node", "Next"]);
  // The short limits here and below are part of the check: waiting for a whole start of the parent
  // again would exceed them.
  await user.app.until(() => user.screen === "plugNode", 5);
  await user.app.wait(2);
  await answer(user.app, ["Next", "Node light is solid"]);
  await user.app.until(() => user.screen === "configuringChildren", 10);
});

test("a node that can only be a parent is not joined, and the screen says which models would fit", async () => {
  const user = await startSetup({
    arrange: (world) => orders.nodeIsUnpacked(world, { modeLimitation: 8, isPluggedIn: true }),
  });
  await user.goTo("successSetup");
  await user.app.tap(/^We found incompatible nodes/);
  const { validChildren, unsupportedChildren } = await user.context();
  // Exactly one child is accepted and exactly one is turned down, the latter being the node
  // unpacked above.
  expect([validChildren.length, unsupportedChildren]).toMatchObject([1, [{ modeLimitation: 8 }]]);
  expect(user.app.texts(".bulleted li")).toEqual(expect.arrayContaining(["QX300", "TR410"]));
  // Orders count nodes from 1 but this list counts from 0, so index 2 is the third node, the one
  // unpacked for this test. It must be left untouched.
  expect(user.world.newNodes[2]?.isUnconfigured).toBe(true);
});

test.each([
  { staysOff: false, screen: "plugNode" },
  { staysOff: true, screen: "howToEnableBluetooth" },
])("Bluetooth is switched on by the app (it stays off: $staysOff)", async ({ staysOff, screen }) => {
  // The permission is given and only the switch is off. If staysOff is true, the app's attempt to
  // switch Bluetooth on has no effect and the user is sent to the instructions instead.
  const user = await startSetup({
    arrange: (world) =>
      orders.phoneIsSet(world, { what: "bluetooth", isOn: false, status: "authorized", staysOff }),
    answers: { turnOnBluetooth: "Turn on Bluetooth" },
  });
  await user.goTo(screen);
  expect(user.world.phone.bluetooth.isOn).toBe(!staysOff);
});

test("a node that is not found: the reset, the way to support, and a search that finds it", async () => {
  const user = await startSetup();
  const { app, world } = user;
  // Moves both nodes at once, since a single one in reach would be enough for the search to find
  // something.
  const move = (inReach: boolean) => [1, 2].map((node) => orders.nodeMoves(world, { node, inReach }));
  const reset = ["Show me how", "I've done this"];
  move(false);
  await user.goTo("nodeNotFound");
  await answer(app, reset);
  // The first reset changes nothing, as the nodes are still out of reach, so the search has to
  // fail a second time.
  await user.goTo("nodeNotFound");
  await app.tap("Give us a call");
  await app.sees("Contact Vantrel support");
  // Returns from the support page to nodeNotFound, where the buttons of the second reset are.
  await app.back();

  // The nodes must be back in reach before the reset is confirmed, because that starts the next
  // search.
  move(true);
  await answer(app, reset);
  await user.finish();
  expect(namesOf(user.parent)).toEqual(["Living Room", "Office"]);
  expect(app.errors).toEqual([]);
});

test.each([
  { road: "with", answers: {} },
  { road: "without", answers: withoutAccount },
])(
  "$road an account, a transmit region is chosen and the router's restart is outlasted",
  async ({ answers }) => {
    const user = await startSetup({ answers });
    await user.goTo("customizePowerTable");
    await answer(user.app, ["Customize", "Canada", "Save", "Continue"]);
    await user.finish();
    // The screen shows the country's name, but the router stores its three-letter code.
    expect(user.parent.settings.powerTable.country).toBe("CAN");
    expect(user.app.errors).toEqual([]);
  },
);

test.each([
  { way: "another network", taps: ["Create Another Network", "Let's Go"] },
  {
    way: "a new parent",
    taps: [
      /^Add a node to/,
      "Continue Anyway",
      "Disagree",
      /replacing the parent node/,
      "Got It",
      "I've Reset my Nodes",
    ],
  },
])("from the menu, $way is set up and the old router stays as it was", async ({ taps }) => {
  const user = await startSetup({
    scene: ["newNode", "everyService"],
    signedIn: "cloud",
    arrange: ({ router }) => Object.assign(router.settings.dfs, { isDFSSupported: true, isDFSEnabled: true }),
  });
  const { app, world, parent } = user;
  await app.wait(3);
  await user.startFromMenu(...taps);
  await user.goTo("searchNode");
  // The modem's cable has left the old router.
  orders.phoneLeavesWifi(world);
  await user.finish();

  await app.sees(`${newcomer.ssid} is Online`);
  // The new parent has the typed network, while the old router still carries its own name.
  expect([networksOf(parent), world.router.networkName]).toEqual([typedNetwork, "Harbour Home"]);
  // Unlike an upgrade, this adds a network: the old one stays first and the new one follows.
  expect(world.cloud.networks.map(({ friendlyName }) => friendlyName)).toEqual([
    "Harbour Home",
    newcomer.ssid,
  ]);
  expect(app.errors).toEqual([]);
});

test.each([
  { road: "guided", radio: "the phone's" },
  { road: "guided", radio: "the parent's" },
  { road: "in a batch", radio: "the parent's" },
])("a node of the other line joins $road, by $radio radio", async ({ road, radio }) => {
  const user = await startSetup({
    arrange: (world) => {
      // Without node 2 there is no other child to find, so the second name expected at the end can
      // only come from the node unpacked below.
      orders.nodeIsUnplugged(world, { node: 2 });
      if (radio === "the parent's") orders.userRefuses(world, { what: "bluetooth", forGood: true });
    },
    answers: { howToEnableBluetooth: "I would rather set up without Bluetooth" },
  });
  // The guided road halts before the first child is added, the batch road after the setup has
  // succeeded; each has its own button.
  const [screen, button] = road === "guided" ? ["addNode", "Add a Node"] : ["successSetup", "Add more nodes"];
  await user.goTo(screen);
  // Unpacked only after the walk has halted, so that no earlier search can have found the node
  // already.
  orders.nodeIsUnpacked(user.world, { modelNumber: "TR410", isPluggedIn: true, isQuick: true });
  await user.app.tap(button);
  await user.finish();
  expect(namesOf(user.parent)).toEqual(["Living Room", "Office"]);
});

test("a parent that cannot ask a node for its model joins it all the same", async () => {
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "local" });
  // With the phone's Bluetooth off, the search falls to the parent, which then gives the error set
  // below when asked for a node's version.
  orders.phoneIsSet(user.world, { what: "bluetooth", isOn: false });
  orders.answer(user.world, {
    action: "/nodes/btplyvo/BTRequestGetVersionInfo",
    result: "_ErrorUnknownAction",
  });
  await user.startFromMenu(/^Add a node to/);
  await user.finish();
  // Two nodes of the home plus the new one: the failed question must not keep it out.
  expect(user.world.router.devices.nodes).toHaveLength(3);
});
