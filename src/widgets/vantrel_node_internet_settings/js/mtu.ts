import { html, nothing } from "lit-html";
import type { WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { mut } from "../../../extensions/stringsMap/internet";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { choice } from "../../../partials/choice";
import { t } from "../../../runtime/text/translate";
import { selectOne } from "./typeLists";

/** The size of the packets on the line. 0 leaves it to the router. */
export class Mtu extends SettingsPage<WanSettingsModel> {
  override viewName = "mtuView";
  override headerText = "MTU";
  override editOnly = true;

  override content() {
    // The field stays while it is typed in, whatever it holds.
    const isManual = this.model.get("mtu") !== "0" || this.$("input:focus") !== null;
    return html`
      ${selectOne()}
      <div class="card">
        ${choice({ title: t(mut.auto), isSelected: !isManual, select: () => this.#choose("0") })}
        ${choice({ title: t(mut.manual), isSelected: isManual, select: () => this.#choose("1500") })}
        ${isManual ? this.form.build(["mtu"]) : nothing}
      </div>
    `;
  }

  #choose(mtu: string): void {
    this.sandbox.util.blurActiveInput();
    this.form.clearValidation();
    this.model.set("mtu", mtu);
    this.update();
  }
}
