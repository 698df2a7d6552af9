import type { WanSettings } from "../../src/corvex-lib/corvex-vrex/actions/router";

/** What the provider has told the family about its line. */
export const provider = {
  pppoe: { username: "harbour@coastline.example", password: "low-tide-42" },
  vlanID: 35,
  static: { ipAddress: "198.51.100.24", subnetMask: "255.255.255.0", gateway: "198.51.100.1" },
} as const;

const holds = (settings: object | undefined, wanted: object) =>
  Object.entries(wanted).every(([name, value]) => (settings as Record<string, unknown>)?.[name] === value);

const vlanOf = ({ wanTaggingSettings: tagging }: WanSettings) =>
  tagging?.isEnabled ? tagging.vlanTaggingSettings?.vlanID : undefined;

const isPppoe = (wan: WanSettings) => wan.wanType === "PPPoE" && holds(wan.pppoeSettings, provider.pppoe);

/** The kinds of line, each with the settings that bring it up. */
export const lines = {
  any: () => true,
  IPv6: () => true,
  DHCP: (wan) => wan.wanType === "DHCP" && vlanOf(wan) === undefined,
  PPPoE: (wan) => isPppoe(wan) && vlanOf(wan) === undefined,
  PPPoEWithVLAN: (wan) => isPppoe(wan) && vlanOf(wan) === provider.vlanID,
  Static: (wan) => wan.wanType === "Static" && holds(wan.staticSettings, provider.static),
  dead: () => false,
} satisfies Record<string, (wan: WanSettings) => boolean>;

export type LineKind = keyof typeof lines;

/** The provider's box, with its line. */
export class Modem {
  line: LineKind = "any";
  /** Its lights are on, but it lets nobody connect until it is restarted. */
  hangs = false;
  /** It has no power yet, or is starting: a cable to it is dead. */
  isOff = false;

  accepts(wan: WanSettings): boolean {
    return !this.hangs && lines[this.line](wan);
  }

  /** A router can tell a PPPoE line by itself. Of any other it knows what it was told. */
  detectedType({ wanType }: WanSettings): WanSettings["wanType"] {
    return this.line.startsWith("PPPoE") && !this.hangs ? "PPPoE" : wanType;
  }
}
