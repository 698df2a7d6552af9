/** Where `BACK` leads from a state with several ways in */
export type GoBack =
  | "CALLSUPPORT"
  | "MODEMCANTCOMMUNICATE"
  | "MODEMLIGHTSON"
  | "MODEMRESTART"
  | "MODEMUNABLETOCONNECT"
  | "MODEMUNPLUG"
  | "UNPLUGGED";

export type ModemState =
  | "wiring"
  | "modemRestart"
  | "modemUnplug"
  | "modemLightsOff"
  | "modemLightsOn"
  | "modemPlugin"
  | "modemIdentify";

/** The middle of a modem's restart. Setup and the monitor differ only in how they enter and leave it. */
export const modemSteps = {
  modemUnplug: {
    on: {
      BACK: { target: "modemRestart" },
      NEXT: { target: "modemLightsOff" },
      IDENTIFYMODEM: { target: "modemIdentify", set: { goBack: "MODEMUNPLUG" } },
    },
  },
  modemLightsOff: {
    on: {
      BACK: { target: "modemUnplug" },
      NEXT: { target: "modemPlugin" },
      LIGHTSON: { target: "modemLightsOn" },
    },
  },
  modemLightsOn: {
    on: {
      BACK: { target: "modemLightsOff" },
      IDENTIFYMODEM: { target: "modemIdentify", set: { goBack: "MODEMLIGHTSON" } },
    },
  },
  modemIdentify: {
    on: { BACK: [{ when: { goBack: "MODEMLIGHTSON" }, target: "modemLightsOn" }, { target: "modemUnplug" }] },
  },
} as const;
