/*
 * Shows the phone's time beside the router's and lets the user move the router to the phone's
 * zone, keep its time or go and pick another zone. The router's time is filled in once it has been
 * read, and then both clocks run on. A choice sets the waiting state, which makes the controls
 * inert and turns away a second choice. The callback follows after a pause, once the popup has
 * been cleared. Keeping the time and a successful update are remembered; picking another zone is
 * not.
 */
import { html, nothing } from "lit-html";
import { getLocalTime } from "../../extensions/models/localeModel";
import { timeZoneModel } from "../../extensions/models/routerAdminModel";
import { runSave } from "../../extensions/saving/runSave";
import { Alert } from "../../extensions/ui/dialogs/alert";
import { closeButton } from "../../extensions/ui/dialogs/template";
import type { EventTable } from "../../runtime/mvc/gestures";
import { t } from "../../runtime/text/translate";
import { getLocalTZInfo } from "../sharedFunctions/phoneZone";
import { getRouterTimeZoneInfo } from "./regions";
import {
  parseTimeStr,
  phoneTimeStr,
  rememberTimeZoneChoice,
  routerTimeToLocalShiftedDate,
  uses24Hours,
} from "./routerTime";
import "./conflictPopup.css";

export interface ConflictCallbacks {
  /** The user goes on. `isChanged`: the router has the phone's zone now. */
  onConfirm(isChanged: boolean): void;
  onPickTimeZone(): void;
}

/** Offers to move the router to the phone's time zone. Closing the popup runs neither callback. */
export function updateTimeZonePopup(callbacks: ConflictCallbacks): void {
  new ConflictPopup(callbacks).open();
}

const choicePause = 500;
const savedPause = 1500;

class ConflictPopup extends Alert {
  readonly #callbacks: ConflictCallbacks;
  /**
   * Taken when the popup is made, so the choice is remembered for the zone the question was about,
   * even after an update has changed the model.
   */
  readonly #routerZoneID = timeZoneModel.get("timeZoneID");
  /**
   * Has no value if no zone of the router fits the phone. The update button is then left out, and
   * the update itself returns at once.
   */
  readonly #phoneZone = getLocalTZInfo(timeZoneModel.get("supportedTimeZones"));
  #phoneTime = parseTimeStr(new Date());
  #routerTime = "";
  /** The title of the spinner that follows a choice */
  #waitingFor: string | undefined;
  #failure = "";

  constructor(callbacks: ConflictCallbacks) {
    super({ classes: { main: "timeZoneConflict" } });
    this.#callbacks = callbacks;
  }

  protected override afterOpen(): void {
    super.afterOpen();
    void this.#showRouterTime();
  }

  protected override events(): EventTable {
    return {
      "tap .cancel": () => this.cancel(),
      "tap .pickTimeZone": () => this.#choose(() => this.#callbacks.onPickTimeZone()),
      "tap .keepRouterTime": () => this.#choose(() => this.#goOn(false)),
      "tap .updateRouterTime": () => this.#update(),
    };
  }

  protected override template(): unknown {
    // Only undefined means idle. After a choice the title is an empty string, which still shows
    // the spinner, just without words.
    const isWaiting = this.#waitingFor !== undefined;
    // The model's attributes with the phone's zone put in place of the router's: the text
    // describes the zone the router would get, not the one it has.
    const zone = getRouterTimeZoneInfo({
      ...timeZoneModel.attributes,
      timeZoneID: this.#phoneZone?.timeZoneID ?? "",
    });
    return html`
      ${closeButton()}
      <div class="body">
        <h2 class="title">${t("Time Zone Conflict")}</h2>
        <div class="message" ?inert=${isWaiting}>
          <p>${t("Update your router to this time zone?")}</p>
          <p class="currentTime">${this.#phoneTime}</p>
          <p class="timeZone">${zone.time} ${zone.location}</p>
          <button class="button plain pickTimeZone">${t("Pick a different time")}</button>
          <p class="errorMsg" role="alert">${this.#failure || nothing}</p>
        </div>
      </div>
      <div class="buttons stacked" ?inert=${isWaiting}>
        ${this.#phoneZone ? html`<button class="button primary updateRouterTime">${t("Update router time")}</button>` : nothing}
        <button class="button keepRouterTime">${t("Keep current time:")} <span class="routerTime">${this.#routerTime}</span></button>
      </div>
      ${isWaiting ? html`<div class="spinnerOverlay" role="status"><div class="spinner"></div><p>${this.#waitingFor}</p></div>` : nothing}
    `;
  }

  /** The router is asked once. From then on its time runs on the phone's timer. */
  async #showRouterTime(): Promise<void> {
    // A failed read becomes false instead of a rejection. The router's time then stays blank and
    // no clock starts, but the buttons keep working.
    const isRead = await getLocalTime.reread().then(
      () => true,
      () => false,
    );
    const start = isRead && routerTimeToLocalShiftedDate(getLocalTime.get("currentTime"));
    if (!start) return;
    this.#routerTime = parseTimeStr(start);
    this.draw();
    // Three parts at one mark mean that seconds are shown: "09:05:30 am" splits at the colon into
    // three, "09:05 am" into two. The first needs a tick each second, the second one each minute.
    const showsSeconds =
      !uses24Hours() && [":", ".", " "].some((mark) => this.#routerTime.split(mark).length > 2);
    const interval = showsSeconds ? 1000 : 60_000;
    // Not by counting the ticks: timers stand still while the phone sleeps.
    const lead = start.getTime() - Date.now();
    // Each tick arms the next one, so only one is pending at a time. The lead is fixed: a router
    // two hours ahead at the first reading is drawn two hours ahead of the phone at each tick.
    const tick = () =>
      this.layer?.after(interval, () => {
        this.#routerTime = phoneTimeStr(new Date(Date.now() + lead));
        this.#phoneTime = phoneTimeStr(new Date());
        this.draw();
        tick();
      });
    tick();
  }

  #choose(next: () => void): void {
    if (this.#waitingFor !== undefined) return;
    this.#wait("");
    this.#closeAfter(choicePause, next);
  }

  async #update(): Promise<void> {
    if (this.#waitingFor !== undefined || !this.#phoneZone) return;
    this.#wait(t("Updating router time zone..."));
    const draft = timeZoneModel.draft();
    draft.set(this.#phoneZone);
    const { outcome, message } = await runSave(
      { save: () => draft.save(null, { isQuiet: true }), readBack: () => draft.readBack() },
      { spinner: false },
    );
    // Going back to undefined frees the controls and shows the message. The popup stays open for
    // another try, and no callback runs.
    if (outcome !== "saved") {
      this.#wait(undefined, message);
      return;
    }
    // Not awaited, and a failure is ignored: the zone is already saved, so a failed reading must
    // not hold up the confirmation.
    getLocalTime.reread().catch(() => {});
    this.#closeAfter(savedPause, () => this.#goOn(true));
  }

  #wait(title: string | undefined, failure = ""): void {
    this.#waitingFor = title;
    this.#failure = failure;
    this.draw();
  }

  /**
   * Clears the popup before going on, so the callback does not run underneath it. The timer
   * belongs to the popup's layer.
   */
  #closeAfter(time: number, next: () => void): void {
    this.layer?.after(time, () => {
      this.clear();
      next();
    });
  }

  /**
   * Remembers first, so a check made from within onConfirm already finds the question settled.
   */
  #goOn(isChanged: boolean): void {
    rememberTimeZoneChoice(this.#routerZoneID);
    this.#callbacks.onConfirm(isChanged);
  }
}
