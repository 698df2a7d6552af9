import wifi from "icon:wifi";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import type { Sandbox } from "../../../runtime/sandbox";
import { markup, t } from "../../../runtime/text/translate";

/** Since iOS 14 an app reaches the local network only with the user's permission. */
export const needsLocalAccess = ({ device }: Sandbox): boolean =>
  device.os === "ios" && Number.parseInt(device.version, 10) >= 14;

export function connectHint({ connectivity }: Sandbox): string {
  const ssid = connectivity.getCurrentRadio()?.settings.ssid;
  if (!ssid) return t("To make changes to these settings, connect to your router's Wi-Fi.");
  return t("To make changes to these settings, connect to {ssid}.", { ssid });
}

/** A wrong setting takes the router off the internet, where only a phone at home can put it right. */
export function remoteNotice(sandbox: Sandbox) {
  if (sandbox.connectivity.isBehindRouter) return nothing;
  return html`
    <div class="notice">
      ${icon(wifi)}
      <p class="text">
        ${connectHint(sandbox)}
        ${needsLocalAccess(sandbox) ? markup('If you\'ve done this, <button class="appSettings">turn on local network access</button> in iOS settings.') : nothing}
      </p>
    </div>
  `;
}
