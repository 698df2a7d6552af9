import { type Family, Refusal } from "../call";

export const macfilter: Family = {
  "/macfilter/GetMACFilterSettings": ({ settings }) => settings.macFilter,
  "/macfilter/SetMACFilterSettings": ({ settings }, { macFilterMode, macAddresses }, call) => {
    const { maxMACAddresses } = settings.macFilter;
    if (macAddresses.length > maxMACAddresses) throw new Refusal("ErrorTooManyMACAddresses");
    settings.macFilter = { macFilterMode, macAddresses, maxMACAddresses };
    call.interrupts("WirelessInterruption");
  },
};
