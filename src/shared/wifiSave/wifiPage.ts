import type { SchedulerEvent } from "../../corvex-lib/corvex-util/schedule";
import type { Draftable } from "../../extensions/models/draft";
import { SettingsPage } from "../../extensions/views/settingsPage";
import { wifiRefusals } from "./refusals";
import { knownSchedule, readSchedule } from "./schedule";

/** A page of Wi-Fi names and passwords, with the notice of the Wi-Fi schedule. */
export class WifiPage<M extends Draftable> extends SettingsPage<M> {
  /** The dashboard has read everything. */
  protected override readsOnEveryOpen = false;
  protected override refusals = wifiRefusals;
  /** When the Wi-Fi is off next, or until when it is off now */
  lastKnownSchedule: SchedulerEvent | undefined;

  override afterOpen(): void {
    // The notice stands there from the start: coming later, it would push the page away from under a finger.
    this.lastKnownSchedule = knownSchedule();
    if (this.model.isRead) void this.#readSchedule();
  }

  protected override async read(): Promise<void> {
    await super.read();
    await this.#readSchedule();
  }

  async #readSchedule(): Promise<void> {
    this.lastKnownSchedule = await readSchedule();
    this.update();
  }
}
