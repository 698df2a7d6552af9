import { expect, test } from "vitest";
import type { World } from "../../../../simulator/world";
import { startApp } from "../../../../testing/startApp";

test("a password that is typed over the factory's survives a detour through the radio's settings", async () => {
  const app = await startApp({
    signedIn: "local",
    scene: "plainRouter",
    screen: "vantrel_guest_access",
    arrange({ router: { settings } }) {
      for (const radio of settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
      settings.radios.radios[1]!.settings.isEnabled = false;
    },
  });
  await app.toggle("Guest Access");
  await app.type(/password/i, "row-away-2026");
  await app.tap("Go to 5 GHz Wi-Fi settings");
  await app.tap("Turn on");
  await app.until("Saved");
  await app.back();
  await app.tap("Save");
  await app.until("Saved.");
  expect(app.world.router.settings.guestNetwork).toMatchObject({
    isGuestNetworkEnabled: true,
    radios: Array(2).fill({ guestWPAPassphrase: "row-away-2026" }),
  });
});

test("the factory's password need not be replaced to turn the network off, but to turn it on", async () => {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_guest_access",
    arrange({ router: { settings } }) {
      settings.guestNetwork.isGuestNetworkEnabled = true;
      for (const radio of settings.guestNetwork.radios) radio.guestWPAPassphrase = "LetUsJoin";
    },
  });
  const { guestNetwork } = app.world.router.settings;
  await app.toggle("Guest Access");
  await app.tap("Save");
  await app.until("Saved.");
  const off = { isGuestNetworkEnabled: false, radios: Array(2).fill({ guestWPAPassphrase: "LetUsJoin" }) };
  expect(guestNetwork).toMatchObject(off);
  await app.toggle("Guest Access");
  await app.tap("Save");
  await app.sees("This field can't be empty.");
  expect(guestNetwork).toMatchObject(off);
});

test("a first read that fails is told, and there is nothing to save until one succeeds", async () => {
  const app = await startApp({
    signedIn: "local",
    screen: "vantrel_guest_access",
    arrange: ({ staging }) =>
      staging.add("/guestnetwork/GetGuestNetworkSettings", { result: "_ErrorUnexpected", times: 99 }),
  });
  await app.until("These settings could not be loaded.");
  await app.tap("Close");
  expect([app.all(".field"), app.all(".save:enabled")]).toEqual([[], []]);
  app.world.staging.clear();
  await app.tap("Try again");
  await app.sees("Harbour Guest");
});

test("a new name leaves the radios on when another phone has turned the guest Wi-Fi on meanwhile", async () => {
  const app = await startApp({ signedIn: "local", screen: "vantrel_guest_access" });
  const { guestNetwork } = app.world.router.settings;
  await app.type("Wi-Fi Name", "Sea breeze");
  guestNetwork.isGuestNetworkEnabled = true;
  await app.tap("Save");
  await app.until("Saved.");
  expect(guestNetwork).toMatchObject({
    isGuestNetworkEnabled: true,
    radios: Array(2).fill({ guestSSID: "Sea breeze", isEnabled: true }),
  });
});

test.each(["vantrel_homescreen", "vantrel_guest_access"])(
  "on %s guest access brings its networks back, though they were switched off one by one",
  async (screen) => {
    const arrange = ({ router }: World) =>
      Object.assign(router.settings.guestNetwork, { isGuestNetworkEnabled: true });
    const app = await startApp({
      signedIn: "local",
      scene: "plainRouter",
      screen: "vantrel_guest_access",
      arrange,
    });
    const { guestNetwork } = app.world.router.settings;
    const saved = async (isOn: boolean) => {
      if (app.path === "vantrel_guest_access") await app.tap("Save");
      await app.until(() => guestNetwork.isGuestNetworkEnabled === isOn);
      await app.wait(20);
    };
    for (const band of ["2.4 GHz band", "5 GHz band"]) {
      await app.toggle(band);
      await saved(true);
    }
    expect(guestNetwork.radios.map(({ isEnabled }) => isEnabled)).toEqual([false, false]);
    await app.open(screen);
    for (const isOn of [false, true]) {
      await app.toggle("Guest Access");
      await saved(isOn);
    }
    expect(guestNetwork.radios.map(({ isEnabled }) => isEnabled)).toEqual([true, true]);
  },
);
