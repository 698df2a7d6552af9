/*
 * Describes the fields for the main Wi-Fi, the guest network and the MAC filter, by attribute
 * path. Passwords and keys are marked isGuarded, so they can't be copied or cut. The label of
 * guestSSID holds a {0} that needs a value before it is shown.
 */
import { text } from "../../runtime/text/translate";
import type { FieldConfig } from "./field";

/**
 * 26 leaves room for the longer WEP key written in hexadecimal: 13 bytes take 13 characters as
 * such, or 13 * 2 = 26 digits. The shorter key of 5 bytes takes 5 or 10.
 */
const key = (label: string) => ({ label, maxlength: 26, isGuarded: true }) as const;

/** `/wirelessap/WirelessAP` */
export const wirelessFields: FieldConfig = {
  "settings.ssid": { label: text("Wi-Fi Name"), kind: "name" },
  "settings.wpaPersonalSettings.passphrase": {
    label: text("Wi-Fi Password"),
    maxlength: 63,
    isGuarded: true,
  },
  "settings.wepSettings.key1": key(text("Key 1")),
  "settings.wepSettings.key2": key(text("Key 2")),
  "settings.wepSettings.key3": key(text("Key 3")),
  "settings.wepSettings.key4": key(text("Key 4")),
  "settings.wpaEnterpriseSettings.radiusServer": {
    label: text("RADIUS server"),
    placeholder: "0.0.0.0",
    maxlength: 15,
    kind: "address",
  },
  "settings.wpaEnterpriseSettings.radiusPort": { label: text("RADIUS port"), maxlength: 5, kind: "number" },
  "settings.wpaEnterpriseSettings.sharedKey": { label: text("Shared key"), maxlength: 64, isGuarded: true },
  wepPassphrase: { label: text("Passphrase"), maxlength: 63, isGuarded: true },
};

/** `/guestnetwork/GuestNetwork` */
export const guestFields: FieldConfig = {
  guestSSID: { label: text("Guest Wi-Fi Name ({0})"), kind: "name" },
  guestPassword: { label: text("Guest Password"), maxlength: 32, isGuarded: true },
  guestWPAPassphrase: { label: text("Guest Wi-Fi Password"), maxlength: 63, isGuarded: true },
};

/** `/macfilter/MACFilter` */
export const macFilterFields: FieldConfig = {
  macAddress: { label: text("MAC address"), placeholder: "00:00:00:00:00:00", maxlength: 17 },
};
