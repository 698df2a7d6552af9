/*
 * Reads and changes the guest network and lists the devices connected to it. Guests are found
 * through the connections in the device list.
 */
import { type Family, Refusal } from "../call";
import { routerTime } from "../clock";

export const guestnetwork: Family = {
  "/guestnetwork/GetGuestNetworkSettings": ({ settings }) => settings.guestNetwork,
  "/guestnetwork/SetGuestNetworkSettings": ({ settings: { guestNetwork } }, request, call) => {
    // Every radio is checked before anything is written, so a bad second radio does not leave the
    // first one changed.
    for (const radio of request.radios) {
      if ("canEnableRadio" in radio || "unavailableReasons" in radio) throw new Refusal("_ErrorInvalidInput");
      const password = radio.guestWPAPassphrase ?? radio.guestPassword ?? "";
      // Counts bytes, not characters: 17 times "é" is 34 bytes in UTF-8 and too long.
      if (!radio.guestSSID || Buffer.byteLength(radio.guestSSID) > 32)
        throw new Refusal("ErrorInvalidGuestSSID");
      // Without `guestPassword` at least 8 characters are needed, with it 4.
      if (password.length < (radio.guestPassword === undefined ? 8 : 4)) {
        throw new Refusal("ErrorInvalidGuestPassword");
      }
    }
    guestNetwork.isGuestNetworkEnabled = request.isGuestNetworkEnabled;
    // Merged by radio id: a radio or field that the request omits keeps its value, and an unknown
    // id is ignored.
    guestNetwork.radios = guestNetwork.radios.map((known) => ({
      ...known,
      ...request.radios.find(({ radioID }) => radioID === known.radioID),
    }));
    if (request.maxSimultaneousGuests !== undefined) {
      guestNetwork.maxSimultaneousGuests = request.maxSimultaneousGuests;
    }
    call.interrupts("WirelessInterruption");
  },
  "/guestnetwork/GetGuestNetworkClients": ({ devices, settings, now }) => ({
    clients: devices.entries
      .flatMap(({ connections }) => connections)
      .filter(({ isGuest }) => isGuest)
      .map(({ ipAddress = "", macAddress }) => ({
        ipAddress,
        macAddress,
        entryTime: routerTime(settings.clock, now),
        expiryTime: routerTime(settings.clock, now + 24 * 3_600_000),
      })),
  }),
};
