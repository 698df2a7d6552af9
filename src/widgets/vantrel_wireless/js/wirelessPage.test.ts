/*
 * Drives the Wi-Fi page in the simulated app and checks what it shows, what it asks and what
 * reaches the router. `openPage` sets the shared `app` and `screen`, which the small helpers read
 * when they are called, so it has to run before them; the test of the schedule's notice starts the
 * app itself. Fields are addressed by the path of their setting, and buttons by selector. A save
 * goes from the tap through a question, where there is one, to `spinnerTexts`, after which the
 * banner can be read.
 */
import { describe, expect, it, vi } from "vitest";
import type { StartOptions } from "../../../../testing/arrange";
import { settingsScreen } from "../../../../testing/settingsScreen";
import { type App, startApp } from "../../../../testing/startApp";

let app: App;
let screen: ReturnType<typeof settingsScreen>;

const ssid = "settings.ssid";
const passphrase = "settings.wpaPersonalSettings.passphrase";
const setRadios = "/wirelessap/SetRadioSettings";
const radioSettings = () => app.world.router.settings.radios.radios.map(({ settings }) => settings);
/**
 * Counts the requests that would change the radios. Zero shows that a cancelled save sent nothing.
 */
const written = () => app.world.log.entries.filter(({ what }) => what === setRadios).length;

async function openPage(options?: StartOptions) {
  // The options come last, so a test can replace the local sign-in or the screen.
  app = await startApp({ signedIn: "local", screen: "vantrel_wireless", ...options });
  screen = settingsScreen(app);
  await app.wait(2);
  return screen;
}

/**
 * The class name itself contains a dot, which has to be escaped in the selector, and the backslash
 * once more in the string.
 */
const names = () => app.texts(".display-settings\\.ssid .value");

describe("a mesh", () => {
  it("gets the new name and password on every radio, and takes the phone along", async () => {
    const { type, tap } = await openPage();
    await type(ssid, "Sea breeze");
    await type(passphrase, "row-away-2026");
    await tap(".save");
    await tap(".confirm");
    // Has to be read while the save is still running, before `spinnerTexts` sees it through to its
    // end.
    expect(screen.spinner()).toBe("Restarting your Wi-Fi... This could take up to a minute");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
    expect(screen.hasEdits()).toBe(false);
    expect(radioSettings()).toMatchObject(
      Array(2).fill({ ssid: "Sea breeze", wpaPersonalSettings: { passphrase: "row-away-2026" } }),
    );
    expect(app.world.phone.wifi).toBe("Sea breeze");
    const { vrex } = await import("../../../corvex-lib/corvex-vrex");
    expect(vrex.getOptions().timeoutDelayWirelessCheck).toBe(10_000);
  });

  it("asks before it throws everybody off, and sends nothing on Cancel", async () => {
    const { type, tap } = await openPage();
    await type(ssid, "Sea breeze");
    await tap(".save");
    expect(screen.dialog()).toContain("You will have to reconnect each device.");
    // This Cancel answers the question and keeps the edits. The next one, with the dialog gone,
    // belongs to the page: it drops them and brings the old name back.
    await tap(".cancel");
    expect(written()).toBe(0);
    expect(screen.hasEdits()).toBe(true);
    await tap(".cancel");
    expect(screen.page().textContent).toContain("Harbour Home");
  });

  it("gives a 6 GHz radio the nearest security that it knows", async () => {
    const { type, tap } = await openPage({
      arrange({ router: { settings } }) {
        const [low] = settings.radios.radios;
        // A deep copy, so that the changes to the new radio do not reach the one it was copied
        // from.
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
    await tap(".confirm");
    await screen.spinnerTexts();
    // The name and password go to all three radios alike, but the security type does not: the
    // third knows only WPA3-Personal and has to keep it.
    expect(radioSettings().map(({ security }) => security)).toEqual([
      "WPA2-Personal",
      "WPA2-Personal",
      "WPA3-Personal",
    ]);
    expect(radioSettings()[2]?.wpaPersonalSettings).toEqual({ passphrase: "row-away-2026" });
  });
});

it("a save that the router refuses says so, keeps what was typed, and can be repeated", async () => {
  const { field, type, tap } = await openPage({
    // Staged for one request only, which is why the second save below goes through.
    arrange: ({ staging }) => staging.add(setRadios, { result: "ErrorInvalidSSID" }),
  });
  await type(ssid, "Sea breeze");
  await tap(".save");
  await tap(".confirm");
  await screen.spinnerTexts();
  expect(screen.banner()).toBe("Your data has not been saved. Please try again.");
  // The typed name must survive the refusal and still count as an edit, so that the second save
  // has something to send without any new typing.
  expect(field(ssid).text).toBe("Sea breeze");
  expect(screen.hasEdits()).toBe(true);
  expect(app.sandbox.connectivity.getCurrentRadio()?.settings.ssid).toBeDefined();
  await tap(".save");
  await tap(".confirm");
  await screen.spinnerTexts();
  expect(screen.banner()).toBe("Saved");
  expect(radioSettings()[0]?.ssid).toBe("Sea breeze");
});

describe("a router that never comes back counts as saved", () => {
  const lost: StartOptions["arrange"] = ({ router, phone }) => {
    // The Wi-Fi never returns from its restart, so the app cannot confirm the save by reaching the
    // router again. Mobile data keeps the phone from being offline altogether.
    router.timing.wifi = Number.POSITIVE_INFINITY;
    phone.mobileData = true;
  };

  it("and somebody signed in at home is led to the new Wi-Fi", async () => {
    const { type, tap } = await openPage({ arrange: lost });
    const openConnectToSsid = vi.fn();
    // Replaced on the running app, thus after the start and before the save. The mock records the
    // call and keeps the real screen from opening.
    Object.assign(app.sandbox.connectivity, { openConnectToSsid });
    await type(ssid, "Sea breeze");
    await tap(".save");
    await tap(".confirm");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
    expect(openConnectToSsid).toHaveBeenCalledTimes(1);
    const [{ model, passwordChanged }] = openConnectToSsid.mock.calls[0] ?? [];
    // Only the name was typed, so the call must not report a changed password.
    expect([model.get(ssid), passwordChanged]).toEqual(["Sea breeze", false]);
    // Also on the radios that the page does not show
    const { radioCollection } = await import("../../../extensions/models/wireless/radioCollection");
    expect(radioCollection.map((radio) => radio.get(ssid))).toEqual(["Sea breeze", "Sea breeze"]);
  });

  it("and somebody signed in through the cloud is told how to get back", async () => {
    const { type, tap } = await openPage({ signedIn: "cloud", arrange: lost });
    const showMeHow = vi.fn();
    // The link in the banner does not open anything by itself here; it is checked through the
    // global event that it raises and the radio that this carries.
    app.sandbox.globalEvent.on("showMeHow", showMeHow);
    await type(ssid, "Sea breeze");
    await tap(".save");
    // The line goes down only after this tap, because the page was opened and filled through the
    // cloud.
    await tap(".confirm");
    // The cloud does not reach it either.
    app.world.router.isLineUp = false;
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved. Don't forget to reconnect your devices. Show me how");
    await tap(".showMeHow");
    expect(showMeHow.mock.calls[0]?.[0].model.get(ssid)).toBe("Sea breeze");
  });
});

describe("an ordinary router", () => {
  /** Three radios, of which the last two can be steered together */
  const steerable: StartOptions["arrange"] = ({ router: { settings } }) => {
    // The third radio is a copy of the 5 GHz one with an id and a name of its own, so that it is
    // visible whether its network is listed.
    const [, high] = settings.radios.radios;
    const second = structuredClone(high!);
    second.radioID = "RADIO_5GHz_2";
    second.settings.ssid = "Harbour Home 5G-2";
    settings.radios.radios.push(second);
    Object.assign(settings.radios, { supportedBandSteeringModes: ["Advanced"] });
  };

  it("has a network for each radio, but one for those that are steered together", async () => {
    const { tap } = await openPage({ scene: "plainRouter", arrange: steerable });
    expect(names()).toEqual(["Harbour Home", "Harbour Home", "Harbour Home 5G-2"]);
    await tap(".bandSteering .switch");
    // Steered together, the two 5 GHz radios appear as one network under the name of the first,
    // and "Harbour Home 5G-2" is gone from the page.
    expect(names()).toEqual(["Harbour Home", "Harbour Home"]);
    await tap(".cancel");
    expect(names()).toHaveLength(3);
    await tap(".bandSteering .switch");
    // The first save fails. Switching back afterwards has to restore the third name and leave no
    // edits, so the attempt must not leave its common name behind in the radios.
    app.world.staging.add(setRadios, { result: "_ErrorUnexpected" });
    await tap(".save");
    await screen.spinnerTexts();
    await tap(".bandSteering .switch");
    expect(names()[2]).toBe("Harbour Home 5G-2");
    expect(screen.hasEdits()).toBe(false);
    await tap(".bandSteering .switch");
    await tap(".save");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
    expect(app.world.router.settings.radios).toMatchObject({
      isBandSteeringEnabled: true,
      bandSteeringMode: "Basic",
    });
  });

  // Each row gives the names that the three radios end with and the mode of the first. "TriBand"
  // puts the first radio's name on all and moves it to the mixed mode. "Basic" joins only the two
  // 5 GHz radios and leaves the first with its name and its 802.11n.
  it.each([
    ["TriBand", ["Kitchen", "Kitchen", "Kitchen"], "802.11mixed"],
    ["Basic", ["Kitchen", "Harbour Home", "Harbour Home"], "802.11n"],
  ])(
    "that steers its bands together (%s) gets one network on them, and the phone follows",
    async (mode, left, speaks) => {
      const { tap } = await openPage({
        scene: ["plainRouter", "triBand"],
        arrange({ router: { settings } }) {
          const [low, high, second] = settings.radios.radios;
          // The first radio starts with a name and a mode unlike the others', so that it shows
          // whether steering has touched it.
          Object.assign(low!.settings, { ssid: "Kitchen", mode: "802.11n" });
          high!.radioID = "RADIO_5GHz_1";
          second!.settings.ssid = "Harbour Home 5G-2";
        },
      });
      const pick = async (chosen: string) => {
        await tap(".bandSteeringMode");
        await tap(`[value=${chosen}]`);
      };
      // Meets only the first save. The same choice is then taken back, made again and saved, this
      // time with success.
      app.world.staging.add(setRadios, { result: "_ErrorUnexpected" });
      await pick(mode);
      await tap(".save");
      await screen.spinnerTexts();
      // A refused choice that is taken back leaves nothing to save.
      await pick("Off");
      expect(screen.hasEdits()).toBe(false);

      await pick(mode);
      await tap(".save");
      await screen.spinnerTexts();
      expect(screen.banner()).toBe("Saved");
      expect(radioSettings().map((settings) => settings.ssid)).toEqual(left);
      expect(radioSettings()[0]?.mode).toBe(speaks);
      // The phone is expected on the second radio's network, which is "Kitchen" after "TriBand"
      // and "Harbour Home" after "Basic".
      expect(app.world.phone.wifi).toBe(left[1]);
    },
  );

  // `left` holds the ids of the radios that still have a name field, once the band that leads to
  // the main router is taken away.
  it.each([
    ["2.4GHz", ["RADIO_5GHz", "RADIO_6GHz"]],
    ["5GHz", ["RADIO_2.4GHz", "RADIO_6GHz"]],
  ])("in wireless bridge mode has no network on the band to the main router (%s)", async (band, left) => {
    const { type, tap } = await openPage({
      scene: "plainRouter",
      arrange({ router: { settings } }) {
        const high = structuredClone(settings.radios.radios[1]!);
        settings.radios.radios.push(Object.assign(high, { radioID: "RADIO_6GHz", band: "6GHz" }));
        // The radio of that band gets the name of the guest network. If the page still counted it
        // as a network, this clash could stop the save at the end.
        const bridge = settings.radios.radios.find((radio) => radio.band === band);
        bridge!.settings.ssid = settings.guestNetwork.radios[0]!.guestSSID;
      },
    });
    const { WanSettings } = await import("../../../extensions/models/WANSettingsModel");
    WanSettings.set("wanType", "WirelessBridge");
    const getWanStatus = async () => ({ output: { wirelessConnection: { band } } });
    Object.assign(app.sandbox.connectivity, { getWanStatus });
    // The bridge mode is set only after the page was opened. Going to another screen and back
    // makes the page take it in.
    await app.open("vantrel_wireless/wps");
    await app.back();
    // Picks only sections with a name field. The section of the bridge band has its row for the
    // advanced settings too, but a note in place of the fields.
    const named = app.all(".radio:has(.display-settings\\.ssid) .advancedSettings");
    expect(named.map(({ dataset }) => dataset["id"])).toEqual(left);
    // Nor can its name stand in the way of a save.
    await type(ssid, "Sea breeze");
    await tap(".save");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
  });

  it("whose radios are all off says when a change takes effect", async () => {
    const { type, tap } = await openPage({
      signedIn: "cloud",
      scene: "plainRouter",
      arrange: ({ router }) => {
        // With no radio on, nobody can be thrown off the Wi-Fi, so the question speaks of when the
        // change will take effect instead of reconnecting.
        for (const { settings } of router.settings.radios.radios) settings.isEnabled = false;
      },
    });
    await type(ssid, "Sea breeze");
    await tap(".save");
    expect(screen.dialog()).toContain(
      "Changes to your Wi-Fi settings will take effect when Wi-Fi comes back on.",
    );
    await tap(".cancel");
    expect(written()).toBe(0);
  });
});

it("has the notice of the schedule from the start, so that nothing moves under a finger", async () => {
  app = await startApp({
    signedIn: "local",
    arrange({ router }) {
      router.services.switch("/wirelessscheduler/WirelessScheduler", true);
      const { scheduler } = router.settings;
      scheduler.isWirelessSchedulerEnabled = true;
      for (const day of Object.keys(scheduler.wirelessSchedule)) {
        // Of the 48 half hours, 46 are on and the last two off, which gives the expected 11:00 pm
        // to 12:00 am.
        scheduler.wirelessSchedule[day as "monday"] = `${"1".repeat(46)}00`;
      }
    },
  });
  await app.wait(10);
  // Slowed down only after the app has had time to read the schedule. The notice is then looked
  // for without a wait, so it has to come from what the app already knows.
  app.world.staging.add("/locale/GetLocalTime", { delay: 3000, times: "always" });
  await app.open("vantrel_wireless");
  expect(app.texts(".notice .title")).toEqual(["Your Wi-Fi schedule: Off 11:00 pm - 12:00 am"]);
});

it("what was typed waits while the user looks at the radio's other settings", async () => {
  const { field, type, tap } = await openPage();
  const { radioCollection } = await import("../../../extensions/models/wireless/radioCollection");
  await type(ssid, "Sea breeze");
  await type(passphrase, "row-away-2026");
  // Leaves for a screen that belongs to no single radio and comes back, before the same is tried
  // with the radio's own advanced settings.
  await app.open("vantrel_wireless/wps");
  await app.back();
  expect([field(ssid).text, screen.hasEdits()]).toEqual(["Sea breeze", true]);
  await tap(".advancedSettings");
  expect(app.path).toBe("vantrel_wireless/advancedSettings");
  // The typed name is held apart from the radio's own edits while the advanced settings are open,
  // and is back in the field on return.
  expect(radioCollection.at(0)?.hasEdits).toBe(false);
  await app.back();
  field(passphrase).tap();
  await app.wait(0.5);
  expect([field(ssid).text, field(passphrase).text]).toEqual(["Sea breeze", "row-away-2026"]);
  expect(screen.hasEdits()).toBe(true);
});

// The ids "RADIO_5GHz_1" and "RADIO_5GHz" both have to lead to the label "5 GHz". In the last row
// the radio is off and is shared all the same, because it is the one that was tapped.
it.each([
  [0, "RADIO_2.4GHz", true, "2.4 GHz"],
  [1, "RADIO_5GHz_1", true, "5 GHz"],
  [1, "RADIO_5GHz", false, "5 GHz"],
] as const)(
  "shares a WEP network with the key in use (%i: %s, on: %s)",
  async (index, radioID, isEnabled, band) => {
    await openPage({
      scene: "plainRouter",
      arrange: ({ router }) => {
        const radio = router.settings.radios.radios[index]!;
        radio.radioID = radioID;
        // A passphrase would be preferred to the WEP key when the password is put together, so it
        // has to go.
        delete radio.settings.wpaPersonalSettings;
        Object.assign(radio.settings, {
          ssid: "Old printers",
          isEnabled,
          security: "WEP",
          wepSettings: { encryption: "WEP-64", txKey: 2, key1: "11111", key2: "22222", key3: "", key4: "" },
        });
      },
    });
    screen.page().querySelector<HTMLElement>(".optional-link")?.click();
    await app.wait(1);
    const shown = [...document.querySelectorAll(".infoToShare dt, .infoToShare dd")].map(
      ({ textContent }) => textContent,
    );
    // Two keys are filled and differ, so "22222" can only come from `txKey` 2. Comparing the whole
    // list also shows that no second network stands beside this one.
    expect(shown).toEqual([`${band} Wi-Fi Name`, "Old printers", `${band} Password`, "22222"]);
  },
);
