import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";

/** The widget's default view. The settings themselves are screens of other widgets. */
export class AdvancedSettings extends PageBaseView {
  override viewName = "advancedSettings";

  override title() {
    return "Advance Settings";
  }

  override content() {
    return html`<h2 class="sectionTitle">Advanced Settings</h2>`;
  }
}
