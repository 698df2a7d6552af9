import { html } from "lit-html";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";
import { gotoAppSettings, localAccessHint } from "../../../shared/sharedFunctions/appSettings";

/** The texts of setup's spinner */
export const pleaseWait = () => ({ message: t("Please wait...") });

/** Resolves when the user has closed the message. */
export const tellConnectionNotDetected = ({ dialog }: Sandbox): Promise<unknown> =>
  dialog.alert({
    title: t("Connection not detected"),
    message: html`
      ${t("We won't be able to continue with setup until we can detect your connection to the temporary setup Wi-Fi.")}
      ${localAccessHint()}
    `,
    classes: { main: "vantrel_nodes_setup" },
    customEvents: [{ el: ".appSettings", cb: gotoAppSettings }],
    buttonLabels: { cancel: t("Back") },
  });
