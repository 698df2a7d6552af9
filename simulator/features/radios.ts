/*
 * Lets devices join by WPS, steers the channel scan and gives the router further radios. A new
 * radio starts as a copy of the second in the list, so the scenes that add one need that radio to
 * be there.
 */
import type { Radio } from "../../src/corvex-lib/corvex-vrex/actions/wirelessap";
import { channelScanOf } from "../router/actions/nodes/channels";
import { admitByWps } from "../router/actions/wps";
import type { Router } from "../router/router";
import type { Scene } from "../scene";
import type { World } from "../world";

export const radioOrders = {
  /** A device pushes its WPS button, or offers its `pin`. */
  deviceTriesWps({ router }: World, { name = "New printer", pin }: { name?: string; pin?: string } = {}) {
    // Comes before any change, so a refused device leaves the list untouched.
    if (!admitByWps(router, pin)) throw new Error("no WPS session is waiting for this device");
    if (router.devices.find(name)) router.devices.setPresent(name, true);
    else router.devices.add({ name, kind: "generic-device-set" });
  },
  channelScanGoes(
    { router }: World,
    { neverEnds = false, hides }: { neverEnds?: boolean; hides?: "short" | "missing" } = {},
  ) {
    // Fields left out are reset as well: called without arguments, this order undoes an earlier
    // one.
    Object.assign(channelScanOf(router), { neverEnds, hides });
  },
};

/** A further radio, with the settings of the 5 GHz one */
function addRadio({ settings: { radios } }: Router, radioID: Radio["radioID"], band: Radio["band"]): void {
  // A deep copy, since the settings are changed in place later and would otherwise be shared by
  // both radios.
  const like = structuredClone(radios.radios[1] as Radio);
  // The last two characters make the address differ: with two radios present, the third ends in
  // "52".
  const bssid = like.bssid?.replace(/..$/, `5${radios.radios.length}`);
  radios.radios.push({ ...like, radioID, physicalRadioID: radioID, band, bssid });
}

export const radioScenes = {
  triBand: ({ router }) => {
    addRadio(router, "RADIO_5GHz_2", "5GHz");
    Object.assign(router.settings.radios, {
      isBandSteeringSupported: true,
      supportedBandSteeringModes: ["TriBand", "Basic"],
    });
  },
  /** Three bands on WPA3 and the newest standard, so that Multi-Link Operation can work */
  multiLink: ({ router }) => {
    router.services.switch("/wirelessap/MultiLinkOperation", true);
    addRadio(router, "RADIO_6GHz", "6GHz");
    // Runs after the new radio is added, so that it gets the mode and security too.
    for (const radio of router.settings.radios.radios) {
      const mode = "802.11axbe";
      Object.assign(radio, { supportedModes: [mode], defaultMixedMode: mode });
      Object.assign(radio.settings, { mode, security: "WPA3-Personal" });
    }
  },
} satisfies Record<string, Scene>;
