/*
 * Runs the Safe Browsing page against a simulated router and checks the DNS servers that the
 * router ends up with, not just the switch. Besides saving and turning off, the tests cover a
 * choice that is discarded or refused, a change made outside the app, and a connection that is
 * lost after the save.
 */
import { expect, test } from "vitest";
import type { StartOptions } from "../../../../testing/arrange";
import { startApp } from "../../../../testing/startApp";

/**
 * Options given by a test override the defaults. The DNS settings come from a function, so each
 * check reads what the router holds at that moment.
 */
async function start(options: StartOptions = {}) {
  const app = await startApp({ signedIn: "local", screen: "vantrel_safe_browsing", ...options });
  await app.wait(1);
  const save = async () => {
    await app.tap("Save");
    // Confirms the warning about the Wi-Fi restart, without which nothing is sent.
    await app.tap("Continue");
  };
  return { app, save, dns: () => app.world.router.settings.lan.dhcpSettings };
}

test.each<StartOptions>([{}, { platform: "iPhone" }, { signedIn: "cloud", away: true }])(
  "goes on and off: %o",
  async (options) => {
    const { app, save, dns } = await start(options);
    await app.toggle("Safe Browsing");
    await app.seesNo("Secure DNS");
    await save();
    await app.until("Settings saved");
    expect(dns()).toMatchObject({ dnsServer1: "208.67.222.123", dnsServer2: "208.67.220.123" });
    // Just past the 10 seconds for which the page keeps its banner.
    await app.wait(11);
    await app.seesNo("Settings saved");

    await app.toggle("Safe Browsing");
    await save();
    await app.until("Settings saved");
    expect(dns().dnsServer1).toBeUndefined();
  },
);

test("offers both filters where the router can, and a tap on the chosen one turns it off", async () => {
  const { app, save, dns } = await start({ scene: "twoDnsFilters" });
  await app.toggle("Safe Browsing");
  // The switch has already chosen Secure DNS, so this tap on the selected row turns the filter
  // off.
  await app.tap("Secure DNS");
  expect(await app.isOn("Safe Browsing")).toBe(false);
  await app.toggle("Safe Browsing");
  await save();
  await app.until("Settings saved");
  expect(dns().dnsServer1).toBe("208.91.114.155");
});

test("a discarded or refused choice leaves the owner's DNS servers, also at the next LAN save", async () => {
  const { app, save, dns } = await start({ scene: "ownDnsServers" });
  await app.toggle("Safe Browsing");
  await app.back();
  // Staying on the page must keep the choice; only the second attempt discards it.
  await app.tap("Go back");
  await app.tap("Back");
  await app.tap("Leave and discard changes");
  await app.until(() => app.path === "vantrel_homescreen");

  await app.open("vantrel_safe_browsing");
  expect(await app.isOn("Safe Browsing")).toBe(false);
  app.world.staging.add("/router/SetLANSettings", { result: "_ErrorUnexpected" });
  await app.toggle("Safe Browsing");
  await save();
  await app.until("Settings failed to save. Please try again.");
  expect(await app.isOn("Safe Browsing")).toBe(false);

  await app.open("vantrel_local_network_settings");
  // This page saves the same LAN settings. A filter left over from the discarded or refused choice
  // would be written along with the lease time.
  await app.type("Client lease time", "60");
  await save();
  await app.until("Settings successfully saved");
  expect(dns()).toMatchObject({ leaseMinutes: 60, dnsServer1: "192.0.2.53", dnsServer2: "192.0.2.54" });
});

test("a later visit shows what the router holds then", async () => {
  const { app, dns } = await start();
  await app.back();
  // Changed on the router behind the app's back, so a page that trusted its cache would still show
  // the switch off.
  dns().dnsServer1 = "208.67.222.222";
  await app.open("vantrel_safe_browsing");
  await app.wait(1);
  expect(await app.isOn("Safe Browsing")).toBe(true);
});

test("a Wi-Fi that stays away after the router has accepted counts as saved, and is told", async () => {
  const { app, save } = await start();
  // Keeps the Wi-Fi away for longer than the test waits.
  app.world.router.timing.wifi = 600_000;
  await app.toggle("Safe Browsing");
  await save();
  await app.until(() => app.texts(".confirmationMsg").includes("Settings saved"));
  await app.until("You aren't connected to Harbour Home", 20);
});
