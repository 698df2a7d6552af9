import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { nightModeSettings } from "../../../../extensions/models/routerAdminModel";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { row } from "../../../../partials/row";
import { t } from "../../../../runtime/text/translate";
import { lightTemplate } from "./lightTemplate";

/** Night mode, on routers that only have a switch for it. */
export class NodeLight extends SettingsPage<typeof nightModeSettings> {
  override viewName = "nodeLight";
  override headerText = "Node light";
  override outSideHelpInfo = "vantrel_router_admin/lightGuide" as const;
  override isEditable = false;
  override model = this.draftOf(nightModeSettings);
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: false as const };
  override events = { "change .switch": () => this.saveValue("Enable", !this.model.get("Enable")) };

  override content() {
    return lightTemplate(html`
      <div class="card">
        ${row({
          title: t("Night mode"),
          subtitle: t("Turn off node light from 10PM - 6AM"),
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.model.get("Enable"))} />`,
        })}
      </div>
    `);
  }
}
