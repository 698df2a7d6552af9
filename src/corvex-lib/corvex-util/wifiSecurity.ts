import type { Radio } from "../corvex-vrex/actions/wirelessap";

/** Open to everybody, or broken for years */
export const isWeakEncryptionType = (security: string): boolean =>
  /^(None|WEP|WPA-(Personal|Enterprise))$/.test(security);

/** 6 GHz knows no older security than these. */
const on6GHz: readonly [others: RegExp, own: string][] = [
  [/personal/i, "WPA3-Personal"],
  [/enterprise/i, "WPA3-Enterprise"],
  [/./, "Enhanced-Open-Only"],
];

/** The security that a band of a new mesh gets. 6 GHz never takes WPA2. */
export const getNodesPreferredSecurityType = (
  security: string,
  radio?: Pick<Radio, "band" | "supportedSecurityTypes">,
): string => (radio?.band === "6GHz" ? getWF6CombinedSecurityType(radio, security) : security);

/** The security of a 6 GHz radio whose network is that of radios with the given one */
export function getWF6CombinedSecurityType(
  { supportedSecurityTypes }: Pick<Radio, "supportedSecurityTypes">,
  security: string,
): string {
  if (supportedSecurityTypes.includes(security)) return security;
  return on6GHz.find(([others]) => others.test(security))?.[1] ?? security;
}
