/*
 * Turns the speed check's shared record into the piece of screen that reports on it. The cases are
 * tried in order: a running check hides any earlier error, then a switched-off priority shows the
 * error or nothing, and finally the stored speed is shown. Nothing here listens for changes, so
 * the caller must draw again when the record changes.
 */
import { html, nothing } from "lit-html";
import { alreadyRunning } from "../../../corvex-lib/corvex-util/healthCheckMonitor";
import { devPriSpeedTestModel } from "../../../extensions/models/account/speedTest";
import { markup, t } from "../../../runtime/text/translate";
import { storedSpeed } from "./speedCheck";

/** Why a check failed. The given lines stand unless the router was busy. */
export function speedError(code: string, problem: string, advice: string) {
  const lines =
    code === alreadyRunning
      ? [t("Speed check is busy right now."), t("Try again in a bit.")]
      : [problem, advice];
  return html`<p class="card padded errorMsg" role="alert">${lines[0]}<br />${lines[1]}</p>`;
}

/** What the speed check is doing, or the speed that it has found */
export function speedArea(isOn: boolean) {
  const { running, error, errorCode } = devPriSpeedTestModel.attributes;
  if (running) {
    // Off without an error means that the switch was turned off during the check. After a failure,
    // priority may already be off while the record still counts as running, so the error keeps the
    // first text.
    const progress =
      isOn || error
        ? t("We are running a speed check to ensure the best performance of your device prioritization...")
        : t("We are shutting down speed check...");
    return html`<div class="card padded speedProgress" role="status"><div class="spinner"></div><p>${progress}</p></div>`;
  }
  // A failed check switches priority off, which is why its error is shown in this state.
  if (!isOn) {
    if (!error) return nothing;
    return speedError(
      errorCode,
      t("We had a problem measuring your available speed."),
      t("Try turning the feature on again."),
    );
  }
  const speed = storedSpeed();
  if (!speed) return nothing;
  const label = t("{autoDownloadSpeedVal} Mbps", { autoDownloadSpeedVal: speed });
  const autoDownloadSpeed = html`<button class="speedLink navigate" data-view="manualSpeedTest">${label}</button>`;
  return html`
    <p class="card padded">
      ${markup("We are prioritizing your devices based on a speed of <span>{autoDownloadSpeed}</span>.", { autoDownloadSpeed })}
    </p>
  `;
}
