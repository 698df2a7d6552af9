/*
 * Changes the router's internet connection and its local address range from the app's settings
 * pages. After each save the test waits for the app's message before it reads the simulated
 * router, because the change takes time to arrive. The steps of a journey build on each other:
 * each connection type starts from what the one before has left.
 */
import { expect, test } from "vitest";
import { provider } from "../simulator/router/modem";
import { person } from "./person";

const saved = "Settings successfully saved";

test("Maya goes from DHCP to PPPoE with a VLAN, to a static address, into bridge mode and out again", async () => {
  const maya = await person({ signedIn: "local" });
  // Fetches the settings anew at each call, so no check looks at an object from before a save.
  const wan = () => maya.world.router.settings.wan;
  // The patterns passed in are tied to the beginning of the text, so a choice that merely mentions
  // the type further on does not match.
  const choose = async (type: RegExp) => {
    await maya.tap("Connection Type");
    await maya.tap(type);
  };
  await maya.tap("Menu");
  await maya.tap("Advanced Settings");
  await maya.tap("Internet Settings");

  await choose(/^PPPoE/);
  // What is typed and what is expected come from the same provider object, so the two cannot drift
  // apart.
  await maya.type("Username", provider.pppoe.username);
  await maya.type("Password", provider.pppoe.password);
  await maya.type("VLAN ID", "35");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.until(saved);
  expect(wan()).toMatchObject({
    pppoeSettings: provider.pppoe,
    wanTaggingSettings: { vlanTaggingSettings: { vlanID: 35 } },
  });

  await choose(/^Static IP/);
  await maya.type("IP address", provider.static.ipAddress);
  await maya.type("Subnet mask", provider.static.subnetMask);
  await maya.type("Default gateway", provider.static.gateway);
  await maya.type("DNS 1", provider.static.gateway);
  await maya.tap("Save");
  await maya.until(saved);
  // The VLAN of the PPPoE step must be off again, although the test does not touch it after
  // changing the type.
  expect(wan()).toMatchObject({ staticSettings: provider.static, wanTaggingSettings: { isEnabled: false } });

  await choose(/^Bridge Mode/);
  // Going into bridge mode takes a second tap to confirm, and so does leaving it.
  await maya.tap("Save");
  await maya.tap("Enable Bridge Mode");
  await maya.until(saved);
  expect(wan().wanType).toBe("Bridge");

  await choose(/^Automatic Configuration/);
  await maya.tap("Save");
  await maya.tap("Disable Bridge Mode");
  await maya.until(saved);
  expect(wan().wanType).toBe("DHCP");
}, 180_000);

test("Maya moves the router to another range, and then turns safe browsing on there", async () => {
  const maya = await person({ signedIn: "local" });
  const { router } = maya.world;
  await maya.tap("Menu");
  await maya.tap("Advanced Settings");
  await maya.tap("Local Network Settings");
  // Tied at both ends, so that a longer label containing these words is not filled in by mistake.
  await maya.type(/^IP address$/, "10.0.5.1");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.tap("Continue");
  await maya.until(saved);
  expect(router.address).toBe("10.0.5.1");

  await maya.back();
  // The app has to find the router under its new address before the second half can begin.
  await maya.until("Harbour Home is Online");
  await maya.tap("Menu");
  await maya.tap("Safe Browsing");
  await maya.toggle("Safe Browsing");
  await maya.checkAccess();
  await maya.tap("Save");
  await maya.tap("Continue");
  await maya.until("Settings saved");
  // Safe browsing shows up in the router as a different DNS server.
  expect(router.settings.lan.dhcpSettings.dnsServer1).toBe("208.67.222.123");
}, 120_000);
