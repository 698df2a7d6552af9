import { isUnanswered } from "../../../extensions/models/requests";
import { type MotionEngine, updateEngineConfigModel } from "../../../extensions/motion/engine";
import { engineManager } from "../../../extensions/motion/engineManager";
import type { ConfigChange } from "../../../extensions/motion/records";
import { cannotTell } from "../../../extensions/saving/checkedWrite";
import { FailureBanner } from "../../../extensions/saving/failureBanner";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { getActiveView, shown } from "../../../runtime/screens";
import { t } from "../../../runtime/text/translate";
import {
  checkEngineConfig,
  checkOriginServiceRunning,
  setEngineConfig,
  setVantrelVigilService,
  trackEngineConfig,
} from "../../../shared/sharedMotion/engineConfig";
import { Failure } from "../../../vrex-js/failure";
import { engineChannel } from "./engineChannel";
import { loading } from "./parts";

/** The base of every motion screen. It ends the push channel when the user leaves the widget or the app. */
export class MotionPage<Options extends object = object> extends PageBaseView<Options> {
  readonly #failure = new FailureBanner(this);

  /** On the screen now. `isOpen` stays true while the screen slides out. */
  get isShown(): boolean {
    return this.isOpen && getActiveView()?.view === this;
  }

  override open(): void {
    super.open();
    this.#failure.restore();
    this.listenTo(globalEvent, "onPause", () => engineChannel.disconnect());
    this.listenTo(globalEvent, "onResume", () => {
      if (engineManager.engine) engineChannel.connect(engineManager.engine);
    });
  }

  override close(): void {
    super.close();
    if (!shown.path.startsWith(this.sandbox.name)) engineChannel.disconnect();
  }

  /** Shows the motion spinner until the work has ended or the screen is left, and settles as the work does. */
  showSpinner<Result>(title: string, work: () => Promise<Result>): Promise<Result> {
    const result = work();
    void this.sandbox.uiInterface.during(
      title,
      () =>
        new Promise<unknown>((end) => {
          result.then(end, end);
          this.whenClosed(() => end(undefined));
        }),
    );
    return result;
  }

  /** Runs a write under the spinner. False, with the error line, if it has failed. */
  async write(title: string, work: () => Promise<unknown>): Promise<boolean> {
    this.#failure.show("");
    try {
      await this.showSpinner(title, work);
      return true;
    } catch (failure) {
      const notSaved = t("Your changes were not saved. Please try again.");
      this.#failure.show(isUnanswered(failure) ? cannotTell() : notSaved);
      return false;
    }
  }
}

/** A motion screen that shows or changes the engine. It redraws at every change of the record. */
export class EnginePage<Options extends object = object> extends MotionPage<Options> {
  /** `content()` and `afterEngine()` run only once there is one. */
  get engine(): MotionEngine {
    return engineManager.engine as MotionEngine;
  }

  /** Hook: runs at each opening, as soon as the engine is known. */
  protected afterEngine?(): void;

  override open(): void {
    super.open();
    void this.findEngine();
  }

  protected override body(): unknown {
    if (engineManager.engine) return this.content();
    return loading();
  }

  /** A screen may be opened before the main screen was. Without an engine it hands over to that one. */
  protected async findEngine(): Promise<void> {
    const engine = engineManager.engine ?? (await engineManager.getExistingEngine().catch(() => null));
    if (!this.isShown) return;
    if (engine) this.followEngine();
    else navigate("vantrel_monitoring", { replace: true });
  }

  protected followEngine(): void {
    const { engine } = this;
    engineChannel.connect(engine);
    this.listenTo(engine, "change", this.update);
    this.update();
    this.afterEngine?.();
  }

  /** Writes a change under the spinner. True once the service confirms it; a newer write of it may take over. */
  async saveEngineConfig(data: ConfigChange, previous?: object): Promise<boolean> {
    let isSuperseded = false;
    const hasEnded = await this.write("", async () => {
      const config = await setEngineConfig(this.engine, data);
      isSuperseded = !config;
      if (!config) return;
      updateEngineConfigModel(this.engine, config);
      trackEngineConfig(data, previous);
      if (!checkEngineConfig(data, config))
        throw new Failure("refused", { error: "The change does not show" });
    });
    this.update();
    return hasEnded && !isSuperseded;
  }

  /** Switches sensing on and waits for the engine, under the spinner. False, with the error line, if that failed. */
  turnMotionOn(): Promise<boolean> {
    return this.write(t("Please wait..."), async () => {
      await setVantrelVigilService(this.engine, true);
      await this.startCheckOriginServiceRunning();
    });
  }

  /** Waits for the engine and applies its configuration. Whether it runs; undefined if it could not be read. */
  async startCheckOriginServiceRunning(): Promise<boolean | undefined> {
    const config = await checkOriginServiceRunning(this.engine).catch(() => undefined);
    if (!config) return undefined;
    updateEngineConfigModel(this.engine, config);
    return this.engine.config.running === true;
  }
}
