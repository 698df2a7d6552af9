import { text } from "../../runtime/text/translate";

/** Why WPS cannot be used. A reason that is missing here is shown as its code. */
export const wpsUnavailableReasons: Readonly<Record<string, string>> = {
  "CVX-MAC_FILTER_ENABLED": text("MAC filter enabled"),
  "CVX-WIRELESS_SCHEDULER_BLOCKING": text("Wireless scheduler blocking"),
  "CVX-RADIO_2.4GHz_DISABLED": text("2.4 GHz Wi-Fi disabled"),
  "CVX-RADIO_2.4GHz_NOT_VISIBLE": text("2.4 GHz Wi-Fi not visible"),
  "CVX-RADIO_2.4GHz_INVALID_SECURITY-WEP": text("2.4 GHz Wi-Fi invalid security WEP"),
  "CVX-RADIO_2.4GHz_INVALID_SECURITY-WPA-Personal": text("2.4 GHz Wi-Fi invalid security WPA Personal"),
  "CVX-RADIO_2.4GHz_INVALID_SECURITY-WPA3-Personal": text("2.4 GHz Wi-Fi invalid security WPA3 Personal"),
  "CVX-RADIO_2.4GHz_INVALID_SECURITY-WPA-Enterprise": text("2.4 GHz Wi-Fi invalid security WPA Enterprise"),
  "CVX-RADIO_5GHz_DISABLED": text("5 GHz Wi-Fi disabled"),
  "CVX-RADIO_5GHz_NOT_VISIBLE": text("5 GHz Wi-Fi not visible"),
  "CVX-RADIO_5GHz_INVALID_SECURITY-WEP": text("5 GHz Wi-Fi invalid security WEP"),
  "CVX-RADIO_5GHz_INVALID_SECURITY-WPA-Personal": text("5 GHz Wi-Fi invalid security WPA Personal"),
  "CVX-RADIO_5GHz_INVALID_SECURITY-WPA3-Personal": text("5 GHz Wi-Fi invalid security WPA3 Personal"),
  "CVX-RADIO_5GHz_INVALID_SECURITY-WPA-Enterprise": text("5 GHz Wi-Fi invalid security WPA Enterprise"),
};
