/*
 * Turns the router's radio and guest settings into the networks that a phone can see. Home
 * networks need an enabled radio and a MAC filter that admits the phone; guest networks need both
 * their own switch and the common one.
 */
import type { WifiNetwork } from "../phone/wifi";
import type { Router } from "./router";

export interface AirNetwork extends WifiNetwork {
  isGuest: boolean;
}

/** The Wi-Fi networks that a router sends out with its present settings, each name once. */
export function networksOf({ address, devices, settings }: Router): AirNetwork[] {
  const { radios, guestNetwork } = settings;
  const common = { gateway: address, phoneAddress: devices.phoneAddress };
  const home = radios.radios
    .filter((radio) => radio.settings.isEnabled && devices.admitsPhone)
    .map(({ settings: { ssid, wpaPersonalSettings } }) => ({
      ...common,
      ssid,
      passphrase: wpaPersonalSettings?.passphrase,
      isGuest: false,
    }));
  const guests = guestNetwork.radios
    .filter(({ isEnabled }) => isEnabled && guestNetwork.isGuestNetworkEnabled)
    .map(({ guestSSID, guestWPAPassphrase }) => ({
      ...common,
      ssid: guestSSID,
      passphrase: guestWPAPassphrase,
      isGuest: true,
    }));
  // A map keeps the last value for a key, so a guest network with the name of a home network takes
  // its place.
  return [...new Map([...home, ...guests].map((network) => [network.ssid, network])).values()];
}
