/*
 * Plays four stories about a home's internet line against the simulated world: new homes on PPPoE
 * with a VLAN, on a static address and behind a hanging modem, and a running home whose modem
 * hangs. The new homes start in startInNewHome, branch by kind of line, and end in finishSetup,
 * which hands back the router's settings for comparison. What happens outside the app is done
 * through orders, so a test has to give the order at the moment when a person would act.
 */
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { provider } from "../simulator/router/modem";
import type { World } from "../simulator/world";
import { goThroughSetup, joinSetupWifi, newcomer } from "../testing/throughSetup";
import type { User } from "../testing/user";
import { type Person, person } from "./person";

/**
 * In milliseconds: four minutes for a whole walk through setup.
 */
const timeout = 240_000;

async function startInNewHome(arrange: (world: World) => void) {
  const user = await person({ scene: "newHome", arrange });
  await goThroughSetup(user, { to: "Getting connected" });
  return user;
}

/** Types on the smallest phone, whose keyboard must leave the field's label in sight. */
async function typeOnSmallPhone(user: Person, label: string, text: string) {
  await user.page.setViewportSize({ width: 320, height: 568 });
  // Has to be set before the field is typed in, so that the phone's own keyboard takes its room on
  // the screen.
  orders.phoneHas(user.world, { hardwareKeyboard: false });
  await user.type(label, text);
  await user.wait(1);
  // Asks which element is drawn on top one pixel inside the label's left edge, at half its height.
  // A label that is covered gives another element's text, and one that is scrolled out of the
  // window gives none, so both fail the expectation below.
  const seen = await user.screen.locator("input:focus").evaluate(({ labels }: HTMLInputElement) => {
    const { left = 0, top = 0, bottom = 0 } = labels?.[0]?.getBoundingClientRect() ?? {};
    return document.elementFromPoint(left + 1, (top + bottom) / 2)?.textContent;
  });
  expect(seen).toContain(label);
}

/** Gives the parent's settings once the dashboard is up. */
async function finishSetup(user: User) {
  await goThroughSetup(user, { from: "Have an account?" });
  await user.until(`${newcomer.ssid} is Online`);
  expect(user.errors).toEqual([]);
  // Undefined when no node was added. The callers read on with ?. and their comparison then fails.
  return user.world.newNodes[0]?.router.settings;
}

async function restartModem(user: User) {
  await user.sees("Let's give your modem a quick restart");
  for (const button of ["Next", "It's Unplugged", "Lights Are Off"]) await user.tap(button);
  await user.until("Plug your modem back in", 200);
  // The taps only tell the app what the person did. This order restarts the simulated modem, and
  // it comes before the app hears that the plug is in.
  orders.modemRestarts(user.world);
  await user.tap("It's plugged in");
}

test("a new home on a PPPoE line with a VLAN", { timeout }, async () => {
  const user = await startInNewHome((world) => orders.lineIs(world, { kind: "PPPoEWithVLAN" }));
  await joinSetupWifi(user);
  await user.until("Enter ISP Settings");
  await user.type("Username", provider.pppoe.username);
  await user.type("Password", provider.pppoe.password);
  await user.tap("Add VLAN ID");
  await typeOnSmallPhone(user, "VLAN ID", String(provider.vlanID));
  await user.checkAccess();
  await user.tap("Next");
  await user.sees("Applying Changes");

  // toMatchObject compares only the fields named here. The VLAN ID was typed as text but has to
  // arrive as the provider's own value.
  expect((await finishSetup(user))?.wan).toMatchObject({
    wanType: "PPPoE",
    pppoeSettings: provider.pppoe,
    wanTaggingSettings: { isEnabled: true, vlanTaggingSettings: { vlanID: provider.vlanID } },
  });
});

test("a new home with a static address", { timeout }, async () => {
  const user = await startInNewHome((world) => orders.lineIs(world, { kind: "Static" }));
  await user.until("Let's give your modem a quick restart");
  // Leaves the modem's restart out. The kind of line is chosen by hand here, before the setup
  // Wi-Fi is joined, while the PPPoE home is asked for its settings after joining.
  await user.tap("Do you have ISP settings to enter?");
  await user.tap(/^Static IP/);
  await joinSetupWifi(user);
  await user.until("Static IP Address");
  await user.type("IP Address", provider.static.ipAddress);
  await user.type("Subnet mask", provider.static.subnetMask);
  await user.type("Default gateway", provider.static.gateway);
  await typeOnSmallPhone(user, "DNS 1", "198.51.100.53");
  await user.checkAccess();
  await user.tap("Next");

  expect((await finishSetup(user))?.wan).toMatchObject({
    wanType: "Static",
    staticSettings: { ipAddress: provider.static.ipAddress, dnsServer1: "198.51.100.53" },
  });
});

test("a new home whose modem needs a restart", { timeout }, async () => {
  const user = await startInNewHome(orders.modemHangs);
  await user.until("Let's give your modem a quick restart");
  await restartModem(user);
  expect((await finishSetup(user))?.wan.wanType).toBe("DHCP");
});

test("the modem of a running home hangs: the wiring is fine, and a restart helps", { timeout }, async () => {
  const user = await person({ signedIn: "local" });
  // Given only after sign-in, so that the app has to notice the loss while it runs.
  orders.modemHangs(user.world);
  await user.until("has no internet connection");
  await user.tap("Troubleshoot");
  await user.tap("Check your wiring");
  for (const question of ["internet cord", "ethernet cable", "snapped into place"])
    await user.toggle(question);
  await user.checkAccess();
  await user.tap("Next");
  await user.until("No internet connection detected.");
  await user.tap("Restart your modem");
  await restartModem(user);
  await user.until("is Online");
  expect(user.errors).toEqual([]);
});
