/*
 * Runs the local network settings screen in a simulated app, against a simulated router whose
 * stored settings show what a save has really changed. `start` opens the screen and hands each
 * test a `save` that taps through the confirmation and a `lan` that reads the router. The tests
 * edit fields as a user would, save, and then compare the router's settings or the text on the
 * screen. Edits live in a draft, so before a save the tests look at fields and requests, and after
 * it at the router.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";
import { preventDeleteValues } from "./addressRange";

/**
 * The options are spread last, so a test can replace the sign-in, or add a scene or an `arrange`
 * step that prepares the router.
 */
async function start(options: StartOptions = {}) {
  const app = await startApp({ signedIn: "local", screen: "vantrel_local_network_settings", ...options });
  await app.wait(1);
  // Covers a save with one confirmation only. Where another question comes first, as for DNS
  // servers that belong to a filter, the test has to tap through by itself.
  const save = async (outcome = "Settings successfully saved") => {
    await app.tap("Save");
    await app.tap("Continue");
    await app.until(outcome);
  };
  // `lan` is a function because the settings object can be replaced, by `arrange` for one; each
  // call reads the router's present state.
  return { app, save, lan: () => app.world.router.settings.lan };
}

test("who saves after another phone has changed the router's password is asked for it", async () => {
  const { app, save } = await start();
  // The password changes on the router alone, so the app goes on with the one it signed in with
  // until the save is refused.
  app.world.router.account.change("Lantern-4471!", "");
  await app.type(/lease time/, "700");
  await save("Sorry that's the incorrect password.");
  expect(app.path).toBe("vantrel_login/login2");
});

test.each([
  ["255.255.255.0", "255.255.254.0", "255.255.254.0"],
  ["255.255.255.0", "255.25.255.0", "255.255.255.0"],
  ["192.168.1.10", "192.168.110", "192.168.110"],
  ["192.168.", "192.168", "192.168."],
  ["192.168.1.10", "192.168.1.10.", "192.168."],
])("%s edited to %s becomes %s", (previous, typed, kept) => {
  expect(preventDeleteValues(previous, typed)).toBe(kept);
});

test.each<[string, StartOptions, boolean]>([
  ["answered", {}, false],
  ["its answer lost", {}, true],
  ["with an account", { signedIn: "cloud" }, false],
  ["from away", { signedIn: "cloud", away: true }, false],
  ["on an iPhone", { platform: "iPhone" }, false],
])("the router moves, %s, and is found again", async (_, options, isLost) => {
  const { app, save, lan } = await start(options);
  // The router applies the change but its answer never arrives, so the app has to find out by
  // itself that the save worked.
  if (isLost) app.world.staging.add("/router/SetLANSettings", { cut: "answer" });
  await app.type("IP address", "10.0.5.1");
  // The range follows the new address before anything is saved.
  await app.sees("10.0.5.10 to 10.0.5.254");
  await save();
  expect(lan()).toMatchObject({ ipAddress: "10.0.5.1", dhcpSettings: { lastClientIPAddress: "10.0.5.254" } });

  await app.type("Maximum number of users", "50");
  await save();
  expect(lan().dhcpSettings.lastClientIPAddress).toBe("10.0.5.59");
});

test("a router that tells no limits reserves addresses, and keeps the settings that the app doesn't know", async () => {
  const unknown = { domainName: "harbour.example", offerDelay: 2 };
  const { app, save, lan } = await start({
    arrange({ router: { settings } }) {
      const { ipAddress, networkPrefixLength, hostName, isDHCPEnabled, dhcpSettings } = settings.lan;
      Object.assign(dhcpSettings, unknown);
      // Rebuilds the settings from five fields, so whatever else the router would tell, such as
      // its limits, is absent. `dhcpSettings` still carries the two unknown fields.
      settings.lan = { ipAddress, networkPrefixLength, hostName, isDHCPEnabled, dhcpSettings };
    },
  });
  await app.type("Client lease time", "90");
  await save();
  expect(lan().dhcpSettings).toMatchObject({ ...unknown, leaseMinutes: 90 });
  await app.open("vantrel_devicelist");
  await app.tap("Printer");
  await app.tap("Reserve DHCP");
  await app.until("Reserved IP");
  // A reservation is made from another screen but writes the same settings, so it too must send
  // the unknown fields back.
  expect(lan().dhcpSettings).toMatchObject({ ...unknown, reservations: [{ description: "Printer" }] });
});

test("a range that does not fit the network is not sent", async () => {
  const { app } = await start();
  await app.type("Start IP address", "192.168.2.10");
  await app.tap("Save");
  await app.sees("This IP address is not in valid subnet.");
  // This start lies in the network but leaves too few addresses: 200 to 254 are 55, which is the
  // limit that the message names.
  await app.type("Start IP address", "192.168.1.200");
  await app.tap("Save");
  await app.sees("Enter a number between 1 and 55");
  expect(app.asked()).not.toContain("/router/SetLANSettings");
});

test("an address that is reserved for a device is refused with its reason", async () => {
  const reservation = { macAddress: "02:5E:A1:00:00:0E", ipAddress: "192.168.1.250", description: "Console" };
  const { app, save } = await start({
    arrange: ({ router }) => router.settings.lan.dhcpSettings.reservations.push(reservation),
  });
  // Fifty users end the range well below .250, so that the reservation is what the new address
  // collides with.
  await app.type("Maximum number of users", "50");
  // The anchors keep the pattern from matching "Start IP address" as well.
  await app.type(/^IP address$/, "192.168.1.250");
  await save("A reservation already exists");
});

test("a refused DNS server is marked, and the edits stay", async () => {
  const { app, save, lan } = await start();
  await app.tap("DNS Settings");
  await app.tap("Manual");
  await app.type("DNS 1", "192.168.1.255");
  await save("Your data has not been saved");
  await app.sees("Invalid DNS");
  // This server belongs to a filter, so two questions follow: one about Safe Browsing, then the
  // usual one before a save. That is why `save` is not used here.
  await app.type("DNS 1", "208.67.222.123");
  await app.tap("Save");
  await app.sees("These DNS settings will enable the Safe Browsing feature");
  await app.tap("Continue");
  await app.tap("Continue");
  await app.until("Settings successfully saved");
  expect(lan().dhcpSettings.dnsServer1).toBe("208.67.222.123");
  await app.sees("Safe Browsing");
});

// Both ways out of the filter's screen only carry the choice back to the form. Nothing may reach
// the router until the form itself is saved, and then the lease time and the servers go together.
test.each(["Save", "Back"])(
  "a filter is chosen on its own screen, left by %s after the Wi-Fi was lost, and saved with the other edits",
  async (way) => {
    const { app, save, lan } = await start({ scene: "ownDnsServers" });
    await app.type("Client lease time", "90");
    await app.tap("DNS Settings");
    await app.tap("Safe Browsing");
    await app.tap("Go to Safe Browsing");
    await app.until("Protect your family");
    // Losing the Wi-Fi covers the filter's screen with a notice; after the return the same screen
    // must be back, with the edits of the form still alive.
    orders.phoneLeavesWifi(app.world);
    await app.until("You aren't connected to Harbour Home");
    orders.phoneJoinsWifi(app.world);
    await app.until("Protect your family");
    await app.tap(way);
    await app.until("Router Details");
    expect(app.asked()).not.toContain("/router/SetLANSettings");
    await save();
    expect(lan().dhcpSettings).toMatchObject({ leaseMinutes: 90, dnsServer1: "208.67.222.123" });
  },
);

test("Cancel brings the owner's servers back, and Auto removes them", async () => {
  const { app, save, lan } = await start({ scene: "ownDnsServers" });
  await app.tap("DNS Settings");
  await app.tap("Auto");
  await app.tap("Cancel");
  expect(await app.valueIn("DNS 1")).toBe("192.0.2.53");
  await app.tap("DNS Settings");
  await app.tap("Auto");
  await save();
  // Auto takes the field out of the settings; an empty text in it would fail here.
  expect(lan().dhcpSettings.dnsServer1).toBeUndefined();
});

test("a DNS server that is being typed is not mixed with a filter that is switched on meanwhile", async () => {
  const { app, save, lan } = await start();
  await app.tap("DNS Settings");
  await app.tap("Manual");
  await app.type("DNS 1", "192.0.2.53");
  await app.open("vantrel_safe_browsing");
  await app.toggle("Safe Browsing");
  // This save belongs to the Safe Browsing page, which ends with another message. The router now
  // has the filter's servers, while the draft still holds the typed one.
  await save("Settings saved");
  await app.open("vantrel_local_network_settings");
  await save();
  const { dnsServer1, dnsServer2 } = lan().dhcpSettings;
  // The draft wins as a whole: a second server left over from the filter would show up here in
  // place of `undefined`.
  expect([dnsServer1, dnsServer2]).toEqual(["192.0.2.53", undefined]);
});

test("leaving safe browsing asks first, and Manual starts without the filter's servers", async () => {
  const { app } = await start({ scene: "safeBrowsingOn" });
  await app.tap("DNS Settings");
  await app.tap("Manual");
  // After Cancel the mode is unchanged, so the second tap on Manual asks again.
  await app.tap("Cancel");
  await app.tap("Manual");
  await app.tap("Continue");
  expect(await app.valueIn("DNS 1")).toBe("");
});

test("a single router's DHCP server goes off, and link aggregation saves at once", async () => {
  const { app, save, lan } = await start({ scene: "plainRouter" });
  // The switch exists only on a router that is not part of a mesh, hence the scene.
  await app.toggle("DHCP Server");
  await save();
  expect(lan().isDHCPEnabled).toBe(false);

  await app.tap("Link Aggregation");
  await app.toggle("Enable Aggregation");
  // No Save is tapped: the toggle alone has to reach the router.
  await app.until(() => app.world.router.settings.linkAggregation.isEnabled);
  await app.wait(1);
  await app.back();
  await app.sees(/Enabled on ports \d and \d/);
});

test("the first two octets of the start address cannot be typed over", async () => {
  const { app } = await start();
  await app.type("Start IP address", "10.1.1.20");
  // The head 192.168. stays, and only the last two octets of the typed address are taken over.
  expect(await app.valueIn("Start IP address")).toBe("192.168.1.20");
});

test.each([
  ["Client lease time", ""],
  ["Maximum number of users", "999"],
  ["Start IP address", "192.168.7.10"],
])("an invalid '%s' does not block the save once the DHCP server is off", async (label, typed) => {
  const { app, save, lan } = await start({ scene: "plainRouter" });
  // A copy is needed, since a save could change the live object and the comparison would then be
  // with itself.
  const before = structuredClone(lan().dhcpSettings);
  await app.type(label, typed);
  await app.toggle("DHCP Server");
  await save();
  // The invalid entry has gone back to the router's own value; it was neither sent nor left to
  // stop the save.
  expect(lan()).toMatchObject({ isDHCPEnabled: false, dhcpSettings: before });
});
