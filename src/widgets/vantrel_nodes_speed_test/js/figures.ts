import down from "icon:arrow_downward";
import up from "icon:arrow_upward";
import { html } from "lit-html";
import type { SpeedTestResult } from "../../../corvex-lib/corvex-vrex/actions/healthcheck";
import { speedTestModel } from "../../../extensions/models/account/speedTest";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";
import { speedText } from "../../../shared/sharedFunctions/values";
import type { Run } from "./run";

/** The upload is shown in the download's unit. */
const unitOf = ({ downloadBandwidth = 0 }: SpeedTestResult) => (downloadBandwidth > 999_000 ? "gb" : "mb");

/** The three figures as texts; dashes for one that has not been measured. */
export function textsOf(figures: SpeedTestResult): typeof speedTestModel.attributes {
  const { latency, downloadBandwidth, uploadBandwidth } = figures;
  return {
    ...speedTestModel.defaults(),
    ...(latency !== undefined && { latency: latency === 0 ? "<1" : String(latency) }),
    ...(downloadBandwidth !== undefined && { download: speedText(downloadBandwidth, unitOf(figures)) }),
    ...(uploadBandwidth !== undefined && { upload: speedText(uploadBandwidth, unitOf(figures)) }),
  };
}

/** Ten digits and the first one again, so that the loop has no seam. The style draws them: they are no text. */
const column = (start: number) => {
  const digits = Array.from({ length: 11 }, (_, place) => (start + place) % 10).join("\n");
  return html`<span data-digits=${digits}></span>`;
};

const rollingDigits = (length: number) =>
  html`<span class="rolling" aria-hidden="true">${Array.from({ length }, (_, start) => column(start))}</span>`;

export function figures({ state, figures }: Run) {
  const { latency, download, upload } = speedTestModel.attributes;
  const value = (step: Run["state"], text: string, digits: number) => html`
    <span class="number">
      ${state === step ? rollingDigits(digits) : html`<span class=${text.startsWith("-") ? "unknown" : "measured"}>${text}</span>`}
    </span>
  `;
  const unit = unitOf(figures) === "gb" ? t("Gbps") : t("Mbps");
  return html`
    <div class="card figures ${state}">
      <p class="pingSlot">${t("Ping")} ${value("ping", latency, 2)} ${t("ms")}</p>
      <p class="slot downloadSlot">
        ${value("download", download, 3)} <span>${unit}</span> <span class="name">${icon(down)} ${t("Download")}</span>
      </p>
      <p class="slot uploadSlot">
        ${value("upload", upload, 3)} <span>${unit}</span> <span class="name">${icon(up)} ${t("Upload")}</span>
      </p>
    </div>
  `;
}
