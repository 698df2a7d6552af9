// Follows the phone's own events: the app's `onResume` comes only after the sign-in was checked, and not always.

let isPaused = false;

document.addEventListener("pause", () => {
  isPaused = true;
});
// Captured, so that it is known before the app announces the return.
document.addEventListener(
  "resume",
  () => {
    isPaused = false;
  },
  { capture: true },
);

/** A late answer may open a screen while the app is put away. That screen must not connect or beat yet. */
export const isInBackground = (): boolean => isPaused;
