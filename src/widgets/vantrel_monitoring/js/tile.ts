import sensors from "icon:sensors";
import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { tile } from "../../../partials/tile";
import { globalEvent } from "../../../runtime/globalEvent";
import { Lazy } from "../../../runtime/lazy";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";

const isSupported = () => vrex.isServiceSupported("/motionsensing/MotionSensing");

/** Whether motion sensing is on, and whether something needs attention. */
export default class VantrelVigilTile extends DashboardTile {
  readonly #reads = new Lazy(() => import("./tileReads"));
  /** The network has no engine. */
  #isUnused = false;

  override initialize(options: ViewOptions): void {
    super.initialize(options);
    // Sent while the dashboard is closed, so `listenTo` would miss it.
    globalEvent.on("fetchMotionRunningStatus", () => {
      const engine = this.sandbox.motionSensingEngineModel;
      if (engine) this.#reads.run(({ fetchMotionRunningStatus }) => fetchMotionRunningStatus(engine));
    });
  }

  override listen(): void {
    this.listenTo(globalEvent, "slaveDevicesFetched", this.update);
    const engine = this.sandbox.motionSensingEngineModel;
    if (engine) this.listenTo(engine, "change", this.update);
  }

  override async fetch(): Promise<void> {
    if (!isSupported() || !this.sandbox.connectivity.getCredentials().token) return;
    const engine = await this.#reads.use(({ fetchEngineOrGetConfig }) => fetchEngineOrGetConfig());
    this.#isUnused = engine === null;
    // The engine may be new.
    this.open();
  }

  override template() {
    this.el.hidden = !isSupported();
    if (this.el.hidden) return nothing;
    const mark = this.#mark();
    const isOn = mark === "sensing" || mark === "offline";
    return tile({
      drawing: sensors,
      title: t("Vantrel Vigil"),
      status:
        mark &&
        html`
          <span class="motionState ${mark}" role="img" aria-label=${t("Needs attention")} aria-hidden=${mark !== "offline"}></span>
          ${isOn ? t("On") : t("Off")}
        `,
      tone: isOn ? "on" : "off",
      view: "vantrel_monitoring",
    });
  }

  /** Undefined until the service has told, which it does only after a cloud sign-in */
  #mark(): "stopped" | "issue" | "offline" | "sensing" | undefined {
    const { motionSensingEngineModel: engine, sharedModels } = this.sandbox;
    if (!engine) return this.#isUnused ? "stopped" : undefined;
    if (!engine.config.run) return "stopped";
    if (!engine.config.running) return "issue";
    const { nodesCollection = [], deviceCollection } = sharedModels.devicelist ?? {};
    const bots = (engine.attributes.botIDs ?? []).flatMap((id) => deviceCollection?.get(id) ?? []);
    return [...nodesCollection, ...bots].every(({ attributes }) => attributes.isOnline)
      ? "sensing"
      : "offline";
  }
}
