import cloud from "icon:cloud_download";
import { html } from "lit-html";
import { isLocalizedSupport } from "../../../extensions/motion/devices";
import { Alert } from "../../../extensions/ui/dialogs/alert";
import { card, closeButton } from "../../../extensions/ui/dialogs/template";
import { navigate } from "../../../runtime/navigate";
import { markup, t } from "../../../runtime/text/translate";

/** On firmware without motion devices it asks for an update and returns true: the caller stops then. */
export function shouldShowFWUpdatePopup(): boolean {
  if (isLocalizedSupport()) return false;
  new Alert({
    classes: { main: "vantrel_monitoring" },
    dialogIcon: cloud,
    title: t("Looks like you don't have the latest firmware."),
    message: markup(
      'Make sure to <button class="link confirm">update your firmware</button> to use this feature.',
    ),
    baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
    confirmCallback: () => navigate("vantrel_router_admin"),
  }).open();
  return true;
}
