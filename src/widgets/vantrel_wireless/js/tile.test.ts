/*
 * Checks the Wi-Fi tile of the dashboard in the simulated app: which networks it lists, what its
 * buttons share, and how it answers the share button of the iPhone's own dashboard. `openTile`
 * starts the app, keeps it in the shared `app` and returns a reader limited to the tile. The last
 * two tests start the app themselves, because they need it before its first reads have ended.
 */
import { expect, it } from "vitest";
import { orders } from "../../../../simulator/orders";
import type { StartOptions } from "../../../../testing/arrange";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;

async function openTile(options?: StartOptions) {
  app = await startApp({ signedIn: "local", ...options });
  await app.wait(5);
  // `:is()` keeps a selector with commas inside the tile; without it only the first part would be
  // limited to it.
  return { texts: (selector: string) => app.texts(`.vantrel_wireless :is(${selector})`) };
}

/**
 * Searches the whole document, since the dialog is not part of the tile. The values come in the
 * order shown, the name before the password.
 */
const shared = () => [...document.querySelectorAll(".infoToShare dd")].map(({ textContent }) => textContent);

it.each([
  ["", true],
  [", also while its 2.4 GHz radio is off", false],
])("a mesh has one network, shared with its password%s", async (_, isEnabled) => {
  const { texts } = await openTile({
    arrange({ router: { settings } }) {
      // With this radio off, the mesh's other radio still carries the network, so both rows expect
      // the same tile and the same password.
      settings.radios.radios[0]!.settings.isEnabled = isEnabled;
    },
  });
  expect([texts(".head .title"), texts("li .row")]).toEqual([["Wi-Fi"], ["Harbour Home"]]);
  await app.tap("Share Harbour Home");
  expect(shared()).toEqual(["Harbour Home", "sail-away-2026"]);
});

it("says when the phone's mail app, without an account, opens no e-mail to share it with", async () => {
  await openTile({ arrange: (world) => orders.phoneHasEmailAccount(world, { has: false }) });
  await app.tap("Share Harbour Home");
  await app.tap("Email");
  await app.sees("The email could not be opened");
  await app.tap("OK");
  // Not only the message but also the share dialog beneath it has to be gone.
  expect(app.all("dialog")).toEqual([]);
});

it("another router has one for each radio that is on, and the one that was tapped is shared", async () => {
  const { texts } = await openTile({
    scene: ["plainRouter", "triBand"],
    arrange({ router: { settings } }) {
      // Only the second key is filled, and `txKey` points to it, so the expected password shows
      // that the key in use is the one shared.
      const wepSettings = {
        encryption: "WEP-64",
        txKey: 2,
        key1: "",
        key2: "1234567890",
        key3: "",
        key4: "",
      };
      const [, second, third] = settings.radios.radios;
      // A name that looks like markup has to appear letter by letter, in the tile and in the
      // dialog.
      Object.assign(second!.settings, { ssid: "<b>5G</b>", security: "WEP", wepSettings });
      third!.settings.isEnabled = false;
    },
  });
  expect(texts("li .row")).toEqual(["Harbour Home 2.4 GHz band", "<b>5G</b> 5 GHz band"]);
  await app.tap("Share <b>5G</b>");
  expect(shared()).toEqual(["<b>5G</b>", "1234567890"]);
});

it.each([
  ["Basic", true, ["Harbour Home", "5G", "6G"], ["2.4 GHz", "5 GHz", "6 GHz"]],
  ["Basic", false, ["Harbour Home", "5G", "6G"], ["2.4 GHz", "5 GHz", "6 GHz"]],
  ["TriBand", true, ["Harbour Home"], ["2.4 GHz", "5 GHz"]],
])("shares each network of steered bands (%s, first on: %s)", async (mode, isFirstOn, names, tabs) => {
  await openTile({
    scene: ["plainRouter", "triBand", "multiLink"],
    arrange({ router: { settings } }) {
      Object.assign(settings.radios, { isBandSteeringEnabled: true, bandSteeringMode: mode });
      // Behind the 2.4 GHz radio come the two that "Basic" steers as one, hence their common name,
      // and then the 6 GHz radio. With `first` off, "5G" must still be offered, because `second`
      // carries it. "TriBand" makes one network of them all, so the names "5G" and "6G" must not
      // turn up.
      const [, first, second, third] = settings.radios.radios;
      first!.radioID = "RADIO_5GHz_1";
      first!.settings.isEnabled = isFirstOn;
      first!.settings.ssid = second!.settings.ssid = "5G";
      third!.settings.ssid = "6G";
    },
  });
  const offered = [...document.querySelectorAll(".vantrel_wireless .share")].map(
    (button) => button.ariaLabel,
  );
  expect(offered).toEqual(names.map((name) => `Share ${name}`));
  for (const name of names) {
    await app.tap(`Share ${name}`);
    expect(shared()[0]).toBe(name);
    expect(app.texts(".radioTab button")).toEqual(tabs);
    await app.tap("Cancel");
  }
});

it("tells until when the schedule keeps the Wi-Fi off", async () => {
  const { texts } = await openTile({
    arrange({ router }) {
      router.services.switch("/wirelessscheduler/WirelessScheduler", true);
      const { scheduler } = router.settings;
      scheduler.isWirelessSchedulerEnabled = true;
      for (const day of Object.keys(scheduler.wirelessSchedule)) {
        // A day has 48 half hours, 0 for off and 1 for on. After 47 off ones the Wi-Fi returns at
        // 23.5 hours, which is 11:30 pm.
        scheduler.wirelessSchedule[day as "monday"] = `${"0".repeat(47)}1`;
      }
    },
  });
  expect(texts(".head .subtitle")).toEqual(["Off by schedule until 11:30 pm"]);
});

it("answers the share button of the iPhone's own dashboard, also before the radios are known", async () => {
  app = await startApp({
    signedIn: "local",
    platform: "iPhone",
    atOnce: true,
    arrange: ({ staging }) => staging.add("/wirelessap/GetRadioInfo", { delay: 6000, times: "always" }),
  });
  // The tile sends this message right after it starts to listen, so an event sent from here on is
  // heard.
  await app.until(() => JSON.stringify(app.world.log.entries).includes("enableShareNetworkButton"));
  app.world.phone.host.send("ShareWifi");
  await app.until(() => shared().length > 0);
  expect(shared()).toEqual(["Harbour Home", "sail-away-2026"]);
  // "hide" in the log means that the web view has given way to the host's dashboard. That must not
  // happen while the dialog is open, and must happen once it is closed.
  const isHidden = () => app.world.log.entries.some(({ detail }) => detail === "hide");
  expect(isHidden()).toBe(false);
  await app.tap("Cancel");
  expect(isHidden()).toBe(true);
});

it("offers the iPhone's own dashboard no network that could not be read", async () => {
  app = await startApp({
    signedIn: "local",
    platform: "iPhone",
    atOnce: true,
    // Each answer is lost, so the collection stays empty and the tile has to take the path with
    // the error message.
    arrange: ({ staging }) => staging.add("/wirelessap/GetRadioInfo", { cut: "answer", times: "always" }),
  });
  await app.until(() => JSON.stringify(app.world.log.entries).includes("enableShareNetworkButton"));
  app.world.phone.host.send("ShareWifi");
  await app.until("Something went wrong. Please try again", 60);
  await app.tap("OK");
  await app.until(() => JSON.stringify(app.world.log.entries).includes('"hide"'));
});
