import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { helpText } from "../../../partials/helpText";
import { t } from "../../../runtime/text/translate";

/** Explains the account screen. */
export class HelpInfo extends PageBaseView {
  override viewName = "helpInfoSubPage";
  override headerText = "Help";

  override content() {
    return helpText(
      t("My Account"),
      t(
        "My Account is a tool for managing your Vantrel Skylane account. Change account details or sign up for news and updates from Vantrel.",
      ),
    );
  }
}
