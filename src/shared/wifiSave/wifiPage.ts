import type { SchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath } from "../../corvex-lib/corvex-vrex/actions";
import type { ErrorHandler } from "../../extensions/errorHandler/errorHandler";
import { FormBuilderController } from "../../extensions/ui/forms/formBuilderController";
import { PageBaseView } from "../../extensions/views/pageBaseView";
import { globalEvent } from "../../runtime/globalEvent";
import { isValid, showRefusal } from "./editing";
import type { FormSection } from "./formSection";
import { readSchedule } from "./schedule";

/**
 * A page with a form for each network, and one Save for all of them. What it shows is in the shared models, which
 * others read anew from time to time: never under the hands of somebody who types.
 */
export abstract class WifiPage extends PageBaseView {
  override isEditable = true;
  /** With its banner, so that nobody else needs to */
  readonly tellsFailedSave = true;
  formBuilderController!: FormBuilderController;
  /** When the Wi-Fi is off next, or until when it is off now */
  lastKnownSchedule: SchedulerEvent | undefined;
  #sections: readonly FormSection[] = [];

  /** What the router is asked for. The client keeps its answer for the models. */
  protected abstract readonly readAction: string;
  /** Lets the models take the answer over. */
  protected abstract take(): Promise<unknown>;
  /** The models hold what the router has told in this run. */
  protected abstract readonly isRead: boolean;
  /** There is nothing to show yet. */
  protected abstract readonly isEmpty: boolean;
  abstract save(): Promise<void>;

  override beforeRender(): void {
    this.formBuilderController?.cancel();
    this.formBuilderController = new FormBuilderController(this, { save: () => this.save() });
    this.sections = [];
  }

  get sections(): readonly FormSection[] {
    return this.#sections;
  }
  set sections(sections: readonly FormSection[]) {
    for (const section of this.#sections) if (!sections.includes(section)) section.remove();
    this.#sections = sections;
    this.formBuilderController.formBuilders = [];
    for (const { formBuilder } of sections) this.formBuilderController.addFormBuilder(formBuilder);
  }

  override afterOpen(): void {
    for (const section of this.#sections) section.follow(true);
    this.update();
    // The dashboard has read everything, unless a save has cut the phone off since.
    void (this.isRead ? this.#readSchedule() : this.#readFirst());
  }

  override listen(): void {
    this.listenTo(globalEvent, "connectivity:clear", () => this.fetch());
  }

  async #readFirst(): Promise<void> {
    const { uiInterface } = this.sandbox;
    if (this.isEmpty) uiInterface.showSpinner();
    await this.fetch();
    uiInterface.hideSpinner();
  }

  async #readSchedule(): Promise<void> {
    this.lastKnownSchedule = await readSchedule();
    this.update();
  }

  override afterClose(): void {
    for (const section of this.#sections) section.follow(false);
  }

  override async fetch(): Promise<void> {
    const isEdited = () => this.formBuilderController.formControlsAreVisible;
    if (isEdited()) return;
    // Whoever fails is asked once more, by the model that tells the user.
    await vrex.send(this.readAction as ActionPath).catch(() => {});
    if (isEdited()) return;
    await this.take().catch(() => {});
    await this.#readSchedule();
  }

  override onResume(): void {
    void this.fetch();
  }

  protected isValid(): boolean {
    return this.#sections.every(({ formBuilder }) => isValid(this, formBuilder));
  }

  /** What was typed stays, to be corrected or saved again. */
  protected tellRefusal(errorHandler: ErrorHandler): void {
    this.formBuilderController.failSave();
    showRefusal(this.formBuilderController.formBuilders, errorHandler);
  }
}
