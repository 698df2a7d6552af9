import { getNextSchedulerEvent, type SchedulerEvent } from "../../../corvex-lib/corvex-util/schedule";
import { defaultSchedule } from "../../../corvex-lib/corvex-util/week";
import type { WirelessSchedulerSettings as PlainSettings } from "../../../corvex-lib/corvex-vrex/actions/wirelessscheduler";
import { create } from "../../../runtime/create";
import { Failure } from "../../../vrex-js/failure";
import { getLocalTime } from "../localeModel";
import { VantrelModel } from "../vantrelModel";

type WirelessSchedulerSettings = Required<PlainSettings>;

/** When the Wi-Fi is off. It announces `scheduleUpdate` with the next event. */
class Scheduler extends VantrelModel<WirelessSchedulerSettings> {
  override readonly getCommand = "/wirelessscheduler/GetWirelessSchedulerSettings";
  /** As of the last look at the router's clock. Nothing once the schedule has changed */
  nextEvent: SchedulerEvent | undefined;
  override defaults = (): WirelessSchedulerSettings => ({
    isWirelessSchedulerEnabled: false,
    wirelessSchedule: defaultSchedule,
    configuredRadios: [],
    configurableRadios: [],
  });

  override initialize(): void {
    super.initialize();
    this.on("change", () => {
      this.nextEvent = undefined;
      void this.getNextSchedulerEvent().catch(() => {});
    });
  }

  isSupported(): boolean {
    return this.isServiceSupported("/wirelessscheduler/WirelessScheduler");
  }

  /** Rejects while the schedule is off, or when the router does not tell its time. */
  async getNextSchedulerEvent(): Promise<SchedulerEvent> {
    const { isWirelessSchedulerEnabled, wirelessSchedule } = this.attributes;
    if (!isWirelessSchedulerEnabled) throw new Failure("missing", { error: "off" });
    await getLocalTime.fetch();
    const event = getNextSchedulerEvent(wirelessSchedule, getLocalTime.get("currentTime"));
    this.nextEvent = event;
    this.emit("scheduleUpdate", event);
    return event;
  }
}

export const scheduler = create(Scheduler);
