import { nothing } from "lit-html";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { ScreenPath } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { areSettingsKnown, readSettings } from "../../../shared/parentalControls/read";
import { getRuleModel } from "../../../shared/parentalControls/rule";
import { type RuleEdit, type SaveOutcome, saveRule } from "../../../shared/parentalControls/save";
import { nameOf } from "./deviceLi";
import { PageData } from "./pageData";
import { session } from "./session";

/** The spinner's title, translated; false for no spinner */
type Spinner = string | false;

/** A screen about the rule of the session's device. It shows the device's name unless it has a `headerText`. */
export class RulePage<Options extends object = object> extends PageBaseView<Options> {
  override holdsPolling = true;
  /** Where the back key leads */
  protected parent: ScreenPath = "vantrel_parental_controls/deviceHandle";
  protected readonly data = new PageData(this, () => this.read());
  isSaving = false;

  /** There is one whenever `content` is drawn. */
  protected get device(): DeviceModel {
    return session.device as DeviceModel;
  }

  /** A new copy each time: changing it changes nothing. */
  protected get rule(): ParentalRuleModel {
    return getRuleModel(this.device);
  }

  override title(): unknown {
    if (this.headerText) return super.title();
    return session.device ? nameOf(session.device) : nothing;
  }

  protected override body(): unknown {
    return session.device ? this.data.body(() => this.content()) : nothing;
  }

  override open(): void {
    super.open();
    this.data.listen();
    this.listenTo(deviceCollection, "collectionSync", () => this.#leaveWithoutDevice());
    // Not in the middle of the navigation that opens the screen.
    setTimeout(() => this.#leaveWithoutDevice());
    void this.data.load();
  }

  override onResume(): void {
    void this.data.load();
  }

  override backButtonCallback(): void {
    this.sandbox.history.back(this.parent);
  }

  /** The device is no longer in the home's list. */
  protected leaveLostDevice(): void {
    this.sandbox.history.back("vantrel_parental_controls");
  }

  /** Runs at each opening and resume. */
  protected async read(): Promise<void> {
    if (!areSettingsKnown()) await readSettings();
  }

  /** True once the router has the change; a failure is shown in a dialog. Does nothing while a save runs. */
  protected save(edit: RuleEdit, spinner: Spinner = ""): Promise<boolean> {
    const { device } = this;
    return this.saveWith(() => saveRule(device, edit), spinner);
  }

  protected async saveWith(write: () => Promise<SaveOutcome>, spinner: Spinner): Promise<boolean> {
    const { dialog, uiInterface } = this.sandbox;
    this.update();
    if (this.isSaving) return false;
    this.isSaving = true;
    const { outcome, message } = await (spinner === false
      ? write()
      : uiInterface.during({ title: spinner, classes: { main: "SetUpSpinner" } }, write));
    this.isSaving = false;
    this.update();
    if (outcome === "saved") this.hideFailMsg();
    if (message)
      void dialog.alert({ title: message, nodesPopup: true, buttonLabels: { cancel: t("Close") } });
    return outcome === "saved";
  }

  #leaveWithoutDevice(): void {
    const isListed = session.device && deviceCollection.get(session.device.id);
    if (this.isOpen && !isListed) this.leaveLostDevice();
  }
}
