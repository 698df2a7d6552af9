import bridge from "icon:swap_horiz";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { tile, tileLine } from "../../../partials/tile";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { modeText } from "./mode";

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
      title: modeText(this.sandbox.connectivity.isNodesRouter),
      view,
      lines: tileLine({ title: this.#resting(), view }),
    });
  }

  #resting(): string {
    return isArdentMesh(vrex.cache.deviceInfo?.modelNumber) ? t("Kinwell") : t("Parental Controls");
  }
}
