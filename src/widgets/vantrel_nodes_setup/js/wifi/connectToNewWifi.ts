import { html } from "lit-html";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import type { Step } from "../../../../shared/stepLayout";
import { SetupPage } from "../setupPage";
import { phonePictures } from "./phonePictures";

const item = (picture: string, counter: string, ...content: unknown[]) => html`
  <div class="card padded illustrated">
    <img src=${picture} alt="" />
    <div><div class="counter">${counter}</div>${content}</div>
  </div>
`;

/** For a phone that has not joined the new Wi-Fi by itself, or has lost that of a home that gets one more node */
export class ConnectToNewWifi extends SetupPage {
  step(): Step<SetupEvent> {
    const { device, parent, currentWifi, confirmUpgrade, isAddingNodes, resumeAt } = this.context;
    // Late in a setup `device` is the child that joined last.
    const { ssid = "", passphrase = "" } = parent?.ssid ? parent : device;
    const { networks, app } = phonePictures();
    const main = ["NEXT", t("Next")] as const;
    if (isAddingNodes) {
      return {
        title: t("You aren't connected to your router"),
        lines: [t("Connect to your home WiFi to continue")],
        picture: networks,
        main,
      };
    }
    const hasFailed = this.options.machine.currentState === "connectToNewWifiError";
    // The node may never have got the new name.
    const mayBeMissing = resumeAt === "wifi";
    // The old Wi-Fi would keep the phone.
    const hasOldName = confirmUpgrade || ssid === currentWifi;
    return {
      title: t("Now let's connect to your new Wi-Fi"),
      lines: [
        hasOldName && t("Unplug your old network first."),
        hasOldName && t("If it's also your modem, leave it plugged in and turn off its Wi-Fi."),
      ],
      body: [
        item(
          networks,
          t("Step 1"),
          html`
            <p>${t("Go to your phone's settings app and select your new Wi-Fi.")}</p>
            <p class="detail selectable">${markup("Wi-Fi name: <span>{ssid}</span>", { ssid })}</p>
            <p class="detail selectable">${markup("Wi-Fi password: <span>{passphrase}</span>", { passphrase })}</p>
          `,
        ),
        item(app, t("Step 2"), html`<p>${t('Once connected, return to this app and tap "Next" below.')}</p>`),
      ],
      note:
        hasFailed &&
        html`
          <div role="alert">
            <p class="errorMsg">${t("Looks like you're not connected to your new Wi-Fi. Please follow the steps above.")}</p>
            ${mayBeMissing ? html`<p>${t("If it isn't on the list, connect to your node's setup Wi-Fi again. Its name and password are under the node.")}</p>` : ""}
          </div>
        `,
      main,
    };
  }
}
