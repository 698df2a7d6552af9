import { html } from "lit-html";
import type { Draftable } from "../../../extensions/models/draft";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { t } from "../../../runtime/text/translate";

/** A settings screen whose Save is active from the start. Going back discards what was not saved. */
export class AlwaysSaveablePage<M extends Draftable> extends SettingsPage<M> {
  override isEditable = false;

  protected get canSave(): boolean {
    return this.model.isKnown;
  }

  override headerAction() {
    return html`<button ?disabled=${!this.canSave} @click=${() => this.save()}>${t("Save")}</button>`;
  }

  override backButtonCallback(): void {
    this.cancel();
    super.backButtonCallback();
  }
}
