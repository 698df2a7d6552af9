/*
 * Draws the devices under parental control in two groups, online and offline, below a switch for
 * the whole network. PageData runs the reads of the router's clock, the settings and the device
 * list, and calls content() once #isKnown holds; until then it draws the state of the read. Events
 * about settings or devices, and the clock watch, ask for a redraw, and each redraw takes its rows
 * afresh from the shared models. GlobalSwitch holds the state of the switch and of its save, while
 * this page adds the overlay and the failure message.
 */
import add from "icon:add";
import { html, nothing } from "lit-html";
import picture from "../../../assets/parentalControls/bedtime.svg";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { hasNetworkSecurity } from "../../../extensions/models/parentalControls/support";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { navigate } from "../../../runtime/navigate";
import { t } from "../../../runtime/text/translate";
import { loadRulesDB } from "../../../shared/dbManager";
import { areSettingsKnown, readSettings } from "../../../shared/parentalControls/read";
import { getRuleModel, isFull } from "../../../shared/parentalControls/rule";
import { addNewAddresses } from "../../../shared/parentalControls/save";
import { bulleted } from "../../../shared/stepLayout";
import { deviceLi, rowEvents } from "./deviceLi";
import { getPCDevices, listOf } from "./deviceLists";
import { GlobalSwitch } from "./globalSwitch";
import { ListPage } from "./listPage";
import { PageData } from "./pageData";
import { featureName, isKinwell } from "./product";
import { ClockWatch, routerNow } from "./routerClock";

/**
 * Milliseconds. After 12 seconds the overlay goes although the save is still running, so a slow
 * router does not keep the list locked.
 */
const overlayLimit = 12_000;

/** The switch for the whole network and the controlled devices, or an introduction while there is none. */
export class ParentalControls extends ListPage {
  override viewName = "index";
  override events = {
    ...rowEvents(this, "vantrel_parental_controls"),
    "change .changeParentalControl": () => this.#setEnableParentalControl(),
    "tap .addDevice": () => navigate("vantrel_parental_controls/deviceList"),
  };

  readonly #switch = new GlobalSwitch(this);
  readonly #clock = new ClockWatch(() => this.drawSoon());
  readonly #data = new PageData(
    this,
    () => this.#read(),
    () => this.#isKnown,
  );
  /** The router has answered, if only with an empty list. */
  #hasDeviceAnswer = false;
  /**
   * Counts only together with the switch's isSaving, so nothing has to reset it when a save ends
   * in time.
   */
  #showsOverlay = false;

  /**
   * An empty collection can mean that no answer has come yet or that there are no devices. The
   * flag tells these apart, so the introduction does not appear while the list is loading.
   */
  get #isKnown(): boolean {
    return (
      areSettingsKnown() &&
      routerNow() !== undefined &&
      (deviceCollection.length > 0 || this.#hasDeviceAnswer)
    );
  }

  override title(): string {
    return featureName();
  }

  override listen(): void {
    // New addresses are looked for after each of these events, since a device may have joined by
    // an address that its rule lacks.
    this.#data.listen(() => {
      this.drawSoon();
      addNewAddresses();
    });
    this.whenClosed(() => this.#clock.stop());
    void this.#data.load();
  }

  override onResume(): void {
    void this.#data.load();
  }

  protected override body(): unknown {
    return this.#data.body(() => this.content());
  }

  override content() {
    const devices = getPCDevices();
    if (devices.length === 0) return introduction();
    const { isOn, isSaving } = this.#switch;
    return html`
      ${this.largeTitle()}
      <div class="card">${row({ title: featureName(), control: this.#switch.template() })}</div>
      <div class="deviceArea ${isOn ? "" : "dimmed"}" ?inert=${!isOn || (isSaving && this.#showsOverlay)}>
        <button class="button addDevice" ?disabled=${isFull()}>${icon(add)} ${t("Add a device")}</button>
        ${limit()}
        ${this.#group(
          t("Online"),
          devices.filter((device) => device.get("isOnline")),
        )}
        ${this.#group(
          t("Offline"),
          devices.filter((device) => !device.get("isOnline")),
        )}
        ${isSaving && this.#showsOverlay ? html`<div class="savingOverlay"><div class="spinner"></div></div>` : nothing}
      </div>
      ${this.helpLink()}
    `;
  }

  /**
   * Waits for #isKnown, since the list is also empty before the first answer. With devices in the
   * list, content() has its own button.
   */
  override footer() {
    if (!this.#isKnown || getPCDevices().length > 0) return nothing;
    return html`
      <footer>
        <button class="button primary addDevice" ?disabled=${isFull()}>${t("Control a Device")}</button>
        ${limit()}
      </footer>
    `;
  }

  /**
   * The rules are loaded once for the group and handed to each getRuleModel() call.
   */
  #group(title: string, members: DeviceModel[]): unknown {
    if (members.length === 0) return nothing;
    const { devices, linked } = listOf(members);
    const records = loadRulesDB();
    const rows = this.rows(
      devices,
      (device, rule?: ParentalRuleModel) => deviceLi(device, { rule, isLinked: linked.has(device) }),
      (device) => getRuleModel(device, records),
    );
    return html`<h2 class="sectionTitle">${title}</h2><ul class="card">${rows}</ul>`;
  }

  /**
   * Promise.all rejects with the first failure, so the flag is set only when all three reads
   * succeed. PageData.load() catches the rejection.
   */
  async #read(): Promise<void> {
    await Promise.all([this.#clock.start(), readSettings(), deviceCollection.fetch()]);
    this.#hasDeviceAnswer = true;
    this.drawSoon();
  }

  async #setEnableParentalControl(): Promise<void> {
    // A change during a save is dropped, and the redraw puts the checkbox back to the state that
    // the switch holds.
    if (this.#switch.isSaving) return this.update();
    this.hideFailMsg();
    this.#showsOverlay = true;
    const limit = setTimeout(() => {
      this.#showsOverlay = false;
      this.update();
    }, overlayLimit);
    const message = await this.#switch.toggle();
    clearTimeout(limit);
    if (message && this.isOpen) this.showFailMsg(message);
  }
}

const limit = () =>
  isFull() ? html`<p class="subline">${t("Maximum number of devices added")}</p>` : nothing;

const introduction = () => html`
  <h2 class="claim">${t("Manage your kids online.")}</h2>
  <img class="illustration" src=${picture} alt="" width="320" height="200" />
  ${
    hasNetworkSecurity()
      ? html`<p class="subline">${t("Choose custom filters that keep inappropriate content from your kids' devices, and set internet access schedules to limit online time.")}</p>`
      : html`
          ${bulleted(t("Schedule a Pause"), !isKinwell() && t("Block specific websites"))}
        `
  }
`;
