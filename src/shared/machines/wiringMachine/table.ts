import type { TableOf } from "../../../runtime/machine";
import { back, error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { parts, WiringEvent } from "./parts";

export type State =
  | "idle"
  | "chooseRouterType"
  | "isBehindMesh"
  | "isBehindLegacy"
  | "alreadyConfigured"
  | "alreadyConfiguredLegacy"
  | "legacySetup"
  | "previousInternet"
  | "explainDifference"
  | "unplugRouter"
  | "plugIn"
  | "placeInTheOpen"
  | "avoidHiding"
  | "connectToModem"
  | "wakeUp"
  | "finished"
  | "error"
  | "back";

/** The parent goes on by `error.state`. */
const handOver = (state: State) => ({ set: { error: { state } }, always: { target: "error" } }) as const;

/** Leads the user through plugging in and placing the first node. */
export const table: TableOf<SetupContext, State, WiringEvent, typeof parts> = {
  id: "wiringMachine",
  initial: "idle",
  states: {
    idle: {
      on: { START: [{ guard: "isNimbraOrIsMesh", target: "isBehindMesh" }, { target: "chooseRouterType" }] },
    },
    chooseRouterType: {
      on: {
        NIMBRA: { target: "isBehindMesh", set: { isNimbra: true }, actions: ["showNimbra"] },
        MESH: { target: "isBehindMesh", set: { isMesh: true }, actions: ["showMesh"] },
        ROUTER: { target: "isBehindLegacy" },
        BACK: { target: "back" },
      },
    },
    isBehindMesh: {
      always: [
        { when: { configuredDevice: true, isEnabled: false }, target: "alreadyConfigured" },
        { target: "previousInternet" },
      ],
    },
    isBehindLegacy: {
      always: [
        { when: { configuredDevice: true }, target: "alreadyConfiguredLegacy" },
        { target: "legacySetup" },
      ],
    },
    alreadyConfigured: handOver("alreadyConfigured"),
    alreadyConfiguredLegacy: handOver("alreadyConfiguredLegacy"),
    legacySetup: handOver("legacySetup"),

    previousInternet: {
      on: {
        BACK: { target: "chooseRouterType" },
        EXPLAINDIFFERENCE: { target: "explainDifference" },
        SEPARATE: { target: "unplugRouter" },
        SINGLE: { target: "plugIn", set: { isSingle: true } },
      },
    },
    explainDifference: { on: { BACK: { target: "previousInternet" } } },
    unplugRouter: { on: { BACK: { target: "previousInternet" }, NEXT: { target: "plugIn" } } },
    plugIn: {
      on: {
        BACK: [{ when: { isSingle: true }, target: "previousInternet" }, { target: "unplugRouter" }],
        NEXT: { target: "placeInTheOpen" },
      },
    },
    placeInTheOpen: { on: { BACK: { target: "plugIn" }, NEXT: { target: "avoidHiding" } } },
    avoidHiding: { on: { BACK: { target: "placeInTheOpen" }, NEXT: { target: "connectToModem" } } },
    connectToModem: { on: { BACK: { target: "avoidHiding" }, NEXT: { target: "wakeUp" } } },
    wakeUp: { set: { isWakingUp: true }, always: { target: "finished" } },
    finished,
    error,
    back,
  },
};
