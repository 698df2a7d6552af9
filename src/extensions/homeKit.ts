import { vrex } from "../corvex-lib/corvex-vrex";
import type { Application } from "../runtime/application";
import { device } from "../runtime/device";
import { globalEvent } from "../runtime/globalEvent";

declare module "../runtime/sandbox" {
  interface Sandbox {
    homeKit: HomeKit;
  }
}

/** Whether the router is paired with Apple Home, which then has a say in its Wi-Fi. */
class HomeKit {
  isHomekitPaired = false;
  /** The router has answered since the last reset. */
  hasCheckHomeKitPaired = false;

  /** The router and this phone can be paired at all. */
  get isHomekitCompatible(): boolean {
    const isNewEnough = device.os === "ios" && Number.parseFloat(device.version) >= 13.2;
    return isNewEnough && vrex.isServiceSupported("/homekit/HomeKit");
  }

  /** Never fails: a router that does not answer counts as not paired, and is asked again next time. */
  async checkIsHomeKitPaired(): Promise<boolean> {
    if (this.hasCheckHomeKitPaired || !this.isHomekitCompatible) return this.isHomekitPaired;
    try {
      const { output } = await vrex.send("/homekit/GetHomeKitSettings", {}, { noCaching: true });
      this.isHomekitPaired = output.isPaired === true;
      this.hasCheckHomeKitPaired = true;
    } catch {
      this.resetHomeKitPairedFlags();
    }
    return this.isHomekitPaired;
  }

  readonly resetHomeKitPairedFlags = (): void => {
    this.isHomekitPaired = false;
    this.hasCheckHomeKitPaired = false;
  };
}

export const homeKit = {
  initialize(app: Application): void {
    app.sandbox.homeKit = new HomeKit();
    // On the dashboard the signed-in router may be another one than before.
    globalEvent.on("navigate:dashboard", app.sandbox.homeKit.resetHomeKitPairedFlags);
  },
};
