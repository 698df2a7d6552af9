import newspaper from "icon:newspaper";
import { tile } from "../../../partials/tile";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";

/** Leads to the maker's news. */
export default class NewsTile extends DashboardTile {
  override template() {
    return tile({ drawing: newspaper, title: t("Vantrel Tallyo"), view: "vantrel_tallyo" });
  }
}
