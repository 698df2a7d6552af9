import { afterEach, describe, expect, it, vi } from "vitest";
import {
  type AppOptions,
  openScreen,
  seen,
  signedInApp,
  spinnerTexts,
  tap,
} from "../../../../simulator/signedInApp";
import type { StartedApp } from "../../../../simulator/startedApp";

vi.setConfig({ testTimeout: 30_000 });

let app: StartedApp;
afterEach(() => app.end());

const setRadios = "/wirelessap/SetRadioSettings";
const radioSettings = () => app.world.router.settings.radios.radios.map(({ settings }) => settings);

/** Opens the settings of one radio, and the lists that they lead to. */
async function openRadio(options: AppOptions = {}, id = "RADIO_2.4GHz") {
  app = await signedInApp(options);
  const { radioCollection } = await import("../../../extensions/models/wireless/radioCollection");
  const { AdvancedSettings } = await import("./advancedSettings");
  const { AdvancedSettingsOptions } = await import("./advancedSettingsOptions");
  const { Security } = await import("./security");
  const page = await openScreen(app, "vantrel_wireless/advancedSettings", AdvancedSettings, {
    model: radioCollection.get(id),
  });
  const { model } = page;
  const pick = async (list: { el: HTMLElement; close(): void }, value: string) => {
    await tap(app, list.el, `[value="${value}"]`);
  };
  const leave = async (list: { el: HTMLElement; close(): void }) => {
    list.close();
    list.el.remove();
    page.open();
    await app.rest(0.5);
  };
  return {
    page,
    model,
    tap: (selector: string) => tap(app, page.el, selector),
    answer: (choice: "cancel" | "confirm") => tap(app, document, `dialog .${choice}`),
    values: () =>
      Object.fromEntries(
        [...page.el.querySelectorAll(".row")].map((row) => [
          row.querySelector(".title")?.textContent,
          row.querySelector(".value")?.textContent,
        ]),
      ),
    pick,
    leave,
    async choose(optionType: string, value: string) {
      const options = { model, optionType };
      const path = "vantrel_wireless/advancedSettingsOptions";
      const list = await openScreen(app, path, AdvancedSettingsOptions, options);
      await pick(list, value);
      await leave(list);
    },
    openSecurity: () => openScreen(app, "vantrel_wireless/security", Security, { model }),
  };
}

describe("an ordinary router", () => {
  const scene = "plainRouter";

  it("gets a channel that was picked from the list as a number", async () => {
    const { page, choose, tap, values } = await openRadio({ scene });
    expect(values()["Channel"]).toBe("Auto");
    await choose("channel", "6");
    expect(values()["Channel"]).toBe("6 - 2.437 GHz");
    expect(seen.save(page)).toBe(true);
    await tap(".save");
    expect(seen.spinner()).toBe("Restarting your Wi-Fi...This could take up to a minute");
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved");
    expect(radioSettings()[0]?.channel).toBe(6);
  });

  it("forgets what was picked on Cancel", async () => {
    const { page, choose, tap, values } = await openRadio({ scene });
    await choose("channel", "6");
    await tap(".cancel");
    expect(values()["Channel"]).toBe("Auto");
    expect(seen.save(page)).toBe(false);
  });

  it.each([
    ["is turned off once the user is sure", "confirm", {}, false],
    ["stays on when the user is not", "cancel", {}, true],
    ["is off also when the phone does not find back", "confirm", { wifi: Number.POSITIVE_INFINITY }, false],
    ["is shown as on when the router refuses", "confirm", { result: "_ErrorUnexpected" }, true],
  ] as const)("whose radio %s", async (_, choice, fate, isOn) => {
    const { page, tap, answer } = await openRadio({ scene });
    if ("wifi" in fate) app.world.router.timing.wifi = fate.wifi;
    if ("result" in fate) app.world.staging.add(setRadios, fate);
    await tap(".turnOff");
    expect(seen.dialog()).toContain("Are you sure you want to turn off Wi-Fi?");
    await answer(choice);
    await spinnerTexts(app);
    expect(page.el.querySelector(".turnOff") !== null).toBe(isOn);
    expect(page.el.querySelector(".turnOn") === null).toBe(isOn);
    expect(radioSettings()[0]?.isEnabled).toBe(isOn);
  });

  it("warns twice of WEP, and then asks for its keys", async () => {
    const arrange: AppOptions["arrange"] = ({ router: { settings } }) =>
      settings.radios.radios[0]!.supportedSecurityTypes.push("WEP");
    const { page, model, openSecurity, pick, leave, answer, tap } = await openRadio({ scene, arrange });
    const list = await openSecurity();
    await pick(list, "WEP");
    expect(seen.dialog()).toContain("You chose a risky security type");
    await answer("confirm");
    expect(seen.dialog()).toContain("Switching to WEP will disable WPS");
    expect(model?.get("settings.security")).toBe("WPA2-Personal");
    await answer("confirm");
    await leave(list);
    expect(model?.get("settings.security")).toBe("WEP");
    model?.set("wepPassphrase", "harbour");
    await tap(".generate");
    await tap(".save");
    await spinnerTexts(app);
    expect(seen.banner(page)).toBe("Saved");
    const { wepSettings, wpaPersonalSettings } = radioSettings()[0] ?? {};
    expect([wepSettings?.txKey, wepSettings?.key1.length, wpaPersonalSettings]).toEqual([1, 10, undefined]);
  });
});

describe("a mesh", () => {
  it("offers neither WEP nor the controls of a single radio", async () => {
    const arrange: AppOptions["arrange"] = ({ router: { settings } }) =>
      settings.radios.radios[0]!.supportedSecurityTypes.push("WEP");
    const { page, openSecurity, values } = await openRadio({ arrange });
    expect(values()).toEqual({
      "Security Type": "WPA2 Personal",
      "Wi-Fi Mode": "Mixed",
      "Channel Finder": undefined,
      "Dynamic Frequency Selection (DFS)": "Off",
    });
    expect(page.el.querySelector(".turnOff")).toBeNull();
    const list = await openSecurity();
    expect([...list.el.querySelectorAll("[value]")].map((item) => item.getAttribute("value"))).toEqual([
      "None",
      "WPA2-Personal",
      "WPA2/WPA3-Mixed-Personal",
      "WPA3-Personal",
    ]);
  });

  it("that Apple Home is paired with keeps the one type that Apple Home knows", async () => {
    const { openSecurity } = await openRadio();
    Object.assign(app.sandbox.homeKit, { isHomekitPaired: true, hasCheckHomeKitPaired: true });
    const { el } = await openSecurity();
    expect([...el.querySelectorAll(".row .title")].map(({ textContent }) => textContent)).toEqual([
      "WPA2 Personal",
    ]);
    expect(el.textContent).toContain(
      "Remove your router from the Apple Home app to change your security type.",
    );
  });

  it("asks twice before new security, and a radio that was to be turned on stays off on Cancel", async () => {
    const { page, tap, answer } = await openRadio({
      arrange({ router: { settings } }) {
        for (const radio of settings.radios.radios) radio.settings.security = "WPA3-Personal";
        settings.radios.radios[0]!.settings.isEnabled = false;
      },
    });
    await tap(".turnOn");
    expect(seen.dialog()).toContain("Changing security type");
    await answer("confirm");
    expect(seen.dialog()).toContain("You will have to reconnect each device.");
    await answer("cancel");
    expect(page.el.querySelector(".turnOn")).not.toBeNull();
    expect(app.asked()).not.toContain(setRadios);
  });
});
