import { html } from "lit-html";
import type { Sandbox } from "../../../runtime/sandbox";
import { markup, t } from "../../../runtime/text/translate";
import type { AlertOptions } from "./alertViews";
import { HelpPanel } from "./helpPanel";

/** A small phone that shows a list of its settings, with the line to tap. */
const phone = (os: string, lines: readonly string[], chosen: string) => html`
  <div class="phonePicture ${os === "android" ? "android" : "iPhone"}" aria-hidden="true">
    ${lines.map((line) => html`<span class=${line === chosen ? "chosen" : ""}>${line}</span>`)}
  </div>
`;

/** How to get the phone back on a Wi-Fi whose name or password is new. */
export function openShowMeHow(
  sandbox: Sandbox,
  model: AlertOptions["model"],
  onClose: () => void,
): HelpPanel {
  const { os } = sandbox.device;
  const ssid = model?.get("settings.ssid") ?? "";
  const password = model?.getPassword() || " ";
  const wifi = t("Wi-Fi");
  return new HelpPanel({
    title: t("Reconnect to {ssid}", { ssid }),
    onClose,
    isStill: true,
    steps: [
      html`
        <p>${markup("Open your phone's Settings, find and tap on <span>Wi-Fi</span>")}</p>
        ${phone(os, [t("Bluetooth"), wifi, t("Notifications")], wifi)}
      `,
      html`
        <p class="selectable">
          ${markup("On your Wi-Fi list, select <span>{ssid}</span> and enter your Wi-Fi password: <span>{password}</span>", { ssid, password })}
        </p>
        ${phone(os, ["", ssid, ""], ssid)}
      `,
    ],
    end: html`
      <h2>${t("Continue enjoying your Wi-Fi")}</h2>
      <button class="button primary close">${t("Close")}</button>
    `,
  });
}
