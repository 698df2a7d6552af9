import { html } from "lit-html";
import picture from "../../../../assets/motion/devices.svg";
import { t } from "../../../../runtime/text/translate";
import { MotionPage } from "../motionPage";
import { illustration } from "../parts";
import { goToDeviceList } from "./goToDeviceList";
import "../../css/devices.css";

/** Tells the owner of a single node what else can sense motion. */
export class AddDevicesIntroOneNode extends MotionPage {
  override viewName = "addDevicesIntroOneNode";
  override restart = true;
  override events = { "tap .findDevices": goToDeviceList };

  override content() {
    const lines = [
      t(
        "Vantrel Vigil uses the existing WiFi signals from smart devices such as smart speakers, smart plugs, etc., to sense motion.",
      ),
      t("You can also add wireless nodes to your mesh network to use as motion-sensing devices."),
      t("Let's see if you have compatible devices."),
    ];
    return html`
      ${illustration(picture)}
      <h2 class="claim">${t("Compatible devices may already be in your home")}</h2>
      ${lines.map((line) => html`<p class="subline">${line}</p>`)}
    `;
  }

  override footer() {
    return html`<footer><button class="button primary findDevices">${t("Check for Compatible Devices")}</button></footer>`;
  }
}
