/*
 * Runs a scan for devices that can sense motion, lets the user tick some, and saves the choice.
 * The current `DeviceScan` holds progress and result and redraws the page through its callback;
 * the page itself keeps the selected IDs and a timer for the changing title. Opening or resuming
 * follows a scan that may be under way, while pausing or closing stops following. Each renewed
 * search gets a new scan object, and `#add` writes the selection and then returns to the main
 * motion page.
 */
import check from "icon:check";
import help from "icon:help";
import { html, nothing } from "lit-html";
import { styleMap } from "lit-html/directives/style-map.js";
import { type Device, deviceManager, shownName } from "../../../../corvex-lib/device-manager";
import { addableDevices, isLocalizedSupport } from "../../../../extensions/motion/devices";
import { engineManager } from "../../../../extensions/motion/engineManager";
import { icon } from "../../../../partials/icon";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import { t } from "../../../../runtime/text/translate";
import { drawingOf } from "../../../../shared/deviceIcons";
import { setMotionDevices } from "../../../../shared/sharedMotion/engineConfig";
import { MotionPage } from "../motionPage";
import { shouldShowFWUpdatePopup } from "../updateFirmwarePopup";
import { DeviceScan } from "./scan";
import "../../css/devices.css";

/**
 * The limit grows with the mesh: two nodes allow six selected devices.
 */
const devicesPerNode = 3;

/** Searches for client devices that can sense motion, and adds the chosen ones. */
export class DeviceList extends MotionPage {
  override viewName = "motionDeviceList";
  override headerText = "Select Devices";
  override shouldReinitialize = "forward" as const;
  override events = { "tap .searchAgain": () => this.#searchAgain(), "tap .add": () => this.#add() };

  #scan!: DeviceScan;
  /**
   * Holds IDs and not device objects, so it stays valid when a new scan brings new objects.
   */
  readonly #selected = new Set<string>();
  #isAdding = false;
  /** Seconds since the search was shown, by which its two titles take turns */
  #seconds = 0;
  #titleTimer: ReturnType<typeof setInterval> | undefined;

  override beforeRender(): void {
    this.#selected.clear();
    this.#seconds = 0;
    // Assigned here and not in the field, so every use of `#scan` relies on this having run first.
    this.#scan = new DeviceScan(() => this.update());
  }

  override open(): void {
    super.open();
    // With the firmware popup due, no search is followed, but the active devices are still read.
    if (!shouldShowFWUpdatePopup()) this.#followAgain();
    void this.#readActive();
  }

  override listen(): void {
    this.listenTo(globalEvent, "onPause", this.#stopFollowing);
    this.listenTo(globalEvent, "onResume", this.#followAgain);
  }

  /** After a long absence the screen is not built anew, which would lose the selection. */
  override onResume(): void {}

  override afterClose(): void {
    this.#stopFollowing();
  }

  override headerAction() {
    return html`<button class="navigate" data-view="addDeviceHelp" aria-label=${t("Help")}>${icon(help)}</button>`;
  }

  /**
   * The progress card shows only while a search can run and has no result. Without localized
   * support the page goes straight to the result, where a missing list counts as empty.
   */
  override content() {
    const hints = [
      t("At least 15 feet apart (including your router)"),
      t("Not hidden behind furniture or large objects"),
      t("Not battery-operated"),
    ];
    return html`
      <div class="card padded hints">
        <ul>${hints.map((hint) => html`<li>${icon(check)} ${hint}</li>`)}</ul>
        <button class="button plain navigate" data-view="addDeviceTips">${t("See more tips")}</button>
      </div>
      ${this.#scan.found || !isLocalizedSupport() ? this.#result() : this.#progress()}
    `;
  }

  override footer() {
    return html`<footer><button class="button primary add" ?disabled=${this.#selected.size === 0}>${t("Add")}</button></footer>`;
  }

  #progress() {
    const { percent, takesTime } = this.#scan;
    // The first title stays for seven seconds, then the two alternate every three: seconds 7 to 9
    // say "Checking", 10 to 12 say "Searching", and 13 says "Checking" again.
    const isChecking = this.#seconds >= 7 && (this.#seconds - 7) % 6 < 3;
    return html`
      <div class="card padded searching">
        <h2>${isChecking ? t("Checking compatibility with Vantrel Vigil...") : t("Searching for devices...")}</h2>
        <div class="progress-bar" role="progressbar" aria-label=${t("Progress")} aria-valuenow=${percent}>
          <div class="outline"><div class="bar" style=${styleMap({ transform: `scaleX(${percent / 100})` })}></div></div>
        </div>
        <p>${takesTime ? t("This could take a few minutes. Feel free to walk away or use other apps, but leave the Vantrel app running.") : nothing}</p>
      </div>
    `;
  }

  #result() {
    const devices = this.#found();
    // At the limit only unticked rows are disabled. Ticked ones stay active, so that the user can
    // swap one device for another.
    const isFull = this.#selected.size >= devicesPerNode * deviceManager.nodes.getAll().length;
    const line = ({ deviceID, deviceName, data }: Device) => {
      const isSelected = this.#selected.has(deviceID);
      return html`
        <button class="row tickable" role="checkbox" aria-checked=${isSelected} ?disabled=${isFull && !isSelected} @click=${() => this.#toggle(deviceID)}>
          ${icon(drawingOf(data.deviceIcon))}
          <span class="text"><span class="title"><bdi>${shownName(deviceName)}</bdi></span></span>
        </button>
      `;
    };
    return html`
      <div class="found">
        <h2 role="status">${this.#scan.hasFailed ? t("Oops, something went wrong.") : t("Devices found: {deviceCount}", { deviceCount: devices.length })}</h2>
        <button class="button plain searchAgain">${t("Search again")}</button>
      </div>
      <div class="card">${devices.map(line)}</div>
    `;
  }

  #found(): Device[] {
    return addableDevices(this.#scan.found ?? []);
  }

  #toggle(id: string): void {
    // `delete` returns true if the ID was there, so one line covers both directions: a ticked
    // device is removed, and any other is added.
    if (!this.#selected.delete(id)) this.#selected.add(id);
    this.update();
  }

  /** The engine knows which devices sense already. A lone router gets one only after it has found the first. */
  async #readActive(): Promise<void> {
    // A failed read counts as no engine, so the page works on and the selection stays as it is.
    const engine = await engineManager.getExistingEngine().catch(() => null);
    for (const id of engine?.attributes.botIDs ?? []) this.#selected.delete(id);
    this.update();
  }

  #cycleTitles(): void {
    // Clears an earlier timer first, since two would count the seconds twice as fast.
    clearInterval(this.#titleTimer);
    this.#seconds = 0;
    this.#titleTimer = setInterval(() => {
      this.#seconds++;
      if (this.#scan.found) clearInterval(this.#titleTimer);
      else this.update();
    }, 1000);
  }

  #stopFollowing(): void {
    this.#scan.stop();
    clearInterval(this.#titleTimer);
  }

  /** A result that is on the screen stays, with its selection. A search is picked up by its status. */
  #followAgain(): void {
    this.update();
    const { found, hasFailed } = this.#scan;
    // A failed result does not count as one to keep, so returning to the page tries again.
    if (!isLocalizedSupport() || (found && !hasFailed)) return;
    this.#renewScan();
    this.#cycleTitles();
    // Joins a search instead of ordering one; `start` is used only when the user asks to search
    // again.
    void this.#scan.pickUp();
  }

  /** A stopped scan stays stopped, so that its late answers start nothing. */
  #renewScan(): void {
    this.#scan.stop();
    // The old scan is handed to the new one, after being stopped.
    this.#scan = new DeviceScan(() => this.update(), this.#scan);
  }

  #searchAgain(): void {
    // Comes before anything is changed, so the result and the selection survive if the popup is
    // due.
    if (shouldShowFWUpdatePopup()) return;
    this.#renewScan();
    this.#selected.clear();
    this.#cycleTitles();
    void this.#scan.start();
  }

  async #add(): Promise<void> {
    // A second tap while the first is still being saved is ignored.
    if (this.#isAdding) return;
    const available = this.#found();
    // Selected IDs that the latest result no longer offers are left out here.
    const chosen = available.filter(({ deviceID }) => this.#selected.has(deviceID));
    const deviceIDs = chosen.map(({ deviceID }) => deviceID);
    this.#isAdding = true;
    const isAdded = await this.write("", () => setMotionDevices(deviceIDs, true));
    // Released before the result is judged, so that the user can try again after a refusal. The
    // selection is still there.
    this.#isAdding = false;
    if (!isAdded) return;
    // Logged only once the devices were saved. An empty manufacturer or model is reported as
    // "unknown", just like a missing one.
    this.sandbox.mintReport?.logEvent("Motion: bots added", {
      botsHardwareInformation: chosen.map(({ data: { model } }) => ({
        manufacturer: model?.manufacturer || "unknown",
        model: model?.modelNumber || "unknown",
      })),
      countWirelessChildNodes: deviceManager.nodes
        .getSlaves()
        .filter(
          ({ isOnline, preferredConnection }) =>
            isOnline && preferredConnection?.interfaceType === "Wireless",
        ).length,
      countBotsAdded: chosen.length,
      countBotsAvailable: available.length,
    });
    // The user may have left the page during the save, and must not be pulled away from where they
    // are now.
    if (this.isShown) navigate("vantrel_monitoring", { skipError: true });
  }
}
