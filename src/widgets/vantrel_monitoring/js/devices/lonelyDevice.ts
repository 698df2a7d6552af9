/*
 * Tells the owner why motion cannot be sensed yet and offers the next step, which is a search for
 * devices or an introduction. The option `lonelyViewType` decides the texts, the picture and the
 * buttons. It comes with the navigation and is worked out again when the user returns from the
 * device list, as a search may have changed the reason.
 */
import cactus from "../../../../assets/motion/cactus.svg";
import person from "../../../../assets/motion/person.svg";
import { deviceManager, shownName } from "../../../../corvex-lib/device-manager";
import { findObstacle } from "../../../../extensions/motion/motion";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { shown } from "../../../../runtime/screens";
import { markup, t } from "../../../../runtime/text/translate";
import { type Step, stepLayout } from "../../../../shared/stepLayout";
import { openArticle } from "../articles";
import { MotionPage } from "../motionPage";
import { goToDeviceList } from "./goToDeviceList";

/** Explains why the router has nothing to sense motion with. */
export class LonelyDevice extends MotionPage<OptionsOf<"vantrel_monitoring/lonelyDevice">> {
  override viewName = "lonelyDevice";
  override restart = true;
  override events = {
    "tap [data-event=FIND]": goToDeviceList,
    "tap [data-event=EXPLAIN]": () => this.navigate("vantrel_monitoring/addDevicesIntroOneNode"),
    "tap .compatible": () => openArticle("317805#d"),
  };

  override open(): void {
    super.open();
    if (shown.last === "vantrel_monitoring/deviceList") void this.#followSearch();
  }

  /**
   * The page is already open with the old reason while this runs. If no obstacle is found, the old
   * reason stays in place.
   */
  async #followSearch(): Promise<void> {
    const lonelyViewType = await findObstacle();
    if (lonelyViewType) this.options = { ...this.options, lonelyViewType };
    this.update();
  }

  /**
   * Names the home screen as the place to go back to, since the motion screens would have nothing
   * to show.
   */
  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_homescreen");
  }

  /**
   * Lists the reasons without addable devices. Every other value, and a missing one, counts as
   * having devices, so a new reason of the first kind must be added here.
   */
  get #hasDevices(): boolean {
    return !["wiredNodes", "notSearched", "noCompatibleDevices"].includes(this.options.lonelyViewType ?? "");
  }

  /**
   * The introduction is offered to newcomers and to those with devices to add. With "wiredNodes"
   * or "noCompatibleDevices" the search is the one button left.
   */
  override template() {
    const isNewcomer = this.options.lonelyViewType === "notSearched";
    const step: Step<string> = {
      leave: "back",
      title: t("It's lonely in here!"),
      lines: this.#lines(),
      picture: this.#hasDevices ? person : cactus,
      main: ["FIND", this.#hasDevices ? t("See Devices I Can Add") : t("Check for Compatible Devices")],
      others: [(this.#hasDevices || isNewcomer) && ["EXPLAIN", t("I need to know more")]],
    };
    return stepLayout(step, this.banners());
  }

  #lines(): unknown[] {
    const router = deviceManager.nodes.getMaster();
    const routerName = router ? shownName(router.deviceName) : "";
    if (this.#hasDevices) {
      return [
        t("{routerName} needs to talk to other compatible devices to start sensing motion.", { routerName }),
        t("We've detected compatible smart devices in your network. We'll walk you through how to add them."),
      ];
    }
    return [
      t("{routerName} needs to talk to another compatible device to start sensing motion.", { routerName }),
      this.#explanation(),
    ];
  }

  /**
   * Called just for the three reasons without devices, so the last branch stands for
   * "noCompatibleDevices". Its text is markup because it contains a button, whose class
   * `compatible` is what the tap event above listens for.
   */
  #explanation(): unknown {
    const { lonelyViewType } = this.options;
    if (lonelyViewType === "notSearched") return t("Let's see if you have compatible devices.");
    return lonelyViewType === "wiredNodes"
      ? t(
          "We see you have 1 or more wired nodes. Unfortunately, Vantrel Vigil doesn't support wired nodes. The good news is you can use your smart devices instead.",
        )
      : markup(
          'Unfortunately we didn\'t find any devices on your network. Come back and try again once you have a <button class="link compatible">compatible smart home device</button>',
        );
  }
}
