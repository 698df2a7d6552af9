/*
 * Reads and replaces the MAC filter; the whole list is checked first, so a refused request changes
 * nothing.
 */
import { type Family, Refusal } from "../call";

export const macfilter: Family = {
  "/macfilter/GetMACFilterSettings": ({ settings }) => settings.macFilter,
  "/macfilter/SetMACFilterSettings": ({ settings }, { macFilterMode, macAddresses }, call) => {
    const { maxMACAddresses } = settings.macFilter;
    if (macAddresses.length > maxMACAddresses) throw new Refusal("ErrorTooManyMACAddresses");
    if (!macAddresses.every((address) => /^([\da-f]{2}:){5}[\da-f]{2}$/i.test(address)))
      throw new Refusal("ErrorInvalidMACAddress");
    // The limit is carried over from the old settings, since it is not taken from the request.
    settings.macFilter = { macFilterMode, macAddresses, maxMACAddresses };
    call.interrupts("WirelessInterruption");
  },
};
