/*
 * Draws the dashboard tile that leads to the slow-internet wizard, and empties the troubleshooting
 * record on the way in.
 */
import troubleshoot from "icon:troubleshoot";
import { tile } from "../../../partials/tile";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { resetRecord } from "../../../shared/troubleshooting/record";

const view = "vantrel_troubleshooting/troubleshooter";

/** Begins a fresh run of the slow-internet wizard. */
export default class InternetSlowTile extends DashboardTile {
  override events = {
    "tap .head .navigate": () => {
      // Reset before navigating, so that no screen of the new run can draw checks from the last
      // one.
      resetRecord();
      navigate(view);
    },
  };

  override template() {
    return tile({ drawing: troubleshoot, title: t("Internet slow?"), view });
  }
}
