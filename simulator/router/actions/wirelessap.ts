/*
 * Reads and changes the radios, WPS, DFS and MLO. Changes to radios, DFS and MLO interrupt the
 * Wi-Fi; switching WPS does not.
 */
import type { RadioSettings } from "../../../src/corvex-lib/corvex-vrex/actions/wirelessap";
import { type Family, Refusal } from "../call";

/** Limits of the Wi-Fi standard. */
export function checkRadio({ ssid, wpaPersonalSettings, security }: RadioSettings): void {
  // The limit is in bytes: sixteen letters "é" already fill all 32.
  const length = Buffer.byteLength(ssid);
  if (length < 1 || length > 32) throw new Refusal("ErrorInvalidSSID");
  // A missing passphrase has length 0 and so fails for personal security; other kinds of security
  // skip the check.
  const passphrase = wpaPersonalSettings?.passphrase ?? "";
  if (/personal/i.test(security) && (passphrase.length < 8 || passphrase.length > 63)) {
    throw new Refusal("ErrorInvalidPassphrase");
  }
}

export const wirelessap: Family = {
  "/wirelessap/GetRadioInfo": ({ settings }) => settings.radios,
  "/wirelessap/SetRadioSettings": ({ settings: { radios } }, request, call) => {
    // All radios are checked before the first is written, so one bad radio leaves the others
    // unchanged too.
    for (const { settings } of request.radios) checkRadio(settings);
    for (const radio of radios.radios) {
      // Radios that the request does not name keep their settings, and an unknown radioID is
      // passed over.
      const written = request.radios.find(({ radioID }) => radioID === radio.radioID);
      if (written) radio.settings = written.settings;
    }
    const { isBandSteeringEnabled, bandSteeringMode } = request;
    // A false must be stored, so the test is for undefined: a field left out keeps its value.
    if (isBandSteeringEnabled !== undefined) radios.isBandSteeringEnabled = isBandSteeringEnabled;
    if (bandSteeringMode !== undefined) radios.bandSteeringMode = bandSteeringMode;
    call.interrupts("WirelessInterruption");
  },

  "/wirelessap/GetWPSServerSettings": ({ settings }) => settings.wps,
  "/wirelessap/SetWPSServerSettings": ({ settings }, { enabled }) => {
    settings.wps = { enabled };
  },

  "/wirelessap/GetDFSSettings": ({ settings }) => settings.dfs,
  "/wirelessap/SetDFSSettings": ({ settings }, { isDFSEnabled }, call) => {
    settings.dfs.isDFSEnabled = isDFSEnabled;
    call.interrupts("WirelessInterruption");
  },
  "/wirelessap/GetMLOSettings": ({ settings }) => settings.mlo,
  "/wirelessap/SetMLOSettings": ({ settings }, { isMLOEnabled }, call) => {
    settings.mlo.isMLOEnabled = isMLOEnabled;
    call.interrupts("WirelessInterruption");
  },
};
