import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { scenes } from "../../../../../simulator/scenes";
import { startSetup, withoutAccount } from "../../../../../testing/setupUser";
import { startApp } from "../../../../../testing/startApp";
import { form, goThroughSetup, newcomer } from "../../../../../testing/throughSetup";

const save = "/nodes/setup/SetSimpleWiFiSettings";

test("the form tells the first fault until both fields are right, and a refused save brings it back filled", async () => {
  const app = await startApp({ scene: "newHome" });
  await goThroughSetup(app, { to: "Name your Wi-Fi" });
  await app.type("Wi-Fi Password", "short");
  await app.tap("Next");
  await app.wait(1);
  const [message] = app.texts(".problem");
  expect(message).toBeTruthy();
  await app.type("Wi-Fi Name", "é".repeat(20));
  expect([await app.valueIn("Wi-Fi Name"), app.texts(".problem")]).toEqual(["é".repeat(16), [message]]);
  await app.type("Wi-Fi Password", newcomer.passphrase);
  await app.wait(1);
  expect(app.texts(".problem")).toEqual([]);

  orders.answer(app.world, { action: save, result: "_ErrorUnexpected" });
  await app.tap("Next");
  await app.until("Unable to save network settings");
  expect(await app.valueIn("Wi-Fi Password")).toBe(newcomer.passphrase);
  await app.tap("Next");
  await app.until(`${"é".repeat(16)} created`);
});

test("the guide to the setup Wi-Fi goes back and forth, and starts over when the phone is not there", async () => {
  const app = await startApp({
    scene: "newHomePluggedIn",
    arrange: (world) => orders.userRefuses(world, { what: "bluetooth", forGood: true }),
  });
  const tap = async (name: string) => {
    await app.wait(1);
    await app.tap(name);
  };
  await goThroughSetup(app, { to: "Terms and Conditions" });
  await app.tap("Agree");
  await app.tap("I would rather set up without Bluetooth");
  await goThroughSetup(app, { from: "Plug in the router", to: "Make sure everything" });
  await app.tap("Node light is solid");
  for (const name of ["Next", "Next", "Back", "Next", "Next", "Next", "Okay, try it now"]) await tap(name);
  await app.until("Connection not detected");
  await app.back();
  await app.sees("Look under your node");

  for (const name of ["Next", "Next", "Next", "Next"]) await tap(name);
  app.world.phone.pause();
  await app.wait(200);
  app.world.phone.resume();
  // The user is quicker than the phone, which still gets its address on the node's Wi-Fi.
  app.world.clock.after(4000, () => orders.phoneJoinsSetupWifi(app.world));
  await tap("Okay, try it now");
  await app.until("Have an account?");
});

test("the old network's name is taken over with the password that is typed", async () => {
  const app = await startApp({
    scene: "newHome",
    arrange: (world) => orders.phoneJoinsWifi(world, { name: "Quayside Café" }),
  });
  await goThroughSetup(app, { to: "Linking to your account" });
  await app.until("You're currently connected to Quayside Café");
  await app.sees(/unplug your old network\.\s+If it's also your modem, leave it plugged in/);
  await app.type("Wi-Fi Password", "old harbour 1");
  orders.answer(app.world, { action: save, result: "_ErrorUnexpected" });
  await app.tap("Next");
  await app.until("Unable to save network settings");
  await app.back();
  await app.sees("You're currently connected to");
  expect(await app.valueIn("Wi-Fi Password")).toBe("old harbour 1");
  await app.tap("Next");
  await app.until("Quayside Café created");
  expect(app.world.newNodes[0]?.router.settings.radios.radios[0]?.settings).toMatchObject({
    ssid: "Quayside Café",
    wpaPersonalSettings: { passphrase: "old harbour 1" },
  });
});

test("a router password that arrived unnoticed can be replaced by another", async () => {
  const user = await startSetup({ answers: withoutAccount });
  const { app, world } = user;
  await user.goTo("routerPassword");
  orders.answer(world, { action: "/core/SetAdminPassword", cut: "answer" });
  await app.type("Router Password", "First-attempt-1!");
  const check = "/router/GetLANSettings";
  orders.answer(world, { action: check, cut: "request", times: 1 });
  await app.tap("Next");
  await app.until("We can't reach your router");
  expect(user.parent.account.password).toBe("First-attempt-1!");

  await app.type("Router Password", newcomer.adminPassword);
  await app.tap("Next");
  await app.until("Name your Wi-Fi");
  expect(user.parent.account.password).toBe(newcomer.adminPassword);
});

const takesOver = { askToReplace: form({ "Wi-Fi Password": "rusty-anchor-1987" }, "Next") };
const typesAgain = {
  wifiSettings: form({ "Wi-Fi Name": "Old Harbour", "Wi-Fi Password": "rusty-anchor-1987" }, "Next"),
};

test.each([
  { way: "taken over", answers: { ...withoutAccount, ...takesOver } },
  { way: "typed again", answers: { ...withoutAccount, ...typesAgain } },
])("a phone that the old router keeps, since its name was $way, is freed by unplugging it", async (one) => {
  const user = await startSetup({ scene: ["newHomePluggedIn", "oldRouterRunsOn"], ...one });
  const { app, world } = user;
  await user.goTo("connectToNewWifi");
  await app.sees(/Unplug your old network first\.\s+If it's also your modem, leave it plugged in/);
  scenes.routerDies(world);
  await user.goTo("nodeLocation");
});

test("who types the old Wi-Fi's name for the new one is told at the end to unplug the old router", async () => {
  const user = await startSetup({ scene: ["newHomePluggedIn", "oldRouterRunsOn"], answers: typesAgain });
  const { app, world } = user;
  await user.goTo("disconnectOld");
  await app.sees(/Unplug the old router.+\s+If it's also your modem, leave it plugged in/);
  expect(world.routersOn(world.phone.wifi)).toEqual([world.router]);
  scenes.routerDies(world);
  await user.goTo("personalize");
  await app.sees("Connect your devices to your new WiFi");
});

test("who gives a second network the home's Wi-Fi name is not told to unplug the home's router", async () => {
  const wifiSettings = form({ "Wi-Fi Name": "Harbour Home", "Wi-Fi Password": "sail-away-2026" }, "Next");
  const user = await startSetup({ scene: "newNodePluggedIn", signedIn: "cloud", answers: { wifiSettings } });
  orders.cablesAre(user.world, { node: 1, count: 1 });
  await user.startFromMenu("Create Another Network", "Let's Go");
  await user.finish();
  expect(user.screens).not.toContain("disconnectOld");
});
