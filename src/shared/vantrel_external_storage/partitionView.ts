/*
 * Renders a drive's partitions in order of label, each as a name with a usage bar or, when its
 * file system is unsupported, as a warning with a button that leads to the help screen. The
 * warning view is exported too, because a drive that is unsupported as a whole is shown the same
 * way.
 */
import warning from "icon:warning";
import { html, nothing } from "lit-html";
import { styleMap } from "lit-html/directives/style-map.js";
import { type Partition, unsupported } from "../../extensions/models/externalStorage/drives";
import { icon } from "../../partials/icon";
import { navigate } from "../../runtime/navigate";
import { markup, t } from "../../runtime/text/translate";

/**
 * The limits belong to the higher level: 25 is already "medium" and 75 is already "high".
 */
const levelOf = (percentage: number) => (percentage < 25 ? "low" : percentage < 75 ? "medium" : "high");

/**
 * The bdi elements keep a label or size in a right-to-left script from reordering the text around
 * it.
 */
const partitionView = ({ label, used, total, percentage }: Partition) => html`
  <div class="partition">
    <bdi class="name">${label}</bdi>
    <div class="usage ${levelOf(percentage)}"><span style=${styleMap({ width: `${percentage}%` })}></span></div>
    <p class="sizes"><span>${markup("<bdi>{size}</bdi> used", { size: used })}</span> <bdi>${total}</bdi></p>
  </div>
`;

export const warningNote = (message: string) => html`<p class="warningNote">${icon(warning)} ${message}</p>`;

/**
 * Takes a partition or a whole drive: both fields have defaults, and without a partition name the
 * name line is left out.
 */
export function unsupportedView({ partitionName = "", unsupportedDeviceType = false }) {
  const [message, link] = unsupportedDeviceType
    ? [
        t("It looks like you've connected to an incompatible type of USB device."),
        t("Supported usb formats and help"),
      ]
    : [
        t("It looks like you are using an unsupported format or drive mapping on the attached device."),
        t("Supported drive formats and help"),
      ];
  return html`
    <div class="partition">
      ${partitionName ? html`<bdi class="name">${partitionName}</bdi>` : nothing} ${warningNote(message)}
      <button class="formats" @click=${() => navigate("vantrel_external_storage/helpInfo")}>${link}</button>
    </div>
  `;
}

/** In ascending order of label */
export const partitionViews = (partitions: readonly Partition[]) =>
  [...partitions]
    .sort((a, b) => Number(a.label > b.label) - Number(a.label < b.label))
    .map((partition) =>
      partition.fileSystem === unsupported ? unsupportedView(partition) : partitionView(partition),
    );
