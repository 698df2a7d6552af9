import close from "icon:close";
import { html, nothing, type SVGTemplateResult, type TemplateResult } from "lit-html";
import { icon } from "../../../partials/icon";
import { t } from "../../../runtime/text/translate";

/** Plain text, or a template (`markup`, `html`). A text never becomes markup. */
export type Content = string | TemplateResult | typeof nothing;

type Area = "header" | "image" | "message" | "buttons";

/** The areas of a dialog, drawn already; one without content is nothing. */
export type Areas = Readonly<Record<Area | "icon", unknown>>;

export interface AreaOptions {
  title?: Content;
  message?: Content;
  /** A picture between the title and the message. */
  image?: Content;
  /** Its element is shown in place of the message. */
  view?: { readonly el: HTMLElement };
  /** Already translated. A label that is not given makes no button. */
  buttonLabels?: { confirm?: string; cancel?: string };
  /** The confirm button stands above the cancel button. */
  nodesPopup?: boolean;
  /** As `nodesPopup`, with the cancel button as a mere text. */
  allowNotNowPopup?: boolean;
  /** Classes of the dialog and of its areas; `popupType` counts for a `pageDialog` only. */
  classes?: Partial<Record<"main" | "popupType" | Area, string>>;
  dialogIcon?: SVGTemplateResult;
  /** How the usage reports name a tap on the confirm button. */
  buttonSplunkTracking?: { confirm?: { dataSplunk: string; userAction: string } };
}

export function drawAreas(options: AreaOptions): Areas {
  const { title, message, image, view, dialogIcon, classes = {} } = options;
  const area = (name: Area, content: unknown) =>
    (content && content !== nothing) || classes[name]
      ? html`<div class="${name} ${classes[name] ?? ""}">${content || nothing}</div>`
      : nothing;
  return {
    icon: dialogIcon ? html`<div class="disc">${icon(dialogIcon)}</div>` : nothing,
    header: area("header", title && html`<h2 class="title">${title}</h2>`),
    image: area("image", image),
    message: area("message", view?.el ?? message),
    buttons: drawButtons(options),
  };
}

function drawButtons(options: AreaOptions) {
  const { buttonLabels = {}, nodesPopup, allowNotNowPopup, classes, buttonSplunkTracking } = options;
  const { confirm, cancel } = buttonLabels;
  const tracking = buttonSplunkTracking?.confirm;
  if (!confirm && !cancel) return nothing;
  const isStacked = nodesPopup || allowNotNowPopup;
  const confirmButton = confirm
    ? html`
      <button
        class="button primary confirm"
        data-splunk=${tracking?.dataSplunk ?? nothing}
        data-splunk-action=${tracking?.userAction ?? nothing}
      >${confirm}</button>
    `
    : nothing;
  const cancelButton = cancel
    ? html`<button class="button cancel ${allowNotNowPopup && !nodesPopup ? "plain" : ""}">${cancel}</button>`
    : nothing;
  return html`
    <div class="buttons ${isStacked ? "stacked" : ""} ${classes?.buttons ?? ""}">
      ${isStacked ? [confirmButton, cancelButton] : [cancelButton, confirmButton]}
    </div>
  `;
}

/** What does not fit scrolls; the buttons stay. */
export const card = ({ icon, header, image, message, buttons }: Areas) => html`
  <div class="body">${icon} ${header} ${image} ${message}</div>
  ${buttons}
`;

/** The cross in the corner. */
export const closeButton = () =>
  html`<button class="iconButton closeButton cancel" aria-label=${t("Close")}>${icon(close)}</button>`;
