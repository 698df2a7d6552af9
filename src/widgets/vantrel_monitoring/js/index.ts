/*
 * Runs the motion screen from opening to leaving. A visit waits for the device list, checks
 * compatibility and gets the engine, all under one abort signal, and then starts a RealtimeView
 * that the page keeps for later visits. Drawing rests on two fields, that view and the failure of
 * the last look-up, and the cards that need an engine stay inert until there is a view and no
 * failure. Leaving the screen or pausing the app ends the visit and stops the view without
 * discarding it, so the next visit can start the same one at once.
 */
import history from "icon:history";
import settings from "icon:settings";
import { html, nothing } from "lit-html";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { isLocalizedSupport } from "../../../extensions/motion/devices";
import { engineManager } from "../../../extensions/motion/engineManager";
import { handleCheckingVigil2Compatibility } from "../../../extensions/motion/motion";
import { helpLink } from "../../../extensions/ui/help";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { shown } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { type Failure, failureOf } from "../../../vrex-js/failure";
import { alertsGroup } from "./alertsGroup";
import { openArticle } from "./articles";
import { isInBackground } from "./background";
import { firstUseCards, showWelcomeAlert } from "./firstUse";
import { isGeneralMotion } from "./live/reading";
import { RealtimeView } from "./live/realtimeView";
import { reportBackhaul } from "./live/reports";
import { liveTemplate } from "./live/template";
import { awaitDeviceList, hasDeviceList, lookUpFailureNotice, reportLookUpFailure } from "./lookUp";
import { EnginePage } from "./motionPage";

import "../css/live.css";

type Options = OptionsOf<"vantrel_monitoring">;

/** The main motion screen: it finds or creates the engine, shows the live view, and leads to all other screens. */
export class MotionIndex extends EnginePage<Options> {
  override viewName = "index";
  override headerText = "Vantrel Vigil";
  override events = {
    "tap [data-article]": (_: Event, link: HTMLElement) => openArticle(link.dataset["article"] ?? ""),
    "tap .closeCard": (_: Event, button: HTMLElement) => this.#closeCard(button.dataset["key"] ?? ""),
    "tap .history": () => this.#goToHistoryView(),
    "tap .legendEntry": (_: Event, entry: HTMLElement) => this.#goToHistoryView(entry.dataset["id"]),
    "tap .resume": () => this.engine.set({ isPauseRealtime: false }),
    "tap .turnOn": () => this.turnMotionOn(),
    "tap .createSchedule": async () => (await import("./createSchedule")).goToCreateSchedule(this),
    "change .motionAlerts .switch": (_: Event, input: HTMLElement) =>
      this.#setAlerts((input as HTMLInputElement).checked),
  };

  /** There from the first successful look-up on */
  #live: RealtimeView | undefined;
  #failure: Failure | undefined;
  /** Aborted when the screen is left or the app is put away, so that a late answer starts nothing. */
  #visit = new AbortController();

  /**
   * A failure outranks the view: even when a view exists, the look-up notice takes its place, the
   * history and first-use cards go, and the settings card stays but is inert.
   */
  protected override body() {
    const live = this.#live;
    const failure = this.#failure;
    const isReady = live !== undefined && !failure;
    return html`
      ${isReady ? alertsGroup(live.engine) : nothing}
      <section class="card live">${failure ? lookUpFailureNotice(failure) : live ? liveTemplate(live) : nothing}</section>
      ${
        failure
          ? nothing
          : html`
              <div class="card" ?inert=${!isReady}>${row({ title: t("Motion History"), drawing: history, class: "history", arrow: true })}</div>
              ${firstUseCards()}
            `
      }
      <div class="card ${failure ? "motion-group-disabled" : ""}" ?inert=${!isReady}>
        ${row({ title: t("Settings"), drawing: settings, view: "vantrel_monitoring/settings" })}
      </div>
      ${helpLink(t("Learn more about Vantrel Vigil"))}
    `;
  }

  override goToHelp(): void {
    openArticle("317806");
  }

  /**
   * Coming from the home screen lifts a pause left over from earlier. From other screens the pause
   * stays as it was.
   */
  override listen(): void {
    if (shown.last === "vantrel_homescreen") engineManager.engine?.set({ isPauseRealtime: false });
    this.listenTo(globalEvent, "onPause", () => this.#endVisit());
    this.listenTo(globalEvent, "onResume", () => this.findEngine());
  }

  override afterOpen(): void {
    globalEvent.emit("menu:on");
  }

  protected override async findEngine(): Promise<void> {
    // In the background nothing is begun; onResume calls this method again.
    if (isInBackground()) return;
    // They count for this navigation only, and a back step would bring them again.
    const { shouldShowLiveView = false, skipError = false, ...others } = this.options;
    this.options = others;
    // This has to come before the visit starts the view, which reads the pause flag to decide
    // whether to stream.
    if (shouldShowLiveView) engineManager.engine?.set({ isPauseRealtime: false });
    await this.#beginVisit({ skipError });
  }

  override afterClose(): void {
    this.#endVisit();
    this.$(".content")?.scrollTo?.(0, 0);
  }

  /**
   * A view kept from an earlier visit starts at once, ahead of the checks. The first one has to
   * wait for #prepare, because it is built around the engine.
   */
  async #beginVisit(options: Options): Promise<void> {
    // Ending the previous visit first means that at most one visit can act on its answers, and it
    // drops a retry still waiting for the device list.
    this.#visit.abort();
    this.#visit = new AbortController();
    const { signal } = this.#visit;
    // Read this before #startLiveView, which fills #live. Afterwards it would be false, and the
    // welcome alert and backhaul report would not come.
    const isLookUp = !this.#live;
    if (this.#live) this.#startLiveView(options);
    try {
      const isReady = await this.showSpinner(t("Please wait..."), () => this.#prepare(signal));
      if (!isReady || signal.aborted || !this.isShown) return;
      // Cleared only on success, so the old notice stands while a retry is under way.
      this.#failure = undefined;
      if (!this.#live) this.#startLiveView(options);
      if (!isLookUp) return;
      showWelcomeAlert();
      void reportBackhaul();
    } catch (error) {
      // An error from an ended visit is dropped, since a newer visit may already be drawing.
      if (!signal.aborted) this.#showFailure(failureOf(error));
    }
  }

  /** False if the network cannot sense motion, or the visit has ended. */
  async #prepare(signal: AbortSignal): Promise<boolean> {
    await awaitDeviceList();
    // The state is asked for again after each wait, and the compatibility check gets the same
    // question to ask for itself. The wait for the engine is covered by the caller.
    const isCurrent = () => !signal.aborted && this.isShown;
    if (!isCurrent() || !(await handleCheckingVigil2Compatibility(isCurrent)) || !isCurrent()) return false;
    await engineManager.getOrCreateEngine(signal);
    // Without localized support the legend stays empty, so there is no list to fetch.
    if (!isLocalizedSupport()) return true;
    const reading = engineManager.fetchMotionSensingCompatibleDevices();
    // The first legend waits for the list. A later one follows it when it comes.
    if (!this.#live) await reading;
    return true;
  }

  /**
   * Errors are skipped before the start, because start looks for errors itself and would otherwise
   * clear a pause for one that is meant to be hidden.
   */
  #startLiveView({ skipError }: Options): void {
    this.#live ??= new RealtimeView(this.engine, this.sandbox, () => this.update());
    this.followEngine();
    if (skipError) this.#live.skipErrors();
    this.#live.start();
  }

  /**
   * May run twice in a row, as when the app is paused and the screen then closes; the second call
   * finds nothing left to stop.
   */
  #endVisit(): void {
    this.#visit.abort();
    this.#live?.stop();
  }

  #showFailure(failure: Failure): void {
    // Set before the view stops, because stopping redraws the page. The update below is still
    // needed when no view exists yet.
    this.#failure = failure;
    this.#live?.stop();
    this.update();
    if (hasDeviceList()) reportLookUpFailure(failure);
    else this.#retryAfterDeviceList();
  }

  /**
   * The retry gets no options, as they counted for the first try only. Ending the visit removes
   * the subscription, so a sync after leaving starts nothing.
   */
  #retryAfterDeviceList(): void {
    const unsubscribe = deviceCollection.once("collectionSync", () => this.#beginVisit({}));
    this.#visit.signal.addEventListener("abort", unsubscribe);
  }

  #goToHistoryView(deviceID?: string): void {
    // With two or fewer legend entries a tap opens the history without a device, just as the
    // history card does, since the motion cannot be placed.
    const isLocated = deviceID !== undefined && !isGeneralMotion(this.#live?.legend ?? []);
    this.navigate("vantrel_monitoring/historical", { historyDeviceId: isLocated && deviceID });
  }

  #closeCard(key: string): void {
    local.set(key, true);
    this.update();
  }

  #setAlerts(alert: boolean): void {
    const { manualSchedule } = this.engine.config;
    void this.saveEngineConfig({ manualSchedule: { alert } }, { manualSchedule });
  }
}
