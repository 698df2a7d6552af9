/*
 * Walks the user from the colour of a node's light to how it shines, and from there to an outcome.
 * Blue, purple and red need the second question; yellow goes straight to its explanation. BACK
 * climbs one level at a time, and from `chooseColor` it leaves through `back`.
 */
import type { TableOf } from "../../../runtime/machine";
import { back, error, finished } from "../endings";
import type { SetupContext } from "../setup/context";
import type { LightEvent, parts } from "./parts";

/**
 * The template yields nine names, three for each colour: `blue`, `blueBlinking`, `blueSolid` and
 * so on.
 */
export type State =
  | "idle"
  | "chooseColor"
  | `${"blue" | "purple" | "red"}${"" | "Blinking" | "Solid"}`
  | "yellow"
  | "finished"
  | "error"
  | "back";

/**
 * `as const` keeps the targets literal, so `askHowItShines("red")` leads to `redBlinking` or
 * `redSolid`, and both must exist in `State`.
 */
const askHowItShines = (color: "blue" | "purple" | "red") =>
  ({
    set: { color },
    on: {
      BACK: { target: "chooseColor" },
      BLINKING: { target: `${color}Blinking` },
      SOLID: { target: `${color}Solid` },
    },
  }) as const;

const DONE = { target: "finished" } as const;
/**
 * Named like its event for the shorthand in `on`. `purpleBlinking` also uses it for DONE, so both
 * events end in `error` there.
 */
const RESET = { target: "error" } as const;
/**
 * Has no target: the machine stays in its state while the app restarts.
 */
const LOGIN = { actions: ["restart"] } as const;

/** Explains a node's light. It ends in `error` when the node is to be reset. */
export const table: TableOf<SetupContext, State, LightEvent, typeof parts> = {
  id: "lightMachine",
  initial: "idle",
  states: {
    idle: { on: { START: { target: "chooseColor" } } },
    chooseColor: {
      on: {
        BACK: { target: "back" },
        BLUE: { target: "blue" },
        PURPLE: { target: "purple" },
        RED: { target: "red" },
        YELLOW: { target: "yellow" },
      },
    },
    blue: askHowItShines("blue"),
    blueBlinking: { on: { BACK: { target: "blue" }, DONE } },
    blueSolid: { on: { BACK: { target: "blue" }, DONE, RESET, LOGIN } },
    purple: askHowItShines("purple"),
    purpleBlinking: { on: { BACK: { target: "purple" }, DONE: RESET, RESET } },
    purpleSolid: { on: { BACK: { target: "purple" }, DONE } },
    red: askHowItShines("red"),
    redBlinking: { on: { BACK: { target: "red" }, RESET, LOGIN } },
    redSolid: { on: { BACK: { target: "red" }, RESET, LOGIN } },
    yellow: { set: { color: "yellow" }, on: { BACK: { target: "chooseColor" }, RESET, LOGIN } },
    finished,
    error,
    back,
  },
};
