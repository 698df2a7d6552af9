import { html } from "lit-html";
import { helpLink } from "../../../extensions/ui/help";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { listPath, rangeForwarding, rangeTriggering, singleForwarding } from "./kinds";

const kinds = [singleForwarding, rangeForwarding, rangeTriggering];
const help = "vantrel_advanced_settings/helpInfo";

/** The three lists, with the number of rules in each */
export class PortSettings extends PageBaseView {
  override viewName = "portSettingsIndex";
  override headerText = "Port Settings";
  override restart = true;
  override outSideHelpInfo = help as typeof help;
  override helpOptions = { helpOption: "portSettings" };

  override listen(): void {
    for (const { rules } of kinds) this.listenTo(rules, "update", () => this.update());
  }

  override content() {
    return html`
      <div class="card">
        ${kinds.map((kind) => row({ title: t(kind.title), value: kind.rules.length, view: listPath(kind) }))}
      </div>
      ${helpLink(t("Learn more about Port Settings"))}
    `;
  }
}
