/*
 * Turns the state of a RealtimeView into markup and keeps none of its own. The header is drawn in
 * every case; below it come the waves with the legend, an error notice or the off notice. The
 * resume, legend and turn-on buttons carry only classes and data attributes, which the events of
 * MotionIndex act on.
 */
import devices from "icon:devices_other";
import errorIcon from "icon:error";
import play from "icon:play_arrow";
import sensorsOff from "icon:sensors_off";
import warning from "icon:warning";
import { html, nothing } from "lit-html";
import { getOfflineOrIncompatibleDevices } from "../../../../extensions/motion/devices";
import { icon } from "../../../../partials/icon";
import { t } from "../../../../runtime/text/translate";
import { errorCodeLink, notice } from "./notice";
import { isGeneralMotion } from "./reading";
import type { RealtimeView } from "./realtimeView";

/** The live view: its status, the waves or what stands in their place, and the legend. */
export function liveTemplate(view: RealtimeView) {
  const { engine, error, legend, reading } = view;
  const isOn = engine.config.run === true;
  const hasTrouble = legend.length > 0 && getOfflineOrIncompatibleDevices().length > 0;
  const showsWaves = isOn && !error;
  // While paused, the view still holds its last reading, but that no longer tells what happens
  // now, so no status is shown.
  const status = view.isRealtimeAvailable ? reading : undefined;
  return html`
    <div class="liveHeader">
      <div class="text">
        <p class="status ${status?.isMotion ? "motionDetected" : ""}" role="status">${status ? (status.isMotion ? t("Motion Detected") : t("No Motion")) : nothing}</p>
        ${showsWaves && hasTrouble && isGeneralMotion(legend) ? html`<p class="hint">${t("Location disabled")}</p>` : nothing}
      </div>
      <button class="iconButton manageDevices navigate" data-view="manageDevices">
        ${icon(devices, { label: t("Manage devices") })}
        ${hasTrouble ? html`<span class="warning">${icon(warning, { label: t("A motion device needs attention") })}</span>` : nothing}
      </button>
    </div>
    ${showsWaves ? [waves(view), legendOf(view)] : error ? errorNotice(error) : offNotice()}
  `;
}

/**
 * The pause button goes before the spinner, which stands only until the first reading. The chart
 * element is the same node on every redraw, so its waves are not rebuilt.
 */
function waves(view: RealtimeView) {
  const { isPauseRealtime } = view.engine.attributes;
  const overlay = isPauseRealtime
    ? html`<button class="button primary resume">${icon(play)} ${t("Resume Live Motion?")}</button>`
    : view.reading
      ? nothing
      : html`<div class="spinner vigil-loading" role="img" aria-label=${t("Please wait...")}></div>`;
  // Without a description both the role and the label are left off, and screen readers meet no
  // unnamed image.
  const description = isPauseRealtime ? "" : describe(view);
  return html`
    <div class="waveArea ${isPauseRealtime ? "paused" : ""}">
      <div class="waves" role=${description ? "img" : nothing} aria-label=${description || nothing}>${view.chart.el}</div>
      ${overlay}
    </div>
  `;
}

/** The waves in words, for a screen reader */
function describe({ reading, legend }: RealtimeView): string {
  if (!reading?.isMotion) return "";
  if (isGeneralMotion(legend)) {
    // Motion that cannot be placed gets one phrase for the strongest wave. An intensity of 45
    // gives level 3, moderate; 70 gives level 5, strong; up to 39 it is at most level 2, slight.
    const level = Math.max(...reading.waves.map(({ level }) => level));
    return level > 4 ? t("Strong motion") : level > 2 ? t("Moderate motion") : t("Slight motion");
  }
  // Otherwise each wave gets its own phrase with the device's name, by the same two thresholds.
  return reading.waves
    .map(({ id, level }) => {
      const name = legend.find(({ deviceID }) => deviceID === id)?.name ?? "";
      if (level > 4) return t("Strong motion near {name}", { name });
      return level > 2
        ? t("Moderate motion near {name}", { name })
        : t("Slight motion near {name}", { name });
    })
    .join(", ");
}

function legendOf({ legend, reading, isRealtimeAvailable }: RealtimeView) {
  if (legend.length === 0) return nothing;
  // Entries go dark during a pause, for the same reason that the status is hidden.
  const lit = isRealtimeAvailable ? reading?.lit : [];
  return html`
    <ul class="legend ${isGeneralMotion(legend) ? "general" : ""}">
      ${legend.map(
        ({ deviceID, name, color }) => html`
          <li>
            <button id="motion-${deviceID}" class="legendEntry ${lit?.includes(deviceID) ? "active" : ""}" data-id=${deviceID} style="--device: #${color}">
              <bdi>${name}</bdi>
            </button>
          </li>
        `,
      )}
    </ul>
  `;
}

/**
 * "oneDevice" is the one value that is not a display code. The others are passed on to the link,
 * which shows the code to the user.
 */
const errorNotice = (error: string) =>
  error === "oneDevice"
    ? notice(
        devices,
        t("We only see one motion device."),
        html`<p>${t("Vigil needs a minimum of 2 devices to report motion.")}</p>`,
      )
    : notice(errorIcon, t("Oops, something went wrong."), errorCodeLink(error));

/**
 * Also stands while `run` is still undefined, since the waves need an explicit true and an error
 * needs a running order.
 */
const offNotice = () =>
  notice(
    sensorsOff,
    t("Vantrel Vigil is OFF."),
    html`<button class="button primary turnOn">${t("Turn it back ON")}</button>`,
  );
