import type { World } from "../../simulator/world";
import type { ScreenPath } from "../../src/runtime/screenPaths";
import type { StartOptions } from "../../testing/arrange";

/** How a screen is reached. An empty row opens its path. Nothing here depends on the app's language. */
export interface Row {
  /** What the navigation brings */
  options?: object;
  /** For a screen that needs a live model: the screen of the same tour that leads to it, and the selectors to tap there */
  via?: readonly [from: ScreenPath, ...taps: string[]];
  machine?: MachineState;
  /** The path that is shown, where this one is only another name for it */
  shows?: ScreenPath;
  /** Changes the home just before the screen opens. */
  before?(world: World): void;
  /** Why the back key need not leave this screen */
  stays?: "the app starts here" | "it only leads on" | "it moves on by itself";
}

/** One start of the app, and the screens that are opened in it one after the other. */
export interface Tour {
  start: StartOptions;
  rows: Partial<Record<ScreenPath, Row>>;
}

/** What a screen is told of a machine that stands still */
interface MachineState {
  id: string;
  currentState: string;
  /** The events that the state takes */
  events: string[];
  context: object;
}

/** Makes the rows for the states of a machine's table. */
export const statesOf =
  <State extends string>(
    { id, states, on }: { id: string; states: Record<State, { on?: object }>; on?: object },
    usual: object,
  ) =>
  (currentState: State, context: object = {}): Row => ({
    machine: {
      id,
      currentState,
      events: Object.keys({ ...on, ...states[currentState].on }),
      context: { ...usual, ...context },
    },
  });
