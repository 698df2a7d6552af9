/*
 * Holds the country setting, which must be among the supported ones; a change also resets the
 * radios and restarts the device.
 */
import { type Family, Refusal } from "../call";

export const powertable: Family = {
  "/powertable/GetPowerTableSettings": ({ settings }) => settings.powerTable,
  "/powertable/SetPowerTableSettings": ({ settings }, { country }, call) => {
    if (!settings.powerTable.supportedCountries.includes(country))
      throw new Refusal("ErrorUnsupportedCountry");
    settings.powerTable.country = country;
    // The other settings of each radio, such as its name, are kept.
    for (const radio of settings.radios.radios) {
      Object.assign(radio.settings, { channel: 0, channelWidth: "Auto" });
    }
    call.interrupts("DeviceRestart");
  },
};
