import { beforeEach, describe, expect, it } from "vitest";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { Radio } from "../../../extensions/models/wireless/radio";
import { create } from "../../../runtime/create";
import { channelsOf, modesOf, securityTypesOf, widthsOf } from "./choices";
import { channelLabel, isRadioSteered, modeLabel } from "./labels";

const withServices = (...services: string[]) =>
  vrex.cache.keep("/core/GetDeviceInfo", { result: "OK", output: { services } } as never);

beforeEach(() => withServices());

function radio({ settings = {}, ...record }: { settings?: object; [field: string]: unknown }): Radio {
  const model = create(Radio);
  const usual = { mode: "802.11bgn", channel: 0, channelWidth: "Auto", security: "WPA2-Personal" };
  model.load({ radioID: "RADIO_2.4GHz", band: "2.4GHz", ...record, settings: { ...usual, ...settings } });
  return model;
}

describe("modes", () => {
  const supportedModes = ["802.11b", "802.11g", "802.11n", "802.11be"];

  it.each([
    ["Auto", ["802.11be", "802.11n", "802.11g", "802.11b"], []],
    ["Wide", ["802.11be", "802.11n"], ["802.11b", "802.11g"]],
    ["Wide80", ["802.11be"], ["802.11b", "802.11g", "802.11n"]],
  ])("that go with the width %s, the newest first", (channelWidth, compatible, incompatible) => {
    expect(modesOf(radio({ supportedModes, settings: { channelWidth } }), false)).toEqual({
      compatible,
      incompatible,
    });
  });

  it("of a mesh are its own mix alone", () => {
    const mesh = radio({ supportedModes, defaultMixedMode: "802.11mixed" });
    expect(modesOf(mesh, true).compatible).toEqual(["802.11mixed"]);
    expect(modesOf(mesh, false).compatible).toHaveLength(4);
  });

  it.each([
    ["802.11bgn", ["802.11bgn"], "Mixed"],
    ["802.11bgn", ["802.11bgn", "802.11mixed"], "802.11b/g/n Only"],
    ["802.11anac", ["802.11anac", "802.11anacax"], "802.11a/n/ac"],
    ["802.11gn", ["802.11mixed"], "802.11g/n Only"],
    ["802.11be", [], "802.11be"],
  ])("%s beside %j reads", (mode, modes, label) => {
    expect(modeLabel(radio({ supportedModes: modes }), mode)).toBe(label);
  });
});

describe("channels", () => {
  const low = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11];
  const wide = [3, 4, 5, 6, 7, 8, 9];
  const lists = { supportedChannels: low, supportedWideChannels: wide };
  const perWidth = [
    { channelWidth: "Standard", channels: low },
    { channelWidth: "Wide", channels: wide },
  ];

  it.each([
    [
      "a router that lists them by width",
      true,
      { supportedChannelsForChannelWidths: perWidth },
      wide,
      [1, 2, 10, 11],
    ],
    ["an older router", false, lists, wide, [1, 2, 10, 11]],
  ])("of %s, at 40 MHz", (_, isNew, record, compatible, incompatible) => {
    if (isNew) withServices("/wirelessap/WirelessAP4");
    const wideRadio = radio({ ...lists, ...record, settings: { channelWidth: "Wide", channel: 6 } });
    expect(channelsOf(wideRadio)).toEqual({ compatible, incompatible });
    expect(channelsOf(wideRadio)).toEqual({ compatible, incompatible });
  });

  it.each([
    ["2.4GHz", 0, "Auto"],
    ["2.4GHz", "11", "11 - 2.462 GHz"],
    ["2.4GHz", 14, "14 - 2.484 GHz"],
    ["5GHz", 36, "36 - 5.180 GHz"],
    ["6GHz", 5, "5 - 5.975 GHz"],
  ])("of %s: %s reads %s", (band, channel, label) => {
    expect(channelLabel(radio({ band }), channel)).toBe(label);
  });
});

it.each([
  ["802.11anac", 36, ["Auto", "Standard", "Wide", "Wide80"], []],
  ["802.11an", 36, ["Auto", "Standard", "Wide"], ["Wide80"]],
  ["802.11a", 36, ["Auto", "Standard"], ["Wide", "Wide80"]],
  ["802.11anac", 165, ["Auto", "Standard"], ["Wide", "Wide80"]],
])("the widths for %s on channel %i", (mode, channel, compatible, incompatible) => {
  const high = radio({
    radioID: "RADIO_5GHz",
    band: "5GHz",
    supportedModes: ["802.11anac"],
    supportedChannels: [36, 165],
    supportedWideChannels: [36],
    settings: { mode, channel },
  });
  expect(widthsOf(high)).toEqual({ compatible, incompatible });
});

it.each([
  ["802.11bgn", []],
  ["802.11n", ["WEP", "WPA-Personal"]],
])("the security types that do not go with %s", (mode, incompatible) => {
  const supportedSecurityTypes = ["None", "WEP", "WPA-Personal", "WPA2-Personal"];
  expect(securityTypesOf(radio({ supportedSecurityTypes, settings: { mode } })).incompatible).toEqual(
    incompatible,
  );
});

it.each([
  ["Basic", true, "2.4GHz", false],
  ["Basic", true, "5GHz", true],
  ["TriBand", true, "2.4GHz", true],
  ["TriBand", false, "5GHz", false],
] as const)("steering in mode %s, on: %s, chooses for %s: %s", (bandSteeringMode, isOn, band, isSteered) => {
  expect(isRadioSteered({ bandSteeringMode, isBandSteeringEnabled: isOn }, band)).toBe(isSteered);
});
