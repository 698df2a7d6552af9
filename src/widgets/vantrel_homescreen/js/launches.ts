import { device } from "../../../runtime/device";
import { sleep } from "../../../runtime/sleep";
import { local } from "../../../runtime/store";
import type { Homescreen } from "./homescreen";

const counter = "delayFeedbackCount";
const launchesBeforeAsking = 3;
/** Milliseconds in which whoever came for something has gone on to it, or a tapped notification has led there */
const settlingTime = 4000;

const launches = (): number => Number.parseInt(local.get(counter) ?? "", 10) || 0;

/** Only Android counts, so an iPhone never asks for feedback. */
export function countLaunch(): void {
  if (device.os === "android") local.set(counter, Math.min(launches() + 1, launchesBeforeAsking));
}

export async function askForFeedbackIfDue(dashboard: Homescreen): Promise<void> {
  const isAnswered = ["providedHeraldFeedback", "rejectedHeraldFeedback"].some(
    (key) => local.get(key) !== null,
  );
  if (isAnswered || launches() < launchesBeforeAsking) return;
  const { isSwitchedOn, showFeedbackRequest } = await import("./feedbackRequest");
  const isWanted = await isSwitchedOn();
  // One question at a time
  await dashboard.sandbox.notifications.optInCheck;
  await sleep(settlingTime);
  // A user who has moved on meanwhile, if only to the menu, is not interrupted.
  const isInFront = dashboard.isOpen && !dashboard.el.closest("[inert]");
  if (isWanted && isInFront) showFeedbackRequest(dashboard.sandbox);
}
