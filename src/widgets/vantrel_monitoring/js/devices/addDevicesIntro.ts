/*
 * Shows a single explanatory step about compatible devices, whose main button goes on to the
 * device list through `goToDeviceList`.
 */
import picture from "../../../../assets/motion/devices.svg";
import { t } from "../../../../runtime/text/translate";
import { stepLayout } from "../../../../shared/stepLayout";
import { MotionPage } from "../motionPage";
import { goToDeviceList } from "./goToDeviceList";

/** Tells the owner of a single node what else can sense motion. */
export class AddDevicesIntroOneNode extends MotionPage {
  override viewName = "addDevicesIntroOneNode";
  override restart = true;
  /**
   * Matches any element with `data-event`, whatever its value, so a further button of that kind in
   * the layout would also go to the device list.
   */
  override events = { "tap [data-event]": goToDeviceList };

  /**
   * Replaces the whole template and not just the content, so the banners have to be handed to the
   * layout here.
   */
  override template() {
    const step = {
      leave: "back",
      title: t("Compatible devices may already be in your home"),
      lines: [
        t(
          "Vantrel Vigil uses the existing WiFi signals from smart devices such as smart speakers, smart plugs, etc., to sense motion.",
        ),
        t("You can also add wireless nodes to your mesh network to use as motion-sensing devices."),
        t("Let's see if you have compatible devices."),
      ],
      picture,
      main: ["FIND", t("Check for Compatible Devices")],
    } as const;
    return stepLayout(step, this.banners());
  }
}
