import { markupText, text } from "../../runtime/text/translate";

/** A radio's band by its id. Two 5 GHz radios that are steered together count as one. */
export const radios = {
  "RADIO_2.4GHz": text("2.4 GHz band"),
  RADIO_5GHz: text("5 GHz band"),
  RADIO_5GHz_1: text("5 GHz₁ band"),
  RADIO_5GHz_2: text("5 GHz₂ band"),
  "5GHz-Basic": text("5 GHz₁ + 5 GHz₂ bands"),
  RADIO_6GHz: text("6 GHz band"),
};

/** The WEP key in use */
export const txKeys = { 1: text("1"), 2: text("2"), 3: text("3"), 4: text("4") };

export const encryption = { "WEP-64": text("WEP - 64"), "WEP-128": text("WEP - 128") };

const olderDevices = markupText("Works with older devices that connect only with original WPA standard.");
const openToAll = markupText(
  "Recommended for public use. Supported devices may access an encrypted connection without a password. Unsupported clients will connect to an unencrypted (open) network.",
);

export const securityModes = {
  None: {
    label: text("Open"),
    description: markupText("Not recommended. Anyone can connect to your network."),
  },
  Multiple: { label: text("Multiple selection") },
  WEP: {
    label: text("WEP"),
    description: markupText("Not recommended. The oldest and least secure standard."),
  },
  "WPA-Personal": { label: text("WPA Personal") },
  "WPA-Enterprise": { label: text("WPA Enterprise") },
  "WPA2-Personal": {
    label: text("WPA2 Personal"),
    description: markupText("Recommended for home use. Connect using a password. Uses AES encryption."),
  },
  "WPA2-Enterprise": {
    label: text("WPA2 Enterprise"),
    description: markupText("Recommended for office use. Log in via RADIUS server."),
  },
  "WPA-Mixed-Personal": { label: text("WPA2/WPA Mixed Personal"), description: olderDevices },
  "WPA-Mixed-Enterprise": { label: text("WPA2/WPA Mixed Enterprise"), description: olderDevices },
  "WPA2/WPA3-Mixed-Personal": {
    label: text("WPA2/WPA3 Mixed Personal"),
    description: markupText(
      "Recommended for home use ONLY if all nodes are up to date with firmware that supports WPA3/WPA2 Mixed Mode. Uses WPA3 with SAE encryption when possible, WPA2 with AES encryption for older devices. Some devices might not be able to connect at all. Use WPA2 Personal if connection problems persist.",
    ),
  },
  "WPA3-Personal": {
    label: text("WPA3 Personal Only"),
    description: markupText(
      "Not recommended unless all child nodes have WPA3 capability and are up to date with the latest firmware. Older mobile devices will not be able to connect to networks using WPA3 Only encryption.",
    ),
  },
  "WPA3-Enterprise": {
    label: text("WPA3 Enterprise"),
    description: markupText(
      "Recommended for office use. Connect via a RADIUS server with a username and password. May not support older devices. Uses GCMP-256 encryption.",
    ),
  },
  "Enhanced-Open": { label: text("Enhanced Open"), description: openToAll },
  "Enhanced-Open-Only": {
    label: text("Enhanced Open Only"),
    description: markupText(
      "Recommended for public use. Supported devices may access an encrypted connection without a password. Unsupported clients will not connect.",
    ),
  },
  "Enhanced-Open+None": { label: text("Open and Enhanced Open"), description: openToAll },
};

/** Channel 0, and any other with its frequency */
export const channel = { Auto: text("Auto"), template: text("{channel} - {frequency} GHz") };

/** A mode followed by "WithMixed": the radio also offers the newer mixed mode. */
export const networkMode = {
  "802.11b": text("802.11b Only"),
  "802.11g": text("802.11g Only"),
  "802.11n": text("802.11n Only"),
  "802.11bgn": text("Mixed"),
  "802.11bgnax": text("Mixed"),
  "802.11bg": text("802.11b/g Only"),
  "802.11bn": text("802.11b/n Only"),
  "802.11gn": text("802.11g/n Only"),
  "802.11a": text("802.11a Only"),
  "802.11an": text("Mixed"),
  "802.11ac": text("802.11ac Only"),
  "802.11ax": text("802.11ax"),
  "802.11anac": text("Mixed"),
  "802.11anacax": text("Mixed"),
  "802.11mixed": text("Mixed"),
  "802.11bgnWithMixed": text("802.11b/g/n Only"),
  "802.11bgnaxWithMixed": text("802.11b/g/n/ax Only"),
  "802.11anWithMixed": text("802.11a/n"),
  "802.11anacWithMixed": text("802.11a/n/ac"),
  "802.11anacaxWithMixed": text("802.11a/n/ac/ax"),
};

export const channelWidths = {
  Auto: text("Auto"),
  Standard: text("20 MHz Only"),
  Wide: text("40 MHz"),
  Wide80: text("80 MHz"),
  Wide160c: text("160 MHz"),
  Wide160nc: text("160 MHz"),
};

export const bandSteeringMode = {
  TriBand: {
    label: text("All band steering"),
    description: markupText("2.4 GHz + 5 GHz₁ + 5 GHz₂"),
  },
  Basic: { label: text("5 GHz band steering"), description: markupText("5 GHz₁ + 5 GHz₂") },
  Off: { label: text("Off"), description: markupText("Individual networks") },
};

export const macFilterMode = {
  Disabled: { label: text("Off"), description: markupText("Wi-Fi MAC filtering is not enabled.") },
  Allow: {
    label: text("Allow Access"),
    description: markupText("Only MAC addresses in the list are allowed to join the network."),
  },
  Deny: {
    label: text("Deny Access"),
    description: markupText("All MAC addresses except those in the list are allowed to join the network."),
  },
};
