import bridge from "icon:swap_horiz";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { WanStatus } from "../../../corvex-lib/corvex-vrex/actions/router";
import { tile, tileLine } from "../../../partials/tile";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";

const view = "vantrel_bridgemode/index";

/** Stands on the dashboard while the router is in bridge mode, with the feature that rests meanwhile. */
export default class BridgeModeTile extends DashboardTile {
  override events = {
    "tap .head .navigate": () => navigate(view, { title: t("Bridge Mode") }),
    "tap .lines .navigate": () => navigate(view, { title: this.#resting() }),
  };

  override listen(): void {
    this.listenTo(globalEvent, "slaveDevicesFetched", () => this.update());
  }

  override template() {
    return tile({
      drawing: bridge,
      tone: "off",
      title: this.#isRepeater() ? t("Your router is in repeater mode.") : t("Your router is in bridge mode."),
      view,
      lines: tileLine({ title: this.#resting(), view }),
    });
  }

  #resting(): string {
    return isArdentMesh(vrex.cache.deviceInfo?.modelNumber) ? t("Kinwell") : t("Parental Controls");
  }

  /** A mesh does not tell the two apart. */
  #isRepeater(): boolean {
    const status = vrex.cache.data["/router/GetWANStatus"]?.output as WanStatus | undefined;
    return !this.sandbox.connectivity.isNodesRouter && status?.detectedWANType === "WirelessRepeater";
  }
}
