/*
 * Offers help in two steps: a link for the foot of a screen, and a popup with a call and a chat
 * button. The buttons have no handlers here; data attributes say where they lead. Without
 * `trackedAs` both tracking attributes are absent, because lit drops an attribute whose value is
 * `nothing`.
 */
import call from "icon:call";
import chat from "icon:chat";
import chevronRight from "icon:chevron_right";
import { html, nothing } from "lit-html";
import { icon } from "../../partials/icon";
import { unbroken } from "../../partials/unbroken";
import type { Sandbox } from "../../runtime/sandbox";
import { settings } from "../../runtime/settings";
import { t } from "../../runtime/text/translate";
import { closeButton } from "./dialogs/template";
import "./help.css";

/** Leads to a screen's help. It keeps to the foot of the screen, below a longer content it follows that. */
export const helpLink = (label: string, trackedAs?: string) => html`
  <button class="helpContain" data-splunk=${trackedAs ? "sendEvent" : nothing} data-splunk-action=${trackedAs ?? nothing}>
    ${unbroken(label)} ${icon(chevronRight, { directed: true })}
  </button>
`;

/** How to reach somebody who helps. */
export function showHelpPopup({ dialog }: Sandbox): void {
  // Built at each call, so the texts and the support address are read when the popup opens.
  const ways = html`
    <p>${t("Vantrel support is just a tap away.")}</p>
    <button class="row confirm" data-view data-path="vantrel_router_admin/chooseRegion">
      ${icon(call)} <span class="text">${t("Call Vantrel Support")}</span>
    </button>
    <button class="row confirm" data-url=${settings.supportPage}>
      ${icon(chat)} <span class="text">${t("Chat with Vantrel Support")}</span>
    </button>
  `;
  void new dialog.Modal({
    title: t("We're here for you"),
    message: ways,
    classes: { main: "helpPopup" },
    // Places the close button ahead of the body, which holds just the header and these two ways.
    baseTemplate: ({ header, message }) => html`${closeButton()}<div class="body">${header} ${message}</div>`,
  }).open();
}
