import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { Draftable } from "../../../extensions/models/draft";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import type { DialogOptions } from "../../../extensions/ui/dialogs/dialog";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";

/** One switch for the whole router. It asks, restarts the Wi-Fi and returns to the advanced settings. */
export abstract class FeatureSwitch<M extends Draftable> extends SettingsPage<M> {
  override restart = true;
  override eraseFromHistory = true;
  override isEditable = false;
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: saveSpinners.radioFeature };
  override events = { "change .feature": () => this.#toggle() };

  protected abstract get isOn(): boolean;
  protected abstract question(): DialogOptions;
  protected abstract saveSwitch(isOn: boolean): Promise<boolean>;

  protected switchRow(title: unknown): unknown {
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.isOn)} />`;
    return html`<div class="card">${row({ title, class: "feature", control })}</div>`;
  }

  async #toggle(): Promise<void> {
    const wanted = !this.isOn;
    // The switch stays where it was until the user has agreed.
    this.update();
    const buttonLabels = { cancel: t("Cancel"), confirm: t("Continue") };
    if (await this.sandbox.dialog.alert({ ...this.question(), buttonLabels })) await this.saveSwitch(wanted);
  }

  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "saved" && this.isOpen)
      this.sandbox.history.back("vantrel_wireless/advancedSettings", { displaySuccessMsg: true });
  }
}
