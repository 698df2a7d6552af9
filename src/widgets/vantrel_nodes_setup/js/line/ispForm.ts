import { html, nothing } from "lit-html";
import { sanitizeWANSettings, taggingOf } from "../../../../corvex-lib/corvex-util/wan";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { WanSettings } from "../../../../corvex-lib/corvex-vrex/actions/router";
import { WanSettingsModel } from "../../../../extensions/models/WANSettingsModel";
import { runSave, type SaveResult } from "../../../../extensions/saving/runSave";
import { FormBuilder } from "../../../../extensions/ui/forms/formBuilder";
import type { FormPath } from "../../../../extensions/ui/forms/formOptions";
import { create } from "../../../../runtime/create";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t } from "../../../../runtime/text/translate";
import type { InternetCheckEvent } from "../../../../shared/machines/internetCheckMachine/context";
import { setupMachine } from "../../../../shared/machines/setupMachine";
import { LinePage } from "./linePage";

declare module "../../../../runtime/sandbox" {
  interface Sandbox {
    /** On the setup widget's sandbox: the kind of provider's settings that the user has entered */
    customInternetSettings?: "static" | "pppoe" | false;
  }
}

export type WanPath = FormPath<WanSettingsModel>;

/** Seconds for which the node looks for the modem's cable */
const cableSearch = 30;

async function useDhcp(): Promise<void> {
  const { output } = await vrex.send("/router/GetWANSettings", {}, { noCaching: true });
  if (output.wanType === "DHCP") return;
  await vrex.send("/router/SetWANSettings", { wanType: "DHCP", mtu: 0, ...taggingOf("") });
}

/** One tap on "Next" */
export interface Attempt {
  /** The user has left the screen, so the result concerns nobody. */
  isDropped: boolean;
}

/** A form for the settings that the internet provider has given out. */
export abstract class IspForm extends LinePage {
  declare formBuilder: FormBuilder<WanSettingsModel>;
  protected error: unknown;
  protected attempt: Attempt | undefined;
  #typed: WanSettingsModel | undefined;

  /** The fields that are in use now */
  protected abstract get paths(): WanPath[];
  /** Gives a new model its type of connection. */
  protected abstract prepare(model: WanSettingsModel): void;
  /** What the form says when it opens again after settings that brought no internet */
  protected abstract noInternetError(): unknown;
  /** Sends the valid settings and shows the outcome. Never rejects. */
  protected abstract apply(attempt: Attempt): Promise<void>;

  /**
   * What the user has typed, kept until setup is left. It is not the shared model, which may hold the account of the
   * router that is being replaced.
   */
  protected get typed(): WanSettingsModel {
    if (!this.#typed) {
      this.#typed = create(WanSettingsModel);
      this.prepare(this.#typed);
      setupMachine.event.once("exitSetup", () => {
        this.#typed = undefined;
        this.sandbox.customInternetSettings = false;
      });
    }
    return this.#typed;
  }

  override beforeRender(): void {
    this.formBuilder = new FormBuilder(this, { model: this.typed, editOnly: true });
    this.attempt = undefined;
    this.error = this.context.hasTriedSettings ? this.noInternetError() : undefined;
  }

  /** After a save that restarts the Wi-Fi the phone is led to these radios, else to the router that is replaced. */
  override afterOpen(): void {
    vrex.send("/wirelessap/GetRadioInfo", {}, { noCaching: true }).then(
      ({ output }) => globalEvent.emit("radioInfo", output),
      () => {},
    );
  }

  override send(event: InternetCheckEvent): void {
    if (event === "NEXT") void this.#submit();
    else if (event === "BACK") void this.#withdraw();
    else super.send(event);
  }

  /** The user has no such settings. With those of an earlier attempt a line that needs none would stay offline. */
  async #withdraw(): Promise<void> {
    this.sandbox.customInternetSettings = false;
    if (this.attempt) this.attempt.isDropped = true;
    await this.sandbox.uiInterface.during(t("Applying Changes"), useDhcp).catch((failure) =>
      // The next check leads to the form again.
      console.log("The node keeps the provider's settings", failure),
    );
    if (this.isOpen) super.send("BACK");
  }

  async #submit(): Promise<void> {
    if (this.attempt || !this.can("NEXT")) return;
    this.hideKeyboard();
    const { formValidation } = this.formBuilder;
    const errors = formValidation.validate(this.paths);
    formValidation.lastSaveEventTimestamp = Date.now();
    if (errors) return this.formBuilder.showErrors(errors);

    const attempt = { isDropped: false };
    this.attempt = attempt;
    this.whenClosed(() => {
      attempt.isDropped = true;
    });
    this.showError(undefined);
    await this.apply(attempt);
    if (this.attempt === attempt) this.attempt = undefined;
    this.update();
  }

  /** Tells the machine the outcome of an attempt, unless it has moved on. */
  protected report(attempt: Attempt, event: InternetCheckEvent): void {
    if (!attempt.isDropped) super.send(event);
  }

  /** Makes the port with the modem's cable the node's internet port. False: the attempt ends here. */
  protected async findPort(attempt: Attempt): Promise<boolean> {
    const cables = await this.sandbox.connectivity.detectAndSetNodesWanPort(cableSearch, true);
    if (cables === 0) this.report(attempt, "UNPLUGGED");
    if (cables === 2) this.report(attempt, "EXTRACABLE");
    return cables !== 0 && cables !== 2 && !attempt.isDropped;
  }

  /** Sends the settings. When the answer is lost, `holds` says whether the node has them all the same. */
  protected write(
    save: () => Promise<unknown>,
    holds: (settings: WanSettings) => boolean,
  ): Promise<SaveResult> {
    const readBack = async () => {
      const { output } = await vrex.send("/router/GetWANSettings", {}, { noCaching: true });
      return holds(sanitizeWANSettings(output));
    };
    return runSave({ save, readBack }, { spinner: false });
  }

  /** On a small phone the message stands above the fields that are in sight. */
  protected showError(error: unknown): void {
    this.error = error;
    this.updateNow();
    this.$(".problem")?.scrollIntoView?.({ block: "nearest" });
  }

  protected errorArea(): unknown {
    return this.error ? html`<div class="problem" role="alert">${this.error}</div>` : nothing;
  }
}
