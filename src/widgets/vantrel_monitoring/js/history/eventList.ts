import { html } from "lit-html";
import { styleMap } from "lit-html/directives/style-map.js";
import { shownName } from "../../../../corvex-lib/device-manager";
import { deviceWithLocalizedId } from "../../../../extensions/motion/devices";
import { formatLocale } from "../../../../runtime/text/formats";
import { t } from "../../../../runtime/text/translate";
import { getColorCodeByDeviceId, OverallHistoryColor } from "../../../../shared/sharedMotion/colors";
import { uses24Hours } from "../../../../shared/timeZone/routerTime";
import type { MotionTimelineEvent } from "./pieces";

/** A day's motion in words, one row for each piece. `locationIDs` are those of all motion devices. */
export function eventList(pieces: readonly MotionTimelineEvent[], locationIDs: readonly (string | null)[]) {
  const clock = new Intl.DateTimeFormat(
    formatLocale(),
    uses24Hours() ? { hour: "2-digit", minute: "2-digit", hourCycle: "h23" } : { timeStyle: "short" },
  );
  const line = ({ start, duration, deviceId }: MotionTimelineEvent) => {
    const isKnown = locationIDs.some((id) => id?.toLowerCase() === deviceId);
    const device = isKnown ? deviceWithLocalizedId(deviceId) : undefined;
    const color = isKnown ? getColorCodeByDeviceId(deviceId, locationIDs) : OverallHistoryColor;
    return html`
      <li class="row" style=${styleMap({ "--stripe": `#${color}` })}>
        <span class="text">
          <span class="title"><bdi>${device ? shownName(device.deviceName) : t("Motion detected")}</bdi></span>
          <span class="subtitle">${t("{numberOfMinutes}min", { numberOfMinutes: Math.round(duration / 60) })}</span>
        </span>
        <span class="value">${clock.format(start)}</span>
      </li>
    `;
  };
  return html`<ol class="card motionEvents">${pieces.map(line)}</ol>`;
}
