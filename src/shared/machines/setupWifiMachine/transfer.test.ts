/*
 * Checks how a new router's radios and guest radios take over what is stored of an old one's. The
 * cases pass hand-built radios straight to `transferRadios` and `transferGuests` and compare the
 * request that comes back, so neither a router nor a machine takes part.
 */
import { expect, test } from "vitest";
import type { GuestRadio } from "../../../corvex-lib/corvex-vrex/actions/guestnetwork";
import type { Radio } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import { transferGuests, transferRadios } from "./transfer";

/**
 * The id is derived from the band, so radios of the same band match. `more` is spread last and can
 * add or replace fields.
 */
const radio = (band: string, ssid: string, passphrase: string, more: object = {}, mode = "802.11n") =>
  ({
    radioID: `RADIO_${band}`,
    band,
    supportedModes: ["802.11n", "802.11ax"],
    settings: { ssid, mode, security: "WPA2-Personal", wpaPersonalSettings: { passphrase } },
    ...more,
  }) as Radio;

test.each([
  { old: ["Home", "Home"], ssid: "Home", passphrase: "first" },
  { old: ["Home", "Home fast"], ssid: "Home-6GHz", passphrase: "last" },
])(
  "a new band beside the networks $old becomes $ssid",
  ({ old: [low = "", high = ""], ssid, passphrase }) => {
    // 5GHz finds its stored radio, 6GHz finds none. With "Home" and "Home fast" it gets the first
    // name plus its band, "Home-6GHz", but the password of the last radio.
    const stored = [radio("2.4GHz", low, "first"), radio("5GHz", high, "last")];
    const { radios } = transferRadios(
      [radio("5GHz", "_Setup", "label"), radio("6GHz", "_Setup", "label")],
      stored,
    );
    expect(radios.map(({ settings }) => settings)).toMatchObject([
      { ssid: high, wpaPersonalSettings: { passphrase: "last" } },
      { ssid, wpaPersonalSettings: { passphrase } },
    ]);
  },
);

test.each([
  { old: "802.11n", offers: {}, mode: "802.11n" },
  { old: "802.11b", offers: { defaultMixedMode: "802.11mixed" }, mode: "802.11mixed" },
  { old: "802.11b", offers: {}, mode: "802.11ax" },
])("the old mode $old becomes $mode", ({ old, offers, mode }) => {
  // "own" is not among the supported modes, so a mode left untouched would show up here.
  const { radios } = transferRadios(
    [radio("5GHz", "_Setup", "label", offers, "own")],
    [radio("5GHz", "Home", "pass", {}, old)],
  );
  expect(radios[0]?.settings.mode).toBe(mode);
});

test("a guest radio that the old router lacked is on when any of its guest radios was", () => {
  const guest = (radioID: string, guestSSID: string, isEnabled: boolean) =>
    ({ radioID, guestSSID, isEnabled }) as GuestRadio;
  const readOnly = { canEnableRadio: false, unavailableReasons: ["RadioDisabled"] };
  const stored = { ...guest("RADIO_2.4GHz", "Visitors", true), ...readOnly };
  const added = { ...guest("RADIO_5GHz", "new", false), ...readOnly };
  // The expected radios lack the `readOnly` fields, so this also fails if these are sent along,
  // whether from the stored or the new radio.
  expect(transferGuests([guest("RADIO_2.4GHz", "new", false), added], [stored])).toEqual({
    isGuestNetworkEnabled: true,
    radios: [guest("RADIO_2.4GHz", "Visitors", true), guest("RADIO_5GHz", "new", true)],
  });
});
