import { type MotionEngine, updateEngineConfigModel } from "../../../extensions/motion/engine";
import { engineManager } from "../../../extensions/motion/engineManager";
import type { ConfigChange } from "../../../extensions/motion/records";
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
import { engineChannel } from "./engineChannel";
import { loading } from "./parts";

/** The base of every motion screen. It ends the push channel when the user leaves the widget or the app. */
export class MotionPage<Options extends object = object> extends PageBaseView<Options> {
  /** On the screen now. `isOpen` stays true while the screen slides out. */
  get isShown(): boolean {
    return this.isOpen && getActiveView()?.view === this;
  }

  override open(): void {
    super.open();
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
      { title, classes: { main: "SetUpSpinner MotionSensingSpinner" } },
      () =>
        new Promise<unknown>((end) => {
          result.then(end, end);
          this.whenClosed(() => end(undefined));
        }),
    );
    return result;
  }

  showErrorView(show: boolean): void {
    if (show && this.isOpen) this.showFailMsg(t("Your changes were not saved. Please try again."));
    else this.hideFailMsg();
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

  /** Writes a change under the spinner, and shows the error line unless the service confirms it. */
  async saveEngineConfig(data: ConfigChange, previous?: object): Promise<"saved" | "failed" | "superseded"> {
    const config = await this.showSpinner("", () => setEngineConfig(this.engine, data)).catch(
      () => undefined,
    );
    if (config === null) return "superseded";
    const isSaved = config !== undefined && checkEngineConfig(data, config);
    if (config) {
      updateEngineConfigModel(this.engine, config);
      trackEngineConfig(data, previous);
    }
    this.showErrorView(!isSaved);
    this.update();
    return isSaved ? "saved" : "failed";
  }

  /** Switches sensing on and waits for the engine, under the spinner. False, with the error line, if it was refused. */
  turnMotionOn(): Promise<boolean> {
    return this.showSpinner(t("Please wait..."), async () => {
      const isOn = await setVantrelVigilService(this.engine, true).then(
        () => true,
        () => false,
      );
      this.showErrorView(!isOn);
      if (isOn) await this.startCheckOriginServiceRunning();
      return isOn;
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
