import { afterEach, describe, expect, it, vi } from "vitest";
import { owner } from "../../../../simulator/connected";
import {
  type AppOptions,
  openScreen,
  seen,
  signedInApp,
  spinnerTexts,
  tap,
} from "../../../../simulator/signedInApp";
import type { StartedApp } from "../../../../simulator/startedApp";
import { handsOn } from "../../../extensions/ui/forms/testScreen";

vi.setConfig({ testTimeout: 30_000 });

let app: StartedApp;
afterEach(() => app.end());

const ssid = "settings.ssid";
const passphrase = "settings.wpaPersonalSettings.passphrase";
const setRadios = "/wirelessap/SetRadioSettings";
const radioSettings = () => app.world.router.settings.radios.radios.map(({ settings }) => settings);
const written = () => app.world.log.entries.filter(({ what }) => what === setRadios).length;

async function openPage(options?: AppOptions) {
  app = await signedInApp(options);
  const { WirelessPage } = await import("./wirelessPage");
  const page = await openScreen(app, "vantrel_wireless", WirelessPage);
  const field = (path: string) => handsOn(page.el, path);
  return {
    page,
    field,
    tap: (selector: string) => tap(app, page.el, selector),
    async type(path: string, text: string) {
      field(path).tap();
      field(path).type(text);
      await app.rest(0.5);
    },
    answer: (choice: "cancel" | "confirm") => tap(app, document, `dialog .${choice}`),
    names: () =>
      [...page.el.querySelectorAll(".display-settings\\.ssid .value")].map(({ textContent }) => textContent),
  };
}

describe("a mesh", () => {
  it("gets the new name and password on every radio, and takes the phone along", async () => {
    const { page, type, tap, answer } = await openPage();
    await type(ssid, "Sea breeze");
    await type(passphrase, "row-away-2026");
    await tap(".save");
    await answer("confirm");
    expect(seen.spinner()).toBe("Restarting your Wi-Fi...This could take up to a minute");
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved");
    expect(seen.save(page)).toBe(false);
    expect(radioSettings()).toMatchObject(
      Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } }),
    );
    expect(app.world.phone.wifi).toBe("Sea breeze");
    expect(app.vrex.getOptions().timeoutDelayWirelessCheck).toBe(10_000);
  });

  it("asks before it throws everybody off, and sends nothing on Cancel", async () => {
    const { page, type, tap, answer } = await openPage();
    await type(ssid, "Sea breeze");
    await tap(".save");
    expect(seen.dialog()).toContain("You will have to reconnect each device.");
    await answer("cancel");
    expect(written()).toBe(0);
    expect(seen.save(page)).toBe(true);
    await tap(".cancel");
    expect(page.el.textContent).toContain("Harbour Home");
  });

  it("gives a 6 GHz radio the nearest security that it knows", async () => {
    const { type, tap, answer } = await openPage({
      arrange({ router: { settings } }) {
        const [low] = settings.radios.radios;
        const high = structuredClone(low!);
        Object.assign(high, {
          radioID: "RADIO_6GHz",
          band: "6GHz",
          supportedSecurityTypes: ["WPA3-Personal"],
        });
        high.settings.security = "WPA3-Personal";
        settings.radios.radios.push(high);
      },
    });
    await type(passphrase, "row-away-2026");
    await tap(".save");
    await answer("confirm");
    await spinnerTexts(app);
    expect(radioSettings().map(({ security }) => security)).toEqual([
      "WPA2-Personal",
      "WPA2-Personal",
      "WPA3-Personal",
    ]);
    expect(radioSettings()[2]?.wpaPersonalSettings).toEqual({ passphrase: "row-away-2026" });
  });
});

it("a save that the router refuses says so, keeps what was typed, and can be repeated", async () => {
  const { page, field, type, tap, answer } = await openPage({
    arrange: ({ staging }) => staging.add(setRadios, { result: "ErrorInvalidSSID" }),
  });
  await type(ssid, "Sea breeze");
  await tap(".save");
  await answer("confirm");
  await spinnerTexts(app);
  expect(seen.banner(page)).toBe("Your data has not been saved. Please try again.");
  expect(field(ssid).text).toBe("Sea breeze");
  expect(seen.save(page)).toBe(true);
  expect(app.connectivity.getCurrentRadio()?.settings.ssid).toBeDefined();
  await tap(".save");
  await answer("confirm");
  await spinnerTexts(app);
  expect(seen.banner(page)).toBe("Saved");
  expect(radioSettings()[0]?.ssid).toBe("Sea breeze");
});

describe("a router that never comes back counts as saved", () => {
  const lost: AppOptions["arrange"] = ({ router, phone }) => {
    router.timing.wifi = Number.POSITIVE_INFINITY;
    phone.mobileData = true;
  };

  it("and somebody signed in at home is led to the new Wi-Fi", async () => {
    const { page, type, tap, answer } = await openPage({ arrange: lost });
    const openConnectToSsid = vi.fn();
    Object.assign(app.connectivity, { openConnectToSsid });
    await type(ssid, "Sea breeze");
    await tap(".save");
    await answer("confirm");
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved");
    expect(openConnectToSsid).toHaveBeenCalledTimes(1);
    const [{ model, passwordChanged }] = openConnectToSsid.mock.calls[0] ?? [];
    expect([model.get(ssid), passwordChanged]).toEqual(["Sea breeze", false]);
    // Also on the radios that the page does not show
    const { radioCollection } = await import("../../../extensions/models/wireless/radioCollection");
    expect(radioCollection.map((radio) => radio.get(ssid))).toEqual(["Sea breeze", "Sea breeze"]);
  });

  it("and somebody signed in through the cloud is told how to get back", async () => {
    const { page, type, tap, answer } = await openPage({ credentials: owner, arrange: lost });
    const showMeHow = vi.fn();
    app.globalEvent.on("showMeHow", showMeHow);
    await type(ssid, "Sea breeze");
    await tap(".save");
    await answer("confirm");
    // The cloud does not reach it either.
    app.world.router.isLineUp = false;
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved. Don't forget to reconnect your devices. Show me how");
    await tap(".showMeHow");
    expect(showMeHow.mock.calls[0]?.[0].model.get(ssid)).toBe("Sea breeze");
  });
});

describe("an ordinary router", () => {
  /** Three radios, of which the last two can be steered together */
  const steerable: AppOptions["arrange"] = ({ router: { settings } }) => {
    const [, high] = settings.radios.radios;
    const second = structuredClone(high!);
    second.radioID = "RADIO_5GHz_2";
    second.settings.ssid = "Harbour Home 5G-2";
    settings.radios.radios.push(second);
    Object.assign(settings.radios, { supportedBandSteeringModes: ["Advanced"] });
  };

  it("has a network for each radio, but one for those that are steered together", async () => {
    const { page, names, tap } = await openPage({ scene: "plainRouter", arrange: steerable });
    expect(names()).toEqual(["Harbour Home", "Harbour Home", "Harbour Home 5G-2"]);
    await tap(".bandSteering .switch");
    expect(names()).toEqual(["Harbour Home", "Harbour Home"]);
    await tap(".cancel");
    expect(names()).toHaveLength(3);
    await tap(".bandSteering .switch");
    await tap(".save");
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved");
    expect(app.world.router.settings.radios).toMatchObject({
      isBandSteeringEnabled: true,
      bandSteeringMode: "Basic",
    });
  });

  it.each([
    ["2.4GHz", ["RADIO_5GHz", "RADIO_6GHz"]],
    ["5GHz", ["RADIO_2.4GHz", "RADIO_6GHz"]],
  ])("in wireless bridge mode has no network on the band to the main router (%s)", async (band, left) => {
    const { page } = await openPage({
      scene: "plainRouter",
      arrange({ router: { settings } }) {
        const high = structuredClone(settings.radios.radios[1]!);
        settings.radios.radios.push(Object.assign(high, { radioID: "RADIO_6GHz", band: "6GHz" }));
      },
    });
    const { WanSettings } = await import("../../../extensions/models/WANSettingsModel");
    WanSettings.set("wanType", "WirelessBridge");
    const getWanStatus = async () => ({ output: { wirelessConnection: { band } } });
    Object.assign(app.connectivity, { getWanStatus });
    page.close();
    page.open();
    await app.rest(1);
    const named = page.$$(".radio:has(.display-settings\\.ssid) .advancedSettings");
    expect(named.map(({ dataset }) => dataset["id"])).toEqual(left);
  });

  it("whose radios are all off says when a change takes effect", async () => {
    const { type, tap, answer } = await openPage({
      credentials: owner,
      scene: "plainRouter",
      arrange: ({ router }) => {
        for (const { settings } of router.settings.radios.radios) settings.isEnabled = false;
      },
    });
    await type(ssid, "Sea breeze");
    await tap(".save");
    expect(seen.dialog()).toContain(
      "Changes to your Wi-Fi settings will take effect when Wi-Fi comes back on.",
    );
    await answer("cancel");
    expect(written()).toBe(0);
  });
});

it("what was typed waits while the user looks at the radio's other settings", async () => {
  const { page, field, type, tap } = await openPage();
  const { radioCollection } = await import("../../../extensions/models/wireless/radioCollection");
  await type(ssid, "Sea breeze");
  await type(passphrase, "row-away-2026");
  // Back from another screen
  page.close();
  page.open();
  await app.rest(1);
  expect([field(ssid).text, seen.save(page)]).toEqual(["Sea breeze", true]);
  await tap(".advancedSettings");
  expect(app.paths.at(-1)).toBe("vantrel_wireless/advancedSettings");
  expect(radioCollection.at(0)?.hasEdits).toBe(false);
  page.close();
  page.open();
  await app.rest(1);
  expect([field(ssid).text, page.model.at(0)?.get(passphrase)]).toEqual(["Sea breeze", "row-away-2026"]);
  expect(seen.save(page)).toBe(true);
});

it("shares a WEP network with the key in use", async () => {
  const { page } = await openPage({
    scene: "plainRouter",
    arrange: ({ router }) => {
      const { settings } = router.settings.radios.radios[0]!;
      delete settings.wpaPersonalSettings;
      Object.assign(settings, {
        security: "WEP",
        wepSettings: { encryption: "WEP-64", txKey: 2, key1: "11111", key2: "22222", key3: "", key4: "" },
      });
    },
  });
  page.el.querySelector<HTMLElement>(".optional-link")?.click();
  await app.rest(1);
  const shown = [...document.querySelectorAll(".infoToShare dt, .infoToShare dd")].map(
    ({ textContent }) => textContent,
  );
  expect(shown).toEqual(["2.4 GHz Wi-Fi Name", "Harbour Home", "2.4 GHz Password", "22222"]);
});
