import { readState } from "../../partials/readState";
import { globalEvent } from "../../runtime/globalEvent";
import { t } from "../../runtime/text/translate";
import type { Draftable } from "../models/draft";
import { FormModel } from "../models/formModel";
import { currentRouter, isCutOff } from "../models/requests";
import type { AnyModel } from "../models/vantrelCollection";
import { runSave, type SaveResult, type SaveSettings } from "../saving/runSave";
import type { FormBuilder } from "../ui/forms/formBuilder";
import { FormBuilderController } from "../ui/forms/formBuilderController";
import type { FormPath } from "../ui/forms/formOptions";
import { PageBaseView } from "./pageBaseView";

/** By the router's error name: the fields that the error is about, and what they say then */
export type Refusals = Readonly<Record<string, { paths: readonly string[]; message: string }>>;

/**
 * A screen that edits settings in drafts: `override model = this.draftOf(lanSettingsModel)`. Without that line it
 * edits a draft of the `model` that the navigation brings. If that is itself a draft, the screen is a sub-page: its
 * Save hands the edits to the page before and goes back.
 *
 * A draft lives until it is saved or cancelled, whatever is read meanwhile and whatever covers the screen.
 */
export class SettingsPage<
  M extends Draftable = Draftable,
  Options extends object = object,
> extends PageBaseView<Options, M> {
  override isEditable = true;
  override shouldReinitialize = "forward" as const;
  /** The inputs stand open all the time. */
  editOnly = false;
  /** False: the screen reads only what has not been read in this run. */
  protected readsOnEveryOpen = true;
  /** False: the content is shown, and can be saved, before anything has been read. */
  protected waitsForRead = true;
  /** False: a success shows no banner. */
  protected confirmsSave = true;
  /** The spinner of a save, and how a lost router is found again */
  protected saveSettings: SaveSettings = {};
  /** The router's errors that are about one field */
  protected refusals: Refusals = {};
  /** From the tap on Save until its outcome is shown */
  isSaving = false;

  readonly #drafts = new Map<Draftable, Draftable>();
  readonly #forms = new FormBuilderController(this, {
    save: () => this.save(),
    cancel: () => this.cancel(),
    leave: () => this.leaveWithEdits(),
  });
  /** The source of `model`, where a navigation has brought it */
  #given: Draftable | undefined;
  #router = currentRouter();
  #hasReadFailed = false;
  #failure = "";
  #refreshTimer: ReturnType<typeof setTimeout> | undefined;

  // Hooks

  /** Asks before a save whose values are valid. False ends it, and the edits stay. */
  protected confirmSave?(): Promise<boolean>;
  /** Runs after every outcome, once the banner is up. */
  protected afterSave?(result: SaveResult): void;

  /** Runs when the router has accepted a save and the phone has not got back to it. */
  protected leadBack(): void {
    this.sandbox.connectivity.checkConnectivity().catch(() => globalEvent.emit("sideEffectFailToReconnect"));
  }

  /** The back key while there are edits */
  leaveWithEdits(): void {
    this.cancel();
  }

  /** The drafts whose rules are checked before a save, beside those with a form on the screen */
  protected get checkedModels(): AnyModel[] {
    return this.#edited.filter((draft) => draft instanceof FormModel) as AnyModel[];
  }

  /** Reads the shared models. */
  protected async read(): Promise<void> {
    await Promise.all(this.#readable.map((source) => source.fetch()));
  }

  /** Writes the edited drafts, in the order in which they were made. */
  protected async write(): Promise<void> {
    const edited = this.#edited;
    for (const draft of edited) {
      await draft.save().catch((failure: unknown) => {
        if (!isCutOff(failure) || draft === edited.at(-1)) throw failure;
      });
    }
  }

  /** Whether the router holds what `write` sent, when the answer was lost. */
  protected async readBack(): Promise<boolean> {
    const answers = await Promise.all(this.#edited.map((draft) => draft.readBack()));
    return answers.every(Boolean);
  }

  /** The whole write with its outcome. Override it to put a progress popup around it. */
  protected send(): Promise<SaveResult> {
    return runSave({ save: () => this.write(), readBack: () => this.readBack() }, this.saveSettings);
  }

  // Drafts and forms

  /** This screen's draft of a shared model or collection. All its drafts are saved and cancelled together. */
  protected draftOf<D extends Draftable>(source: D): D {
    if (!this.#drafts.has(source)) this.#drafts.set(source, source.draft());
    return this.#drafts.get(source) as D;
  }

  /** The form of the screen's model: `${this.form.build(["hostName"])}` */
  protected get form(): FormBuilder<Extract<M, AnyModel>> {
    return this.formOf(this.model as Extract<M, AnyModel>);
  }

  /** The form of another draft, or of a member of a drafted collection */
  protected formOf<D extends AnyModel>(draft: D): FormBuilder<D> {
    return this.#forms.of(draft, this.editOnly) as FormBuilder as FormBuilder<D>;
  }

  get hasEdits(): boolean {
    return [...this.#drafts.values()].some((draft) => draft.hasEdits);
  }

  protected override takeModel(given: M): void {
    const isDeclared = this.model !== undefined && !this.#given;
    if (isDeclared || given === this.model || given === this.#given) return;
    if (this.#given) this.#drafts.delete(this.#given);
    this.#given = given;
    this.#failure = "";
    this.model = this.draftOf(given);
  }

  get #readable(): Draftable[] {
    return [...this.#drafts.keys()].filter((source) => source.canFetch && !source.source);
  }

  /** A Save without edits writes the first draft as it is. */
  get #edited(): Draftable[] {
    const drafts = [...this.#drafts.values()];
    return this.hasEdits ? drafts.filter((draft) => draft.hasEdits) : drafts.slice(0, 1);
  }

  get #isSubPage(): boolean {
    return this.#drafts.size > 0 && [...this.#drafts.keys()].every((source) => source.source);
  }

  get #isKnown(): boolean {
    return !this.waitsForRead || this.#readable.every((source) => source.isKnown);
  }

  // Showing

  override render(): void {
    this.#rebase();
    // On a new visit the message of an earlier save concerns only edits that are still there.
    if (!this.hasEdits) this.#failure = "";
    super.render();
    if (this.isOpen) this.#refreshSoon();
  }

  protected override body(): unknown {
    // Only the forms that the content asks for from now on are on the screen.
    this.#forms.formBuilders = [];
    if (this.#isKnown) return this.content();
    return readState(this.#hasReadFailed && t("These settings could not be loaded."), () => this.fetch());
  }

  override open(): void {
    if (this.#router !== currentRouter()) this.#dropEdits();
    this.#router = currentRouter();
    this.#rebase();
    super.open();
    for (const [source, draft] of this.#drafts) {
      for (const name of ["change", "update", "sync", "complete"])
        this.listenTo(source, name, this.#refreshSoon);
      for (const name of ["change", "update"]) this.listenTo(draft, name, this.#refreshSoon);
    }
    this.listenTo(globalEvent, "connectivity:clear", () => this.fetch());
    this.refresh();
    if (this.#failure) this.showFailMsg(this.#failure);
    if (this.readsOnEveryOpen || this.#readable.some((source) => !source.isRead)) void this.fetch();
  }

  override close(): void {
    clearTimeout(this.#refreshTimer);
    super.close();
    this.#forms.hideFormControls();
  }

  /** The header stays as it is while the screen slides out. */
  override showHeaderButtons(isEditing: boolean): void {
    if (this.isOpen) super.showHeaderButtons(isEditing);
  }

  override async fetch(): Promise<void> {
    if (this.isSaving) return;
    const hadEdits = this.hasEdits;
    this.#hasReadFailed = false;
    this.update();
    this.#hasReadFailed = await this.read().then(
      () => !this.#isKnown,
      () => true,
    );
    this.refresh();
    // The router has the edits after all.
    if (this.#failure && hadEdits && !this.hasEdits) this.showFailure("");
  }

  override onResume(): void {
    void this.fetch();
  }

  #rebase(): void {
    for (const draft of this.#drafts.values()) draft.rebase();
  }

  /** Redraws, and shows Save while there are edits. */
  protected refresh(): void {
    this.#rebase();
    if (!this.isOpen) return;
    if (this.hasEdits && !this.isSaving) this.#forms.showFormControls();
    else if (!this.isSaving) this.#forms.hideFormControls();
    this.showHeaderButtons(this.#forms.formControlsAreVisible);
  }

  /** In a task of its own, so that a typed letter does not wait for the whole page. */
  readonly #refreshSoon = (): void => {
    clearTimeout(this.#refreshTimer);
    this.#refreshTimer = setTimeout(() => this.refresh());
  };

  // Saving

  /** The error handler leaves an unexpected refusal to the banner. */
  get tellsFailedSave(): boolean {
    return this.isSaving;
  }

  /** True once the router has the edits. */
  async save(): Promise<boolean> {
    if (this.isSaving || !this.#isKnown) return false;
    this.isSaving = true;
    try {
      return await this.#save();
    } finally {
      this.isSaving = false;
      this.refresh();
    }
  }

  /** For a switch that saves at once. It goes back unless the router has accepted the value. */
  async saveValue<D extends AnyModel = Extract<M, AnyModel>>(
    path: FormPath<D>,
    value: unknown,
    draft = this.model as Draftable as D,
  ): Promise<boolean> {
    this.update();
    if (this.isSaving) return false;
    const before = draft.getAt(path);
    draft.setAt(path, value);
    const isSaved = await this.save();
    if (!isSaved) draft.setAt(path, before);
    this.refresh();
    return isSaved;
  }

  cancel(): void {
    if (this.isSaving) return;
    this.hideKeyboard();
    this.#dropEdits();
    this.refresh();
  }

  async #save(): Promise<boolean> {
    this.hideKeyboard();
    this.#rebase();
    if (!this.#isValid() || (await this.confirmSave?.()) === false) return false;
    this.showFailure("");
    this.hideConfirmationMsg();
    if (this.#isSubPage) {
      for (const draft of this.#drafts.values()) draft.commit();
      this.#dropEdits();
      this.backButtonCallback();
      return true;
    }
    const result = await this.send();
    const isSaved = result.outcome === "saved";
    if (isSaved) {
      for (const draft of this.#drafts.values()) draft.undo();
      if (this.confirmsSave) this.showConfirmationMsg();
      this.#forms.finishSave();
    } else {
      this.showFailure(result.message);
      const { paths = [], message = "" } = this.refusals[result.failure?.result ?? ""] ?? {};
      this.#forms.failSave(Object.fromEntries(paths.map((path) => [path, t(message)])));
    }
    // In a setup its machine leads the phone back.
    if (result.isCutOff && !this.machine) this.leadBack();
    this.afterSave?.(result);
    return isSaved;
  }

  /** A sub-page checks only its own fields: the others cannot be corrected there. */
  #isValid(): boolean {
    // Registers a form for each model, so that edits without a field on this screen are checked too.
    for (const draft of this.checkedModels) this.formOf(draft);
    return !this.#forms.validate(this.#isSubPage);
  }

  #dropEdits(): void {
    for (const draft of this.#drafts.values()) draft.undo();
    this.#forms.close();
    this.showFailure("");
  }

  /** What the failure banner says */
  protected get failure(): string {
    return this.#failure;
  }

  /**
   * The failure banner, in place of an earlier success. Unlike `showFailMsg` it returns after a screen that covered
   * this one. Empty removes it.
   */
  protected showFailure(message: string): void {
    this.#failure = message;
    if (message) {
      this.hideConfirmationMsg();
      this.showFailMsg(message);
    } else this.hideFailMsg();
  }
}
