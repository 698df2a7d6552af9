import close from "icon:close";
import { html, nothing } from "lit-html";
import { alreadyRunning } from "../../../corvex-lib/corvex-util/healthCheckMonitor";
import { speedTestModel } from "../../../extensions/models/account/speedTest";
import { open } from "../../../extensions/utils/inAppBrowser";
import { icon } from "../../../partials/icon";
import { settings } from "../../../runtime/settings";
import { t, text } from "../../../runtime/text/translate";
import { checkSpeedCheckSupported } from "../../../shared/sharedFunctions/nodes";
import { markChecked } from "../../../shared/troubleshooting/record";
import { figures, textsOf } from "./figures";
import { linePicture, providerLogo, type Step } from "./pictures";
import { Run } from "./run";
import { info, ratingOf } from "./speedTestData";
import { SpeedTestPage } from "./speedTestPage";

const stepTexts: Readonly<Record<Step, readonly [label: string, explanation: string]>> = {
  waiting: ["", ""],
  ping: [text("Testing ping..."), ""],
  download: [text("Testing download speed..."), info.download],
  upload: [text("Testing upload speed..."), info.upload],
};

const isStep = (state: Run["state"]): state is Step => state in stepTexts;

/** Runs the router's check as soon as it opens, and shows the figures as they arrive. */
export class SpeedCheck extends SpeedTestPage {
  override viewName = "speedCheck";
  override bypassResumeLogic = true;
  #run!: Run;
  #isFirstRun = true;
  #isHeraldClosed = false;

  override events = {
    "tap .testAgain": () => this.#testAgain(),
    "tap .done": () => this.backToWizard(),
    "tap .provider": () =>
      open(settings.speedTests.provider.address, "_blank", "location=no,enableViewportScale=yes"),
    "tap .closeHerald": () => {
      this.#isHeraldClosed = true;
      this.update();
    },
  };

  override beforeRender(): void {
    this.#isFirstRun = true;
    this.#prepare();
  }

  override afterOpen(): void {
    void this.#run.start();
    this.whenClosed(() => this.#run.leave());
  }

  /** The return to the app must not begin another check. */
  override onResume(): void {}

  override setBackButton(): void {
    super.setBackButton(this.troubleshooting ? () => this.backToWizard() : undefined);
  }

  override banners() {
    const { state, errorCode } = this.#run;
    if (state !== "failed" || this.#isHeraldClosed) return nothing;
    const [problem, advice] =
      errorCode === alreadyRunning
        ? [t("Speed check is busy right now."), t("Try again in a bit.")]
        : [t("There was an error running the speed check."), t("Try running it again.")];
    return html`
      <div class="herald failMsg" role="alert">
        <p>${problem}<br />${advice}</p>
        <button class="iconButton closeHerald" aria-label=${t("Close")}>${icon(close)}</button>
      </div>
    `;
  }

  override content() {
    const { state } = this.#run;
    return html`
      ${figures(this.#run)}
      ${isStep(state) && this.#isFirstRun ? linePicture("router", state) : nothing}
      <div aria-live="polite">${isStep(state) ? stepInfo(state) : this.#results()}</div>
    `;
  }

  #results() {
    const { state, figures } = this.#run;
    if (state !== "completed") return nothing;
    return html`
      <div class="card padded prose results">
        <h2>${t("Results")}</h2>
        <p>${t(ratingOf(figures.downloadBandwidth ?? 0))}</p>
      </div>
    `;
  }

  override footer() {
    const { state } = this.#run;
    if (isStep(state)) return nothing;
    const hasLogo = state === "completed" && checkSpeedCheckSupported() !== "samknows";
    return html`
      <footer>
        ${this.troubleshooting ? html`<button class="button primary done">${t("Done")}</button>` : nothing}
        <button class="button testAgain ${this.troubleshooting ? "plain" : "primary"}">${t("Test again")}</button>
        ${hasLogo ? html`<button class="provider">${providerLogo()}</button>` : nothing}
      </footer>
    `;
  }

  #testAgain(): void {
    if (isStep(this.#run.state)) return;
    if (this.troubleshooting) {
      this.navigate("vantrel_nodes_speed_test/intro", { troubleshooting: true });
      return;
    }
    this.#isFirstRun = false;
    this.#prepare();
    this.update();
    void this.#run.start();
  }

  #prepare(): void {
    this.#isHeraldClosed = false;
    this.#run = new Run(() => this.#showProgress());
    speedTestModel.set(textsOf({}));
  }

  #showProgress(): void {
    const { state, figures } = this.#run;
    speedTestModel.set(textsOf(figures));
    if (state === "completed" || (state === "failed" && this.troubleshooting)) markChecked("speedTest");
    this.update();
  }
}

function stepInfo(step: Step) {
  const [label, explanation] = stepTexts[step];
  return html`
    <div class="stepInfo" data-step=${step}>
      <span class="stepBars"><span></span><span></span><span></span></span>
      <p class="testing">${label && t(label)}</p>
      <p class="subline">${explanation && t(explanation)}</p>
    </div>
  `;
}
