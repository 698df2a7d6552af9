import { html, nothing } from "lit-html";
import routerWired from "../../../assets/products/mesh-router-wired.svg";
import modem from "../../../assets/products/modem.svg";
import modemUnplugged from "../../../assets/products/modem-unplugged.svg";
import nodeWired from "../../../assets/products/node-wired.svg";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { settings } from "../../../runtime/settings";
import { markup, t } from "../../../runtime/text/translate";
import { showOverHost } from "../../hostScreen";
import { reboot } from "../reboot";
import { HelpPanel } from "./helpPanel";

const contact = "vantrel_router_admin/chooseRegion";

const picture = (address: string) => html`<img src=${address} alt="" />`;

export interface TipsOptions {
  /** Runs when the back key has closed the tips. */
  onBack?: (() => void) | undefined;
}

/** Opens the tips for a lost internet connection. */
export function openTips(sandbox: Sandbox, onBack?: () => void): HelpPanel {
  const { connectivity } = sandbox;
  const { isNodesRouter } = connectivity;
  const canRestart = connectivity.isBehindRouter && connectivity.getCredentials().loginType === "local";
  const url = settings.supportPage;

  const steps = [
    html`
      ${picture(isNodesRouter ? nodeWired : routerWired)}
      <p>
        ${
          isNodesRouter
            ? t("Is your modem connected to the closest node?")
            : t("Is your modem connected to the yellow internet port on your router?")
        }
      </p>
      ${picture(modem)}
      <p>${t("Is your modem on and connected to the internet?")}</p>
    `,
    html`
      ${picture(modemUnplugged)}
      <p>
        ${t("If you said yes to both, try unplugging your modem, waiting 60 seconds, and plugging it back in.")}
      </p>
    `,
    canRestart
      ? html`
          <p>
            ${t("If none of those worked, tap Restart Router below. The router will restart and be inaccessible for a few minutes.")}
          </p>
          <button class="button restartRouter">${t("Restart Router")}</button>
        `
      : nothing,
    isNodesRouter
      ? html`
          <p>
            ${t("If none of that helps there is most likely an issue with your internet service provider. Contact them for support.")}
          </p>
          <p class="contact">${markup("Still not working? <a data-url='{url}'>Contact Us.</a>", { url })}</p>
        `
      : html`
          <p>
            ${t("Still not working? Call your internet service provider. Weather, accidents and other scenarios can lead to service interruptions.")}
          </p>
          <p class="contact">
            ${markup("Internet service provider can't help? <a data-url='{url}'>Contact Us.</a>", { url })}
          </p>
        `,
  ].filter((step) => step !== nothing);

  const panel = new HelpPanel({
    title: t("Troubleshooting Tips"),
    steps,
    onBack,
    events: {
      "tap .restartRouter": () => void reboot({ sandbox }).catch(() => {}),
      "tap .contact a": () => {
        panel.close();
        navigate(contact);
      },
    },
  });
  showOverHost();
  return panel;
}
