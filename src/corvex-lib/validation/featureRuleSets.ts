import type { AttributesMarker } from "./rule";
import type { RuleSet } from "./rules";

const port: RuleSet = { required: true, integer: true, dynamicRange: [1, 65_535] };

/** Rules with fixed parameters: Wi-Fi, firewall and file sharing */
export const featureRuleSet = {
  wpaPassphrase: { required: true, minLength: 8, maxLength: 63, plainCharacters: true },
  radiusServer: { required: true, ipAddress: true },
  radiusSharedKey: { required: true, maxLength: 64 },
  wepPassphraseRules: { plainCharacters: true },
  wepKey64: { wepKey: 5 },
  wepKey128: { wepKey: 13 },
  port,
  // Both may be empty, or authentication could not be switched off. The router refuses that when it matters.
  smbUsername: { maxLength: 32, plainCharacters: true, noSurroundWhitespace: true },
  smbPassword: { maxLength: 64, plainCharacters: true },
} satisfies Record<string, RuleSet>;

/** The same for rules that look at the other attributes too */
export const featureRuleSetInterop = {
  ssid: (param) => ({ required: true, maxLength: 32, notGuestNetwork: param }),
  guestSsid: (param) => ({ required: true, maxLength: 32, notMainNetwork: param }),
  guestPassword: (param) => ({ required: true, plainCharacters: true, guestPasswordLength: param }),
  networkMode: (param) => ({ modeFitsWidth: param }),
  channel: (param) => ({ channelFitsWidth: param }),
  channelWidth: (param) => ({ widthFitsRadio: param }),
  wirelessSecurity: (param) => ({ securityFitsMode: param }),
  firstExternalPort: () => port,
  lastExternalPort: (param) => ({ ...port, afterFirstExternalPort: param }),
  firstTriggerPort: () => port,
  lastTriggerPort: (param) => ({ ...port, afterFirstTriggerPort: param }),
  firstForwardedPort: () => port,
  lastForwardedPort: (param) => ({ ...port, afterFirstForwardedPort: param }),
  requiredDomain: (param) => ({ required: true, domain: true, siteLength: param }),
} satisfies Record<string, (param: AttributesMarker) => RuleSet>;
