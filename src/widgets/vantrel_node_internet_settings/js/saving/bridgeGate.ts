/*
 * Decides whether a save that touches bridge mode may go on, and resolves to the user's answer
 * where a question is needed. Leaving bridge mode asks with a list of things to do first. Entering
 * it asks with a list of gains and losses, if the router has the needed service, and otherwise
 * offers a firmware update and ends the save. Both questions are built by the same helper, so they
 * share their layout and styling.
 */
import check from "icon:check";
import close from "icon:close";
import { html } from "lit-html";
import { isArdentMesh } from "../../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { DialogOptions } from "../../../../extensions/ui/dialogs/dialog";
import { card, closeButton } from "../../../../extensions/ui/dialogs/template";
import { icon } from "../../../../partials/icon";
import { navigate } from "../../../../runtime/navigate";
import type { Sandbox } from "../../../../runtime/sandbox";
import { t } from "../../../../runtime/text/translate";

/** Asks before a save into or out of bridge mode. False ends the save. */
export async function isBridgeCompatible({ dialog }: Sandbox, from: string, to: string): Promise<boolean> {
  // From Static to PPPoE this gives true without a dialog. From Bridge to Static the answer comes
  // from the user.
  if (to !== "Bridge") return from !== "Bridge" || dialog.alert(disablePopup());
  // Routers without this feature enter bridge mode without a question.
  if (!vrex.isFeatureSupported("Node")) return true;
  if (vrex.isServiceSupported("/router/Router9")) return dialog.alert(enablePopup());
  void new dialog.Modal({
    title: t("Firmware Update Required"),
    message: t(
      "A firmware update is required to enable bridge mode. Would you like to update your firmware now?",
    ),
    buttonLabels: { cancel: t("Close"), confirm: t("Update Firmware") },
    // The dialog's own template is replaced to put a close button in front of the card.
    baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
    // The update starts on another page, which is told by name which method to run.
    confirmCallback: () => navigate("vantrel_router_admin", { methodToCall: "startFwUpdate" }),
  }).open();
  // The dialog is not awaited. The save ends at once, while the dialog is still open, whichever
  // button is tapped later.
  return false;
}

/**
 * The mark may be a number or a template with an icon, as lit-html renders both. A point without
 * text shows its heading alone.
 */
const point = (mark: unknown, heading: string, text = "") =>
  html`<li><span class="mark">${mark}</span><span><strong>${heading}</strong> ${text}</span></li>`;

/**
 * The points are rendered in the order of the array.
 */
const popup = (title: string, points: unknown[], footnote: string, confirm: string): DialogOptions => ({
  title,
  message: html`<ol class="points">${points}</ol><p class="footnote">${footnote}</p>`,
  buttonLabels: { cancel: t("Cancel"), confirm },
  nodesPopup: true,
  classes: { main: "vantrel_node_internet_settings" },
});

/**
 * A function, so that the texts are translated when the dialog opens and not when the module
 * loads.
 */
const disablePopup = () =>
  popup(
    t("You'll need to do this first:"),
    [
      point(
        1,
        t("Move secondary nodes from your modem router to your primary node."),
        t(
          "Make sure your secondary nodes are connected to your primary node or a switch, instead of your modem router.",
        ),
      ),
      point(
        2,
        t("Move devices from your modem router to your nodes"),
        t(
          "Disconnect your devices from your modem router and connect them via Wi-Fi or ethernet to your nodes.",
        ),
      ),
      point(3, t("When you're done, tap 'Disable bridge mode' below.")),
    ],
    t(
      "Your router will temporarily lose connectivity for a minute while we make this change, then we'll get you back online.",
    ),
    t("Disable Bridge Mode"),
  );

/**
 * The model is looked up at each opening too, as it decides which features the second point names
 * as lost.
 */
const enablePopup = () =>
  popup(
    t("What happens if I enable bridge mode?"),
    [
      point(
        html`<span class="gain">${icon(check)}</span>`,
        t("You will be able to use:"),
        t(
          "Advanced features on your modem router such as port forwarding, streaming, and remote control features on some ISPs.",
        ),
      ),
      point(
        html`<span class="loss">${icon(close)}</span>`,
        t("You won't be able to use:"),
        isArdentMesh(vrex.cache.deviceInfo?.modelNumber)
          ? t("Some features on your router and modem-router, such as Kinwell and device prioritization.")
          : t(
              "Some features on your router and modem-router, such as parental controls and device prioritization.",
            ),
      ),
    ],
    t(
      "Your router will temporarily lose connectivity for a minute while we make this change. Then we'll get you back online.",
    ),
    t("Enable Bridge Mode"),
  );
