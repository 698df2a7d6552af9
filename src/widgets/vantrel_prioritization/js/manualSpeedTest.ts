/*
 * Shows the speed that priority counts with and lets the user start or stop a new check. The
 * running state lives in devPriSpeedTestModel and not in the view, so button, spinner and number
 * follow that model and the QoS settings. Just the error code of the last check belongs to this
 * screen.
 */
import { html, nothing } from "lit-html";
import { devPriSpeedTestModel } from "../../../extensions/models/account/speedTest";
import { qosSettingsModel } from "../../../extensions/models/qos";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";
import { speedError } from "./speedArea";
import { runManualTest, speedCheckEvents, stopTest, storedSpeed } from "./speedCheck";

/** Measures anew the speed that the router divides among the prioritized devices. */
export class ManualSpeedTest extends PageBaseView {
  override viewName = "manualSpeedTest";
  override headerText = "Priority By Device";
  /** Of this screen's last check, if it failed */
  #errorCode: string | undefined;

  /**
   * One button does both, and the model is asked at the moment of the tap, not when the button was
   * drawn.
   */
  override events = {
    "tap .runOrStop": () => (devPriSpeedTestModel.get("running") ? stopTest() : this.startTest()),
  };

  override listen(): void {
    for (const model of [devPriSpeedTestModel, qosSettingsModel])
      this.listenTo(model, "change", () => this.update());
    // A check can succeed and its result still fail to be saved, so this is reported apart from
    // the error code.
    this.listenTo(speedCheckEvents, "saveFailed", (message: string) =>
      this.showFailMsg(message || undefined),
    );
    this.update();
  }

  override content() {
    const { isManual } = devPriSpeedTestModel.attributes;
    const spinner = html`<div class="spinner" role="status" aria-label=${t("Loading...")}></div>`;
    return html`
      <div class="introduction">
        <h2>${t("Fine-tune your speed")}</h2>
        <p>${t("We use this speed check to determine how much speed to give your prioritized devices.")}</p>
        <p>${t("To make sure we are using your current speed you can run a speed check below.")}</p>
      </div>
      <div class="card padded usedSpeed">
        <p>${t("Speed used by your prioritized devices:")}</p>
        <div class="number">${isManual ? spinner : (storedSpeed() ?? "---")}</div>
        <p>${t("Mbps")}</p>
        <strong>${t("Download")}</strong>
      </div>
      ${
        this.#errorCode === undefined
          ? nothing
          : speedError(
              this.#errorCode,
              t("We had a problem measuring your speed."),
              t("Try again in a few moments."),
            )
      }
    `;
  }

  override footer() {
    const { running, userActionDisabled } = devPriSpeedTestModel.attributes;
    return html`
      <footer>
        <button class="button runOrStop ${running ? "" : "primary"}" ?disabled=${userActionDisabled}>
          ${running ? t("Stop Speed Check") : t("Run Speed Check")}
        </button>
      </footer>
    `;
  }

  async startTest(): Promise<void> {
    // Clears the error and the banner of an earlier attempt, so that they do not stand beside a
    // running check.
    this.#errorCode = undefined;
    this.hideFailMsg();
    this.#errorCode = await runManualTest();
    // The error code is no part of a model, so no change event would draw it.
    this.update();
  }
}
