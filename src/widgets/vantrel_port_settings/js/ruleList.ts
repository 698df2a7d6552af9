/*
 * Shows the port rules of one kind, opens the editor for a tapped or new rule, and deletes several
 * marked rules in one save. Rows are drawn from kind.rules, while a deletion is made on the draft
 * in model. Whether #editing is set decides the header buttons, the look of the rows, the footer
 * and what a tap does: editRules sets it, and cancelRules clears it, also on a new render and
 * after a successful deletion. Long lists grow by a chain of timers that afterOpen starts and
 * closing the screen stops.
 */
import add from "icon:add";
import chevronRight from "icon:chevron_right";
import { html, nothing } from "lit-html";
import { holdPolling } from "../../../extensions/models/devicelist/polling";
import { keyOf } from "../../../extensions/models/draftList";
import { lanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import type { AnyModel } from "../../../extensions/models/vantrelCollection";
import { runSave } from "../../../extensions/saving/runSave";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { icon } from "../../../partials/icon";
import { create } from "../../../runtime/create";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { editorPath, type Kind, type listPath, type Rules } from "./kinds";
import { deleteRules, findRule } from "./rules";

type Options = OptionsOf<ReturnType<typeof listPath>>;

/** Rows that a slow phone draws without a pause */
const stepRows = 10;

/** The rules of one kind. In edit mode several can be marked and deleted at once. */
abstract class RuleList extends SettingsPage<Rules, Options> {
  protected abstract readonly kind: Kind;
  override viewName = "portRules";
  override isEditable = false;
  protected override readsOnEveryOpen = false;
  /** Set in edit mode: the marked rules, and the end of its hold on the device polling */
  #editing: { marked: Set<string>; release(): void } | undefined;
  #saved: Options["saved"];
  #drawnRows = stepRows;

  override events = {
    "tap .rule": (_: Event, { dataset }: HTMLElement) => this.#choose(dataset["key"] ?? ""),
    "tap .addRule": () => this.#edit(),
    "tap .editRules": () => this.editRules(),
    "tap .cancelRules": () => this.cancelRules(),
    "tap .deleteRules": () => this.deleteSeveralRules(),
  };

  override beforeRender(): void {
    this.#drawnRows = stepRows;
    this.cancelRules();
  }

  override afterOpen(): void {
    this.#saved = this.options.saved;
    // Taken out of the options once read, so that a later opening with the same options does not
    // confirm an old save again.
    delete this.options.saved;
    // The marks outlive a screen that covers this one.
    if (this.#editing) this.#editing.release = holdPolling();
    this.#drawMore();
  }

  override afterTransition(): void {
    this.$(".confirmation")?.scrollIntoView?.({ block: "nearest" });
  }

  override finishOpen(): void {
    if (this.#editing) this.#leaveByBackKey();
  }

  override afterClose(): void {
    this.#editing?.release();
  }

  /** While "Cancel" stands in place of the back arrow, the phone's back key does the same. */
  #leaveByBackKey(): void {
    const isShown = () => this.isOpen && this.#editing !== undefined;
    this.addBackButtonCommand("cancelRules", () => this.cancelRules(), isShown);
  }

  /** Every step is a task of its own, so that a long list does not hold up the slide. */
  #drawMore(): void {
    // With 25 rules the count goes 10, 20, 30, and at 30 the chain ends. The count then becomes
    // infinite, so that rules added later are drawn without waiting for another step.
    if (this.#drawnRows >= this.kind.rules.length) {
      this.#drawnRows = Number.POSITIVE_INFINITY;
      this.update();
      return;
    }
    const timer = setTimeout(() => {
      this.#drawnRows += stepRows;
      this.updateNow();
      this.#drawMore();
    }, 50);
    // Without this the chain would go on updating a closed screen. When the screen opens again,
    // afterOpen continues from the count that stands.
    this.whenClosed(() => clearTimeout(timer));
  }

  override title() {
    return t(this.kind.title);
  }

  override headerStart() {
    return this.#editing && html`<button class="cancelRules">${t("Cancel")}</button>`;
  }

  override headerAction() {
    if (this.#editing) {
      // An empty set of marks disables the button, so a deletion starts with at least one rule.
      return html`<button class="deleteRules" ?disabled=${this.#editing.marked.size === 0}>${t("Delete")}</button>`;
    }
    return this.kind.rules.length > 0 ? html`<button class="editRules">${t("Edit")}</button>` : nothing;
  }

  override content() {
    const { models } = this.kind.rules;
    if (models.length === 0) return html`<p class="empty">${t(this.kind.emptyMessage)}</p>`;
    const enabled = models.filter((rule) => rule.get("isEnabled"));
    const disabled = models.filter((rule) => !rule.get("isEnabled"));
    // Enabled rules use up the count first. With 12 enabled and 5 disabled rules, a count of 10
    // leaves no room, and 20 leaves 8, enough for the 5. Without the lower bound of 0, slice(0,
    // -2) would draw 3 disabled rules too early.
    const room = Math.max(0, this.#drawnRows - enabled.length);
    return html`
      <h2 class="sectionTitle form">${t("RULES")}</h2>
      ${this.#rows(enabled.slice(0, this.#drawnRows))}
      ${disabled.length > 0 ? html`<h2 class="sectionTitle">${t("DISABLED RULES")}</h2>` : nothing}
      ${this.#rows(disabled.slice(0, room))}
    `;
  }

  #rows(rules: readonly AnyModel[]) {
    return rules.length > 0 ? html`<ul class="card">${rules.map((rule) => this.#row(rule))}</ul>` : nothing;
  }

  #row(rule: AnyModel) {
    const key = keyOf(rule);
    // Undefined outside edit mode. The row then has neither role nor aria-checked, and shows the
    // arrow of a row that opens something.
    const marked = this.#editing?.marked;
    return html`
      <li>
        <button
          class="row rule tickable"
          data-key=${key}
          role=${marked ? "checkbox" : nothing}
          aria-checked=${marked ? String(marked.has(key)) : nothing}
        >
          <span class="text">
            <bdi class="title">${rule.get("description")}</bdi>
            ${this.#saved?.key === key ? html`<span class="subtitle confirmation" role="status">${this.#saved.message}</span>` : nothing}
          </span>
          ${marked ? nothing : icon(chevronRight, { directed: true })}
        </button>
      </li>
    `;
  }

  override footer() {
    const { isKnown, length, defaults } = this.kind.rules;
    // A rule cannot be added while the list is unknown, nor while rules are being marked.
    if (this.#editing || !isKnown) return nothing;
    const isFull = length === defaults.maxRules;
    return html`
      <footer>
        ${isFull ? html`<p>${t("You cannot add more than {maxRules} rules.", { maxRules: length })}</p>` : nothing}
        <button class="button primary addRule" ?disabled=${isFull}>${icon(add)} ${t("Add a rule")}</button>
      </footer>
    `;
  }

  #choose(key: string): void {
    const marked = this.#editing?.marked;
    if (marked) {
      // Set.delete returns false for a key that was not in the set, so one tap marks a rule and
      // the next one unmarks it.
      if (!marked.delete(key)) marked.add(key);
      this.update();
      return;
    }
    // The list may have changed since the row was drawn. A key that no longer matches a rule opens
    // nothing.
    const rule = findRule(this.kind.rules, key);
    if (rule) this.#edit(rule);
  }

  /** The editor gets a copy, which keeps the values by which the rule is found again. */
  #edit(rule?: AnyModel): void {
    const model = create(this.kind.Rule);
    if (rule) model.set(rule.attributes);
    else if (this.kind.isForwarding) model.set("internalServerIPAddress", addressPrefix());
    this.navigate(editorPath(this.kind), { model, isNewModel: !rule });
  }

  editRules(): void {
    this.#saved = undefined;
    // A second call keeps the marks and the present hold. Taking another hold here would lose the
    // release function of the first.
    this.#editing ??= { marked: new Set(), release: holdPolling() };
    this.#leaveByBackKey();
    this.update();
  }

  cancelRules(): void {
    // The hold must end before #editing is dropped, which has the only reference to its release.
    // Outside edit mode, as when beforeRender calls this, the line does nothing.
    this.#editing?.release();
    this.#editing = undefined;
    this.removeBackButtonCommand("cancelRules");
    this.model.errorHandler.clear();
    this.showFailure("");
    this.update();
  }

  async deleteSeveralRules(): Promise<void> {
    // Copied before the dialog opens, so that what is deleted is what was marked when the button
    // was tapped.
    const marked = new Set(this.#editing?.marked);
    const isConfirmed = await this.sandbox.dialog.alert({
      title: t("Delete rules?"),
      message: t("Deleted rules are gone forever. Do you still want to delete?"),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Delete") },
    });
    // Checked after the dialog, since another save can have begun while it was open.
    if (!isConfirmed || this.isSaving) return;
    const { model } = this;
    this.isSaving = true;
    this.showFailure("");
    const result = await runSave({
      save: () => deleteRules(model, marked),
      readBack: () => model.readBack(),
    });
    this.isSaving = false;
    // Runs after success and failure alike, so that a refused deletion does not stay behind in the
    // draft.
    model.undo();
    // A failure leaves edit mode and its marks as they are, and the deletion can be tried again.
    if (result.outcome === "saved") this.cancelRules();
    else if (this.isOpen) this.showFailure(result.message);
  }
}

/** "192.168." for a router at 192.168.1.1 */
function addressPrefix(): string {
  const address = lanSettingsModel.get("ipAddress");
  // Without a known address the field starts empty, not with a lone dot.
  return address ? `${address.split(".", 2).join(".")}.` : "";
}

/**
 * Returns a separate class for each kind, since the widget's view list takes classes and passes no
 * kind to them.
 */
export const listOf = (kind: Kind): { prototype: SettingsPage<Rules, Options> } =>
  class extends RuleList {
    protected readonly kind = kind;
    override model = this.draftOf(kind.rules);
  };
