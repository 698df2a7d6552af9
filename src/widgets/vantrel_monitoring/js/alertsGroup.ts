import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { until } from "lit-html/directives/until.js";
import type { MotionEngine } from "../../../extensions/motion/engine";
import type { MotionEngineConfig } from "../../../extensions/motion/records";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

const statusTexts = new WeakMap<MotionEngineConfig, Promise<string>>();

/** The manual switch for alerts, and their schedule. Hidden for now: alerts are set up in the settings. */
export function alertsGroup({ config, isSensing }: MotionEngine) {
  return html`
    <div class="card motionAlerts ${isSensing ? "" : "motion-group-disabled"}" ?inert=${!isSensing} hidden>
      ${row({
        title: t("Motion Alerts"),
        control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(Boolean(config.running && config.notification))} />`,
      })}
      ${
        config.schedules?.length
          ? row({ title: until(statusText(config)), view: "vantrel_monitoring/scheduleList" })
          : row({
              title: t("Create a schedule"),
              subtitle: t("Get motion alerts only when you want them."),
              class: "createSchedule",
              arrow: true,
            })
      }
    </div>
  `;
}

/** The date library loads only if there is a schedule, and the text is made once for each configuration. */
function statusText(config: MotionEngineConfig): Promise<string> {
  const text =
    statusTexts.get(config) ??
    Promise.all([
      import("../../../shared/sharedMotion/scheduleTexts"),
      import("../../../shared/sharedMotion/routerClock"),
    ]).then(([texts, clock]) => texts.getUntilTextMessage(config, clock.getCurrentMinutesOfWeek()));
  statusTexts.set(config, text);
  return text;
}
