import wifi from "icon:wifi";
import { html, nothing } from "lit-html";
import { icon } from "../../../partials/icon";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";
import { localAccessHint } from "../../../shared/sharedFunctions/appSettings";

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
        ${localAccessHint()}
      </p>
    </div>
  `;
}
