import { shake } from "../../plugins/shake";
import { globalEvent } from "../../runtime/globalEvent";
import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";

const popup = new Lazy(() => import("./sendLogsPopup"));

const shakeSensitivity = 60;
const tapCount = 6;
/** Milliseconds between two taps of a run, and pixels from its first one */
const longestPause = 300;
const widestSpread = 24;

/** Lets a shake and six quick taps open the "Send logs" popup. */
export function enableQuickFeedback(sandbox: Sandbox): void {
  const show = () => popup.run(({ displaySharePopUp }) => displaySharePopUp(sandbox));
  onQuickTaps(show);
  // The shake detector of iOS uses too much memory.
  if (sandbox.device.os === "ios") return;
  const watch = () => shake.startWatch(show, shakeSensitivity);
  watch();
  globalEvent.on("onPause", shake.stopWatch);
  globalEvent.on("onResume", watch);
}

/** Taps count on one spot of one screen, so that tapping "Next" through a flow is no run. */
function onQuickTaps(callback: () => void): void {
  let run: { x: number; y: number; lastAt: number; count: number } | undefined;
  const reset = () => {
    run = undefined;
  };
  globalEvent.on("pageChange", reset);
  globalEvent.on("page:reinitialize", reset);
  const count = ({ clientX: x, clientY: y }: PointerEvent) => {
    const now = Date.now();
    const goesOn =
      run && now - run.lastAt <= longestPause && Math.hypot(x - run.x, y - run.y) <= widestSpread;
    run = run && goesOn ? { ...run, lastAt: now, count: run.count + 1 } : { x, y, lastAt: now, count: 1 };
    if (run.count < tapCount) return;
    reset();
    callback();
  };
  document.addEventListener("pointerup", count, { capture: true, passive: true });
}
