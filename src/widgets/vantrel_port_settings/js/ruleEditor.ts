import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { PortProtocol } from "../../../corvex-lib/corvex-vrex/actions/firewall";
import { keyOf } from "../../../extensions/models/draftList";
import type { AnyModel } from "../../../extensions/models/vantrelCollection";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { protocols } from "../../../extensions/stringsMap/firewall";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { create } from "../../../runtime/create";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t, text } from "../../../runtime/text/translate";
import { type editorPath, type Kind, listPath, type Rules } from "./kinds";
import { deleteRules, findRule, writeRules } from "./rules";

type Options = OptionsOf<ReturnType<typeof editorPath>>;

/** One rule as a form. Saving or deleting it writes the whole list of its kind. */
abstract class RuleEditor extends SettingsPage<AnyModel, Options> {
  protected abstract readonly kind: Kind;
  /** A draft of the list, for the writes */
  protected abstract readonly list: Rules;
  override viewName = "portRules";
  override holdsPolling = true;
  override editOnly = true;
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: { title: text("Saving...") } };
  #isNew = false;
  /** The values of the rule that was written last */
  #writtenKey = "";

  override events = {
    "change .switch": (_: Event, control: HTMLElement) =>
      this.model.set("isEnabled", (control as HTMLInputElement).checked),
    "tap .protocol": () => this.navigate("vantrel_port_settings/protocolView", { model: this.model }),
    "tap .deleteRule": () => this.deleteRule(),
  };

  /** The rule as it was when the editor opened */
  get #original(): AnyModel {
    return this.model.source ?? this.model;
  }

  override beforeRender(): void {
    this.#isNew = this.options.isNewModel ?? this.#isNew;
    this.#writtenKey = "";
  }

  override title() {
    return this.#original.get("description") || t("Add a Rule");
  }

  override content() {
    const { model, form, kind } = this;
    const isOn = model.get("isEnabled");
    return html`
      <div class="card form">
        ${row({
          title: t("Rule"),
          subtitle: isOn ? t("Turn off to disable this rule") : t("Turn on to activate this rule"),
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
      <div class="card">${form.build(["description"])}</div>
      ${kind.ports.map(
        ({ heading, fields }) => html`
          ${heading ? html`<h2 class="sectionTitle">${t(heading)}</h2>` : nothing}
          <div class="card pair" role="group" aria-label=${heading ? t(heading) : nothing}>${form.build(fields)}</div>
        `,
      )}
      ${kind.isForwarding ? this.#target() : nothing}
      ${this.#isNew ? nothing : html`<button class="button danger deleteRule">${t("Delete")}</button>`}
    `;
  }

  #target() {
    const protocol: PortProtocol = this.model.get("protocol");
    return html`
      <div class="card">${this.form.build(["internalServerIPAddress"])}</div>
      <div class="card">
        ${row({ title: t("Protocol"), value: t(protocols[protocol] ?? protocol), arrow: true, class: "protocol" })}
      </div>
    `;
  }

  /** "Select a device" */
  optionalLinkCb(): void {
    this.navigate("vantrel_port_settings/deviceListView", { model: this.model });
  }

  override cancel(): void {
    this.list.errorHandler.clear();
    super.cancel();
  }

  protected override write(): Promise<void> {
    const { list, model } = this;
    return writeRules(list, () => {
      // An earlier try whose answer was lost may have reached the router.
      const earlier = findRule(list, this.#writtenKey);
      const known = (this.#isNew ? undefined : findRule(list, keyOf(this.#original))) ?? earlier;
      const rule = known ?? create(this.kind.Rule);
      rule.set(model.attributes);
      if (!known) list.add(rule);
      this.#writtenKey = keyOf(rule);
    });
  }

  protected override readBack(): Promise<boolean> {
    return this.list.readBack();
  }

  protected override afterSave({ outcome }: SaveResult): void {
    if (outcome === "refused") {
      this.#writtenKey = "";
      this.showFailMsg();
    } else if (outcome === "saved" && this.isOpen) {
      const message = this.#isNew ? t("Rule saved.") : t("Changes saved.");
      this.sandbox.history.back(listPath(this.kind), { saved: { key: this.#writtenKey, message } });
    }
  }

  async deleteRule(): Promise<void> {
    const rule = this.#original;
    const isConfirmed = await this.sandbox.dialog.alert({
      title: t("Delete rule?"),
      message: t("Deleting of rules is permanent. Do you want to delete {0} rule?", [
        rule.get("description"),
      ]),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Delete") },
    });
    if (!isConfirmed || this.isSaving) return;
    this.isSaving = true;
    // After a save with an unknown outcome the router may hold the edited rule instead.
    const keys = new Set([keyOf(rule), this.#writtenKey]);
    const { outcome, message } = await runSave(
      { save: () => deleteRules(this.list, keys), readBack: () => this.readBack() },
      { spinner: { title: text("Deleting rules...") } },
    );
    this.isSaving = false;
    if (outcome !== "saved") this.showFailMsg(message || undefined);
    else if (this.isOpen) this.sandbox.history.back(listPath(this.kind));
  }
}

export const editorOf = (kind: Kind): { prototype: SettingsPage<AnyModel, Options> } =>
  class extends RuleEditor {
    protected readonly kind = kind;
    protected readonly list = kind.rules.draft();
  };
