import type { FirmwareUpdateSettings } from "../../corvex-lib/corvex-vrex/actions/firmwareupdate";
import { GetFirmwareUpdateSettingsModel } from "../../extensions/models/firmwareUpdateModel";
import { runSave, type SaveResult } from "../../extensions/saving/runSave";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import type { PlainPath } from "../../runtime/screenPaths";
import { getActiveView } from "../../runtime/screens";
import { local } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { type Failure, failureOf } from "../../vrex-js/failure";
import { confirmUpdate } from "./confirmationDialog";
import { ProgressPopup } from "./progressPopup";
import { runUpdate, type Updated } from "./run";
import { isBusy, log, state } from "./state";
import "./firmwareUpdate.css";

/** The screen that offers the update */
interface Parent {
  readonly sandbox: Sandbox;
  readonly isOpen: boolean;
  showConfirmationMsg?(message: string): void;
  showFailMsg?(message: string): void;
}

export interface UpdateOptions {
  success?(result: Updated["result"], hasNewServices: boolean): void;
  /** Only during a setup; elsewhere the screen shows a failure banner. */
  error?(failure: Failure): void;
  /** Opens when the update starts. */
  viewToNavigate?: PlainPath;
}

/** Where the app goes on after a restart for the router's new services */
const afterRestart = {
  path: "page/vantrel_router_admin/nodes",
  options: { backButtonPath: "page/vantrel_router_admin", methodToCall: "displaySuccessMessage" },
};

/** A screen's way to the firmware update: the question, the run, and the message at its end. See also `check.ts`. */
export class FirmwareUpdate {
  readonly #parent: Parent;

  constructor(parent: Parent) {
    this.#parent = parent;
  }

  /** Asks first, except during a setup. Does nothing while a check or an update runs. Never rejects. */
  async updateFirmware(options: UpdateOptions = {}): Promise<void> {
    if (isBusy()) return;
    const agrees = this.#parent.sandbox.connectivity.isSetup || (await confirmUpdate());
    if (agrees && !isBusy()) await this.#updateNow(options);
  }

  async setAutoUpdate(updatePolicy: FirmwareUpdateSettings["updatePolicy"]): Promise<SaveResult> {
    const draft = GetFirmwareUpdateSettingsModel.draft();
    const save = async () => {
      // The write carries the router's update window too, which a setup has not read.
      if (!GetFirmwareUpdateSettingsModel.isRead)
        await GetFirmwareUpdateSettingsModel.fetch({ isQuiet: true });
      draft.rebase();
      draft.set("updatePolicy", updatePolicy);
      await draft.save();
    };
    const readBack = async () => {
      await GetFirmwareUpdateSettingsModel.reread();
      return GetFirmwareUpdateSettingsModel.get("updatePolicy") === updatePolicy;
    };
    const result = await runSave({ save, readBack }, { spinner: false });
    log("info", "Update policy:", updatePolicy, result.outcome);
    return result;
  }

  displaySuccessMessage(): void {
    this.#screen?.showConfirmationMsg?.(t("Firmware was updated."));
  }

  displayErrorMessage(): void {
    const message = t("Something went wrong and we can't talk to the server. Please try again later.");
    const { connectivity, dialog } = this.#parent.sandbox;
    // A banner would lie beneath the offline screen.
    if (connectivity.inErrorState) void dialog.alert({ message, buttonLabels: { cancel: t("OK") } });
    else this.#screen?.showFailMsg?.(message);
  }

  /** The message goes where the user is: an update takes minutes, and may begin with a navigation. */
  get #screen(): Partial<Parent> | undefined {
    return this.#parent.isOpen ? this.#parent : (getActiveView()?.view as Partial<Parent> | undefined);
  }

  async #updateNow({ success, error, viewToNavigate }: UpdateOptions): Promise<void> {
    const { sandbox } = this.#parent;
    const { connectivity } = sandbox;
    state.updating = true;
    if (viewToNavigate) navigate(viewToNavigate);
    const popup = new ProgressPopup();
    popup.showProgress(0);
    const outcome = await runUpdate(sandbox, popup).catch(failureOf);

    if ("hasNewServices" in outcome && outcome.hasNewServices && !connectivity.isSetup) {
      local.set("initialAppletToLoad", afterRestart);
      connectivity.restartApp();
      return;
    }
    popup.clear();
    state.updating = false;
    if ("hasNewServices" in outcome) {
      this.displaySuccessMessage();
      success?.(outcome.result, outcome.hasNewServices);
    } else if (connectivity.isSetup) error?.(outcome);
    else this.displayErrorMessage();
  }
}
