/*
 * Draws the dashboard tile's switch, device rows and failure texts, on behalf of a view that
 * exists before this code is loaded. While the tile is open, changes to rules and devices run one
 * shared step, which redraws the tile and then starts whatever the new data calls for. Each
 * drawing reads the devices and rules afresh, so the fields here keep only what those cannot tell:
 * the fold, failures, and which background work has been started.
 */
import add from "icon:add";
import { html, nothing } from "lit-html";
import { scheduleTypes } from "../../../corvex-lib/corvex-util/week";
import { patiently, startTime } from "../../../extensions/authentication/finish";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { ruleCollection } from "../../../extensions/models/parentalControls/rules";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { isBackFromOffline } from "../../../extensions/saving/failureBanner";
import { icon } from "../../../partials/icon";
import { type TileOptions, tile } from "../../../partials/tile";
import { globalEvent } from "../../../runtime/globalEvent";
import { whenIdle } from "../../../runtime/idle";
import { t } from "../../../runtime/text/translate";
import { loadRulesDB } from "../../../shared/dbManager";
import { areSettingsKnown, followSettings, readSettings } from "../../../shared/parentalControls/read";
import { getRuleModel } from "../../../shared/parentalControls/rule";
import { addNewAddresses } from "../../../shared/parentalControls/save";
import type { DashboardTile } from "../../../shared/tile";
import { deviceLiDashboard, rowEvents } from "./deviceLi";
import { getPCDevices, listOf } from "./deviceLists";
import { GlobalSwitch } from "./globalSwitch";
import { ClockWatch } from "./routerClock";

const foldedRows = 5;

/** The tile's switch and rows. */
export class TileBody {
  readonly #tile: DashboardTile & { isOpen: boolean };
  readonly #switch: GlobalSwitch;
  readonly #clock = new ClockWatch(() => this.#tile.update());
  #isWatchingClock = false;
  #showsAll = false;
  #hasAskedForFilter = false;
  #hasReadFailed = false;
  #saveFailure = "";

  constructor(view: DashboardTile & { isOpen: boolean }) {
    this.#tile = view;
    this.#switch = new GlobalSwitch(view);
    view.events = {
      ...rowEvents(view, "vantrel_homescreen"),
      "change .changeParentalControl": () => this.#setEnableParentalControl(),
      "tap .showMore": () => {
        this.#showsAll = !this.#showsAll;
        view.update();
      },
    };
    // The view was set up before this body was loaded, so handlers assigned now take effect only
    // when they are delegated again.
    view.delegateEvents();
    // The tile may have been opened while this module was still loading; the view's listen() then
    // found no body to open.
    if (view.isOpen) this.open();
  }

  /** Also runs when the app resumes on the dashboard. */
  open(): void {
    // Clears the clock flag as well, so that #follow() below can start the watch anew after a
    // resume.
    this.close();
    if (!isBackFromOffline()) this.#saveFailure = "";
    this.#tile.listenTo(globalEvent, "parentalControls:update", this.#follow);
    this.#tile.listenTo(deviceCollection, "collectionSync", this.#follow);
    this.#tile.listenTo(parentalControlSettings, "complete", followSettings);
    this.#follow();
  }

  close(): void {
    this.#clock.stop();
    this.#isWatchingClock = false;
  }

  /** The settings come with the start-up transaction. They are read here only if that has failed. */
  async fetch(): Promise<void> {
    if (areSettingsKnown()) return followSettings();
    // A rejected read becomes true instead of an exception, so the tile can show the failure as
    // text. A later read that succeeds sets the flag back to false.
    this.#hasReadFailed = await patiently(this.#tile.sandbox.authentication, readSettings, startTime).then(
      () => false,
      () => true,
    );
    this.#tile.update();
  }

  template(head: TileOptions): unknown {
    if (!areSettingsKnown()) {
      return this.#hasReadFailed
        ? tile({ ...head, status: t("These settings could not be loaded."), tone: "bad" })
        : tile({ ...head, status: t("Loading...") });
    }
    const failure = this.#saveFailure ? ({ status: this.#saveFailure, tone: "bad" } as const) : undefined;
    const { isOn } = this.#switch;
    const { devices, linked } = listOf(getPCDevices());
    const addMark = html`<button class="iconButton navigate" data-view="vantrel_parental_controls" aria-label=${t("Control a Device")}>${icon(add)}</button>`;
    // With the switch off and no device there is nothing to switch, so a button for adding one
    // takes its place.
    const control = isOn || devices.length > 0 ? this.#switch.template() : addMark;
    // The failure is spread last, so that its "bad" tone replaces "on" or "off".
    const top = tile({ ...head, tone: isOn ? "on" : "off", control, ...failure });
    const records = loadRulesDB();
    const listed = isOn ? devices : [];
    const shown = this.#showsAll ? listed : listed.slice(0, foldedRows);
    // With 8 devices, 5 are shown and the button says "3 more"; unfolded, all 8 are shown. With 5
    // or fewer the amount is zero or negative and there is no button.
    const deviceAmount = listed.length - foldedRows;
    const more = this.#showsAll ? t("show fewer devices") : t("{deviceAmount} more", { deviceAmount });
    return html`
      ${top}
      <ul class="lines" ?hidden=${shown.length === 0}>
        ${shown.map((device) => deviceLiDashboard(device, getRuleModel(device, records), linked.has(device)))}
      </ul>
      ${deviceAmount > 0 ? html`<button class="showMore">${more}</button>` : nothing}
    `;
  }

  /**
   * An arrow function in a field, because it is handed over as a bare callback and must keep its
   * `this`.
   */
  readonly #follow = (): void => {
    this.#tile.update();
    addNewAddresses();
    // Only a schedule's text depends on the time.
    if (
      !this.#isWatchingClock &&
      ruleCollection.find((rule) => rule.scheduleType === scheduleTypes.specific)
    ) {
      // Set before the start, so that the next event does not start a second watch.
      this.#isWatchingClock = true;
      void this.#clock.start();
    }
    if (!this.#hasAskedForFilter && parentalControlSettings.get("supportedCategories")?.length) {
      // Unlike the clock flag, this one is not reset by close(): the page is preloaded once for
      // each TileBody.
      this.#hasAskedForFilter = true;
      whenIdle(() => globalEvent.emit("preloadViews", ["vantrel_parental_controls/setBastionFilters"]));
    }
  };

  async #setEnableParentalControl(): Promise<void> {
    this.#saveFailure = "";
    this.#saveFailure = await this.#switch.toggle();
    this.#tile.update();
  }
}
