import { html } from "lit-html";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";
import { card, closeButton } from "../../ui/dialogs/template";

/** Somebody who looks for another way in may not know that it costs the sign-in. */
export const confirmLogOut = ({ dialog }: Sandbox) =>
  dialog.alert({
    title: t("Log out"),
    message: t("Are you sure you want to log out?"),
    buttonLabels: { cancel: t("Cancel"), confirm: t("Log out") },
    baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
  });
