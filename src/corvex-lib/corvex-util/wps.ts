import type { Radio, RadioInfo } from "../corvex-vrex/actions/wirelessap";

const withWps = /^(None|WPA2-Personal|WPA-Mixed-Personal|WPA2\/WPA3-Mixed-Personal)$/;

function reasonsOf({ band, settings }: Radio): string[] {
  // The two 5 GHz radios share one text.
  const radio = `RADIO_${band}`;
  if (!settings.isEnabled) return [`CVX-${radio}_DISABLED`];
  // One reason stands for every generation that asks a RADIUS server.
  const security = settings.security.replace(/.*Enterprise$/, "WPA-Enterprise");
  return [
    ...(settings.broadcastSSID ? [] : [`CVX-${radio}_NOT_VISIBLE`]),
    ...(withWps.test(security) ? [] : [`CVX-${radio}_INVALID_SECURITY-${security}`]),
  ];
}

/** The standard does not reach to 6 GHz. */
const candidates = ({ radios }: Pick<RadioInfo, "radios">) => radios.filter(({ band }) => band !== "6GHz");

/** One radio that can do it is enough. */
export const isWPSAvailable = (macFilterMode: string, wireless: Pick<RadioInfo, "radios">): boolean =>
  macFilterMode === "Disabled" && candidates(wireless).some((radio) => reasonsOf(radio).length === 0);

/** Codes of everything that stands in the way. */
export const getWPSUnavailableReasons = (
  macFilterMode: string,
  wireless: Pick<RadioInfo, "radios">,
): string[] => [
  ...(macFilterMode === "Disabled" ? [] : ["CVX-MAC_FILTER_ENABLED"]),
  ...new Set(candidates(wireless).flatMap(reasonsOf)),
];
