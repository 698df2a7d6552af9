/*
 * Drives the advanced Wi-Fi settings page against a simulated router, and checks both what the
 * page shows and what the router ends up with. `openRadio` starts the app and walks to the page,
 * and the other helpers then work on the shared `app` and `screen`. One group covers an ordinary
 * router, where a single radio can be tuned and turned off. The other covers a mesh, which offers
 * fewer controls and asks more questions before it saves.
 */
import { describe, expect, it } from "vitest";
import type { StartOptions } from "../../../../testing/arrange";
import { settingsScreen } from "../../../../testing/settingsScreen";
import { type App, startApp } from "../../../../testing/startApp";
import type { Radio } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";

/**
 * Both are set anew by each test, through `openRadio` or by hand, and the helpers below must not
 * run before that.
 */
let app: App;
let screen: ReturnType<typeof settingsScreen>;

const setRadios = "/wirelessap/SetRadioSettings";
/**
 * Reads the router's side at the moment of the call, so it shows what was really saved and not
 * what the page displays.
 */
const radioSettings = () => app.world.router.settings.radios.radios.map(({ settings }) => settings);

/** Opens the settings of the 2.4 GHz radio. */
async function openRadio(options?: StartOptions) {
  // The options come last, so a test can replace the sign-in or the screen as well as add a scene.
  app = await startApp({ signedIn: "local", screen: "vantrel_wireless", ...options });
  screen = settingsScreen(app);
  await app.wait(2);
  await screen.tap(".advancedSettings");
  await app.wait(1);
  return screen;
}

/**
 * Maps the title of each row to its value. A row without a value gives `undefined`, as "Channel
 * Finder" does on a mesh.
 */
const values = () =>
  Object.fromEntries(
    app
      .all(".page .row")
      .map((row) => [row.querySelector(".title")?.textContent, row.querySelector(".value")?.textContent]),
  );

/**
 * Steps back only while a list is still open; one step too many would leave the settings page
 * itself.
 */
async function leaveList(): Promise<void> {
  if (app.path !== "vantrel_wireless/advancedSettings") await app.back();
}

async function chooseChannel(channel: number): Promise<void> {
  await screen.tap(".option[data-id=channel]");
  await screen.tap(`[value="${channel}"]`);
  await leaveList();
}

describe("an ordinary router", () => {
  const scene = "plainRouter";

  // Options carry their values as attribute text, so the 6 that reaches the router has to be
  // turned back into a number on the way.
  it("gets a channel that was picked from the list as a number", async () => {
    const { tap } = await openRadio({ scene });
    expect(values()["Channel"]).toBe("Auto");
    await chooseChannel(6);
    expect(values()["Channel"]).toBe("6 - 2.437 GHz");
    expect(screen.hasEdits()).toBe(true);
    await tap(".save");
    expect(screen.spinner()).toBe("Restarting your Wi-Fi... This could take up to a minute");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
    expect(radioSettings()[0]?.channel).toBe(6);
  });

  it("may leave out a radio's width and what it offers, and gets a width only once it is chosen", async () => {
    const arrange: StartOptions["arrange"] = ({ router: { settings } }) => {
      // TypeScript lets `delete` work only on optional properties, hence the cast to a partial
      // radio.
      const [radio] = settings.radios.radios as [Partial<Radio> & Pick<Radio, "settings">];
      delete radio.settings.channelWidth;
      delete radio.supportedModes;
      delete radio.supportedSecurityTypes;
    };
    const { tap } = await openRadio({ scene, arrange });
    // The row has to be there with no value; the array keeps the title from being read as a path.
    expect(values()).toHaveProperty(["Channel width"], undefined);
    await chooseChannel(6);
    await tap(".save");
    await screen.spinnerTexts();
    expect(radioSettings()[0]).toMatchObject({ channel: 6, ssid: "Harbour Home" });
    // Saving the channel must not send a width that the router never reported.
    expect(radioSettings()[0]).not.toHaveProperty("channelWidth");

    await tap(".option[data-id=channelWidth]");
    await tap('[value="Standard"]');
    await leaveList();
    await tap(".save");
    await screen.spinnerTexts();
    expect(radioSettings()[0]?.channelWidth).toBe("Standard");
  });

  it("forgets what was picked on Cancel", async () => {
    const { tap } = await openRadio({ scene });
    await chooseChannel(6);
    await tap(".cancel");
    expect(values()["Channel"]).toBe("Auto");
    expect(screen.hasEdits()).toBe(false);
  });

  // Each row gives the answer to the dialog, what then happens to the request, and whether the
  // radio is on afterwards. In the third the router has obeyed and only the phone stays away, so
  // the radio counts as off; in the fourth the refusal has to put the page back to on.
  it.each([
    ["is turned off once the user is sure", "confirm", {}, false],
    ["stays on when the user is not", "cancel", {}, true],
    ["is off also when the phone does not find back", "confirm", { wifi: Number.POSITIVE_INFINITY }, false],
    ["is shown as on when the router refuses", "confirm", { result: "_ErrorUnexpected" }, true],
  ] as const)("whose radio %s", async (_, choice, fate, isOn) => {
    const { tap } = await openRadio({ scene });
    // With an infinite time the Wi-Fi does not come back for the phone.
    if ("wifi" in fate) app.world.router.timing.wifi = fate.wifi;
    if ("result" in fate) app.world.staging.add(setRadios, fate);
    await tap(".turnOff");
    expect(screen.dialog()).toContain("Are you sure you want to turn off Wi-Fi?");
    await tap(`.${choice}`);
    await screen.spinnerTexts();
    // Just one of the two buttons may be shown: for `isOn` true, `.turnOff` exists and `.turnOn`
    // is missing, and the other way round for false.
    expect(screen.page().querySelector(".turnOff") !== null).toBe(isOn);
    expect(screen.page().querySelector(".turnOn") === null).toBe(isOn);
    expect(radioSettings()[0]?.isEnabled).toBe(isOn);
  });

  // `firstOff` is the index from which radios are switched off: 1 turns off both 5 GHz radios, 2
  // only the last one. The 2.4 GHz radio at index 0 stays on in both cases.
  it.each([
    { off: "both are", firstOff: 1 },
    { off: "only the second is", firstOff: 2 },
  ])(
    "turns on every radio of a network to whose second the guest page leads, when $off off",
    async ({ firstOff }) => {
      app = await startApp({
        signedIn: "local",
        scene: [scene, "triBand"],
        screen: "vantrel_guest_access",
        arrange({ router: { settings } }) {
          Object.assign(settings.radios, { isBandSteeringEnabled: true, bandSteeringMode: "Basic" });
          for (const radio of settings.radios.radios.slice(firstOff)) radio.settings.isEnabled = false;
          const guests = settings.guestNetwork.radios;
          // The guest page needs an entry for the third radio too. The deep clone keeps it from
          // sharing nested objects with the entry it is made from.
          guests.push({ ...structuredClone(guests[1]!), radioID: "RADIO_5GHz_2" });
        },
      });
      screen = settingsScreen(app);
      await app.wait(2);
      await screen.tap(".wifiRadio[data-id=RADIO_5GHz_2]");
      // The label names both bands although the guest page led to the second radio, because the
      // settings page works on the radio that leads the pair.
      await app.tap("Turn on 5 GHz₁ + 5 GHz₂ bands Wi-Fi");
      await screen.spinnerTexts();
      expect(radioSettings().map(({ isEnabled }) => isEnabled)).toEqual([true, true, true]);
    },
  );

  it("warns twice of WEP, and then asks for its keys", async () => {
    // The router has to offer WEP itself before the list can show it.
    const arrange: StartOptions["arrange"] = ({ router: { settings } }) =>
      settings.radios.radios[0]!.supportedSecurityTypes.push("WEP");
    const { tap } = await openRadio({ scene, arrange });
    await tap(".securityType");
    await tap('[value="WEP"]');
    expect(screen.dialog()).toContain("You chose a risky security type");
    await tap(".confirm");
    expect(screen.dialog()).toContain("Switching to WEP will disable WPS");
    // After the first confirmation the old type is still the selected one; only the second makes
    // the change.
    expect(screen.page().querySelector("[aria-checked=true]")?.getAttribute("value")).toBe("WPA2-Personal");
    await tap(".confirm");
    await leaveList();
    expect(values()["Security Type"]).toBe("WEP");
    await tap(".save");
    // Saving with empty keys is stopped by a single error, though four key fields are drawn.
    expect(app.texts(".error:not(:empty)")).toEqual(["This field can't be empty."]);
    await screen.type("settings.wepSettings.key1", "oyste");
    await tap(".generate");
    // Without a passphrase, Generate must leave the typed key alone and explain itself instead.
    expect(screen.field("settings.wepSettings.key1").text).toBe("oyste");
    await app.sees("create a passphrase and tap the Generate button");
    await screen.type("wepPassphrase", "harbour");
    await tap(".generate");
    await tap(".save");
    await screen.spinnerTexts();
    expect(screen.banner()).toBe("Saved");
    const { wepSettings, wpaPersonalSettings } = radioSettings()[0] ?? {};
    // The typed key had 5 characters and the generated one has 10, so the length shows that it was
    // replaced. The WPA password settings must be gone along with the old type.
    expect([wepSettings?.txKey, wepSettings?.key1?.length, wpaPersonalSettings]).toEqual([1, 10, undefined]);
  });
});

describe("a mesh", () => {
  it("offers neither WEP nor the controls of a single radio", async () => {
    // The router does offer WEP here, so its absence from the list below comes from the mesh and
    // not from the radio.
    const arrange: StartOptions["arrange"] = ({ router: { settings } }) =>
      settings.radios.radios[0]!.supportedSecurityTypes.push("WEP");
    const { tap } = await openRadio({ arrange });
    expect(values()).toEqual({
      "Security Type": "WPA2 Personal",
      "Wi-Fi Mode": "Mixed",
      "Channel Finder": undefined,
      "Dynamic Frequency Selection (DFS)": "Off",
    });
    expect(screen.page().querySelector(".turnOff")).toBeNull();
    await tap(".securityType");
    expect([...screen.page().querySelectorAll("[value]")].map((item) => item.getAttribute("value"))).toEqual([
      "None",
      "WPA2-Personal",
      "WPA2/WPA3-Mixed-Personal",
      "WPA3-Personal",
    ]);
  });

  it("that Apple Home is paired with keeps the one type that Apple Home knows", async () => {
    const { tap } = await openRadio();
    // Set once the app is running and before the list is opened, which is when the pairing
    // matters.
    Object.assign(app.sandbox.homeKit, { isHomekitPaired: true, hasCheckHomeKitPaired: true });
    await tap(".securityType");
    expect([...screen.page().querySelectorAll(".row .title")].map(({ textContent }) => textContent)).toEqual([
      "WPA2 Personal",
    ]);
    expect(screen.page().textContent).toContain(
      "Remove your router from the Apple Home app to change your security type.",
    );
  });

  it("that was removed from Apple Home offers all of its types after the next dashboard", async () => {
    const arrange: StartOptions["arrange"] = ({ router }) =>
      void Object.assign(router.settings.homekit, { isPaired: true });
    const { tap } = await openRadio({ platform: "iPhone", arrange });
    await tap(".securityType");
    await app.until("Remove your router from the Apple Home app");
    // The router forgets the pairing while the app still believes in it; the visit to the
    // dashboard is what brings the news.
    app.world.router.settings.homekit.isPaired = false;
    await app.open("vantrel_homescreen");
    await app.open("vantrel_wireless");
    await tap(".advancedSettings");
    await tap(".securityType");
    await app.until("WPA3 Personal");
  });

  it("that loses its password throws an iPhone off the Wi-Fi, which the app says until the user is back", async () => {
    const { tap } = await openRadio({ platform: "iPhone" });
    await tap(".securityType");
    await tap('[value="None"]');
    // This confirms the choice of an open network, and the one after Save confirms that all
    // devices will be disconnected.
    await tap(".confirm");
    await tap(".save");
    await tap(".confirm");
    await screen.spinnerTexts();
    // The save itself succeeds, and yet the phone has no Wi-Fi, since the network it knew had a
    // password.
    expect([screen.banner(), app.world.phone.wifi]).toEqual(["Saved", undefined]);
    await app.until("You aren't connected to Harbour Home", 15);
    expect(app.world.phone.joinAsUser("Harbour Home")).toBe(true);
    await app.until(() => app.path === "vantrel_wireless/advancedSettings", 30);
  });

  it("has nothing left to save once a refused security type is taken back", async () => {
    const { tap } = await openRadio();
    const pick = async (type: string) => {
      await tap(".securityType");
      await tap(`[value="${type}"]`);
      await leaveList();
    };
    // Only the router's answer is staged; both questions for WPA3 still have to be confirmed
    // before the request goes out.
    app.world.staging.add(setRadios, { result: "_ErrorUnexpected" });
    await pick("WPA3-Personal");
    await tap(".save");
    await tap(".confirm");
    await tap(".confirm");
    await screen.spinnerTexts();
    expect([screen.banner(), screen.hasEdits()]).toEqual([
      "Your data has not been saved. Please try again.",
      true,
    ]);
    // The failed save must not have become the new point of comparison: going back to the stored
    // WPA2 leaves no edit.
    await pick("WPA2-Personal");
    expect(screen.hasEdits()).toBe(false);
  });

  it("asks twice before new security, and a radio that was to be turned on stays off on Cancel", async () => {
    const { tap } = await openRadio({
      arrange({ router: { settings } }) {
        // The type is already the stored one, so these questions come from turning the radio on
        // and not from picking a type.
        for (const radio of settings.radios.radios) radio.settings.security = "WPA3-Personal";
        settings.radios.radios[0]!.settings.isEnabled = false;
      },
    });
    await tap(".turnOn");
    expect(screen.dialog()).toContain("Changing security type");
    await tap(".confirm");
    expect(screen.dialog()).toContain("You will have to reconnect each device.");
    await tap(".cancel");
    expect(screen.page().querySelector(".turnOn")).not.toBeNull();
    // An unchanged button alone could hide a request that was sent and undone, so the requests are
    // checked too.
    expect(app.asked()).not.toContain(setRadios);
  });
});
