import { globalEvent } from "../../../runtime/globalEvent";

/** The phone needs this long to be back on the router's Wi-Fi. */
const reconnectTime = 10_000;

/** What the rest of the app does, which decides when a check runs */
export const flags = {
  /** A form is being filled in. */
  isEditing: false,
  /** The app itself has cut the phone off: a restart of the router or of its Wi-Fi. */
  isInterrupted: false,
  /** That is over, and the phone may be on its way back. */
  isReturning: false,
  /** The app is in the background, where the phone may let the Wi-Fi sleep. */
  isAway: false,
  /** A poll of the device list has failed since the last check began. */
  hasPollFailed: false,
};

let clearing: ReturnType<typeof setTimeout> | undefined;

const listeners = {
  editing: () => {
    flags.isEditing = true;
  },
  "editing:stop": () => {
    flags.isEditing = false;
  },
  onPause: () => {
    flags.isAway = true;
  },
  onResume: () => {
    flags.isAway = false;
  },
  devicePollFailed: () => {
    flags.hasPollFailed = true;
  },
  uiInterruptionStarted: () => {
    clearTimeout(clearing);
    flags.isInterrupted = true;
    flags.isReturning = false;
  },
  uiInterruptionFinished: () => {
    clearTimeout(clearing);
    flags.isReturning = true;
    clearing = setTimeout(() => {
      flags.isInterrupted = false;
      flags.isReturning = false;
    }, reconnectTime);
  },
};

/** A function is registered once, so a second call changes nothing. */
export function followFlags(): void {
  for (const name of Object.keys(listeners) as (keyof typeof listeners)[]) {
    globalEvent.on(name, listeners[name]);
  }
}
