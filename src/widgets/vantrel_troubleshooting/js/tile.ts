import troubleshoot from "icon:troubleshoot";
import { tile } from "../../../partials/tile";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { resetRecord } from "./slowInternet/record";

/** Begins a fresh run of the slow-internet wizard. */
export default class InternetSlowTile extends DashboardTile {
  override events = { "tap .lead": resetRecord };

  override template() {
    return tile({ drawing: troubleshoot, title: t("Internet slow?"), view: "vantrel_troubleshooting/troubleshooter" });
  }
}
