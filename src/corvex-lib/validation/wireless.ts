import { t, text } from "../../runtime/text/translate";
import type { ChannelWidth } from "../corvex-vrex/actions/wirelessap";
import { type Rule, unlessEmpty } from "./rule";

/** What the rules need to know of the radio that is being edited. Channels are texts in a form. */
interface Radio {
  settings?: { mode?: string; channel?: string | number; channelWidth?: string };
  supportedWideChannels?: readonly (string | number)[];
  supportedChannelsForChannelWidths?: readonly { channelWidth: ChannelWidth; channels: readonly number[] }[];
  guestnetwork?: { radios?: readonly { guestSSID: string }[] };
}

interface GuestRadio {
  wirelessap?: { radios?: readonly { settings: { ssid: string } }[] };
}

interface GuestPassword {
  guestPasswordRestrictions?: { minLength?: number; maxLength?: number };
}

/** The slowest standard that knows the width: n brought 40 MHz, ac 80 MHz. */
function knowsWidth(mode = "", width = ""): boolean {
  const standards = mode.replace("802.11", "");
  if (standards === "mixed" || width === "Auto" || width === "Standard" || width === "") return true;
  return width === "Wide" ? /n|ac|ax|be/.test(standards) : /ac|ax|be/.test(standards);
}

function fits(channel: unknown, width: string | undefined, radio: Radio): boolean {
  // Automatic goes with everything.
  if (Number(channel) === 0 || width === "Auto" || width === undefined || width === "") return true;
  const listed = radio.supportedChannelsForChannelWidths?.find(({ channelWidth }) => channelWidth === width);
  const channels = listed?.channels ?? (width === "Standard" ? undefined : radio.supportedWideChannels);
  return channels?.some((offered) => Number(offered) === Number(channel)) ?? true;
}

const bytes = /^[\x20-\x7e]*$/;
const isKey = (key: string, length: number): boolean =>
  (key.length === length && bytes.test(key)) || (key.length === length * 2 && /^[\da-f]*$/i.test(key));

export const wirelessRules = {
  /** Letters of other languages are written in more than one way, so devices would not agree on the password. */
  plainCharacters: {
    fn: unlessEmpty((value) => bytes.test(value)),
    message: text("Use only letters, numbers and common symbols."),
    display: "dynamic",
  } as Rule<true>,
  notGuestNetwork: {
    fn: unlessEmpty((value, { guestnetwork }) =>
      (guestnetwork?.radios ?? []).every(({ guestSSID }) => guestSSID !== value),
    ),
    message: text("Your guest network already has this name."),
  } as Rule<Radio>,
  notMainNetwork: {
    fn: unlessEmpty((value, { wirelessap }) =>
      (wirelessap?.radios ?? []).every(({ settings }) => settings.ssid !== value),
    ),
    message: text("Your main network already has this name."),
  } as Rule<GuestRadio>,
  guestPasswordLength: {
    fn: unlessEmpty(
      (value, { guestPasswordRestrictions: { minLength = 4, maxLength = 32 } = {} }) =>
        value.length >= minLength && value.length <= maxLength,
    ),
    message: ({ guestPasswordRestrictions: { minLength = 4, maxLength = 32 } = {} }) =>
      t("Use {0} to {1} characters.", [minLength, maxLength]),
  } as Rule<GuestPassword>,
  /** Bytes, written as such or as hexadecimal digits */
  wepKey: {
    fn: unlessEmpty((value, length) => isKey(value, length)),
    message: (length) => t("Use {0} characters, or {1} digits from 0 to 9 and A to F.", [length, length * 2]),
  } as Rule<number>,
  modeFitsWidth: {
    fn: unlessEmpty((value, { settings }) => knowsWidth(value, settings?.channelWidth)),
    message: text("This Wi-Fi mode does not work with the channel width."),
  } as Rule<Radio>,
  /** The old ciphers end with 802.11g: a radio that speaks nothing older than n has none to fall back on. */
  securityFitsMode: {
    fn: unlessEmpty(
      (value, { settings }) =>
        !/^(WEP|WPA-(Personal|Enterprise))$/.test(value) ||
        !/^802\.11(n|ac|ax|be)$/.test(settings?.mode ?? ""),
    ),
    message: text("This security type does not work with the Wi-Fi mode."),
  } as Rule<Radio>,
  channelFitsWidth: {
    fn: unlessEmpty((value, radio) => fits(value, radio.settings?.channelWidth, radio)),
    message: text("This channel does not work with the channel width."),
  } as Rule<Radio>,
  widthFitsRadio: {
    fn: unlessEmpty(
      (value, radio) =>
        knowsWidth(radio.settings?.mode, value) && fits(radio.settings?.channel ?? 0, value, radio),
    ),
    message: text("This channel width does not work with the channel or the Wi-Fi mode."),
  } as Rule<Radio>,
};
