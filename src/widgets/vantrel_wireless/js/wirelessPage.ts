import { html, nothing } from "lit-html";
import { getWF6CombinedSecurityType } from "../../../corvex-lib/corvex-util/wifiSecurity";
import { devicelist } from "../../../extensions/models/devicelist";
import { WanSettings } from "../../../extensions/models/WANSettingsModel";
import { bandSteeringSettings } from "../../../extensions/models/wireless/bandSteering";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { helpLink } from "../../../extensions/ui/help";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { screenExists } from "../../../runtime/screenExists";
import { markup, t } from "../../../runtime/text/translate";
import { offerSave } from "../../../shared/wifiSave/editing";
import { scheduleNotice } from "../../../shared/wifiSave/schedule";
import { WifiPage } from "../../../shared/wifiSave/wifiPage";
import { saveWifi } from "../../../shared/wifiSave/wifiSave";
import { BandSteering } from "./bandSteering";
import { networksOf } from "./networks";
import { RadioView } from "./radioView";

/** What a phone needs to know that a save has thrown off the Wi-Fi. */
interface Reconnection {
  /** Nothing when neither a name nor a password has changed */
  radio: Radio | undefined;
  passwordChanged: boolean;
  wasBehindRouter: boolean;
}

/** The names and passwords of the router's networks. */
export class WirelessPage extends WifiPage {
  override viewName = "wireless";
  override headerText = "Wi-Fi Settings";
  readonly collection = radioCollection;
  /** What was typed before the user went on to a radio's other settings */
  unsavedChanges: (() => void)[] = [];
  /** Of the last save, as long as the phone has to be taken back by hand */
  reconnectObj: Reconnection | undefined;
  #steering!: BandSteering;
  /** The band that leads to the main router in wireless bridge mode */
  #bridgeBand: string | undefined;

  override events = {
    "tap .advancedSettings": (_: Event, row: HTMLElement) => this.advancedSettings(row.dataset["id"]),
    "tap .bandSteeringMode": () =>
      this.navigate("vantrel_wireless/bandSteeringMode", { model: bandSteeringSettings }),
    "change .bandSteering": () => this.#toggleSteering(),
    "tap .showMeHow": () => globalEvent.emit("showMeHow", { model: this.reconnectObj?.radio }),
  };

  override beforeRender(): void {
    super.beforeRender();
    this.#steering = new BandSteering();
  }

  override content() {
    this.renderRadios();
    return html`
      ${scheduleNotice(this.lastKnownSchedule)} ${this.#steering.template()}
      ${this.sections.map(({ el }) => el)}
      ${
        screenExists("vantrel_wireless/wps")
          ? html`<div class="card">${row({ title: t("Connect a Device With WPS"), view: "vantrel_wireless/wps" })}</div>`
          : nothing
      }
      ${screenExists("vantrel_wireless/helpInfo") ? helpLink(t("Learn more about Wi-Fi Settings")) : nothing}
    `;
  }

  /** A section for each network. One that stays keeps its fields as they are. */
  renderRadios(): void {
    const known = new Map(this.sections.map((section) => [section.model, section]));
    const { sandbox } = this;
    const sections = networksOf(this.collection).map((model) => {
      const section = (known.get(model) ?? create(RadioView, { sandbox, model })) as RadioView;
      section.isBridge = model.get("band") === this.#bridgeBand;
      section.update();
      return section;
    });
    const isSame =
      sections.length === this.sections.length && sections.every((each) => known.has(each.model));
    if (!isSame) this.sections = sections;
  }

  override afterOpen(): void {
    this.#steering.takePicked();
    super.afterOpen();
    void this.fixRadioDisplay();
  }

  override finishOpen(): void {
    for (const repeat of this.unsavedChanges.splice(0)) repeat();
    const isEdited = this.#steering.isEdited || this.collection.models.some((radio) => radio.hasEdits);
    offerSave(this, this.formBuilderController, isEdited);
  }

  protected override get isRead(): boolean {
    return this.collection.isRead && bandSteeringSettings.isRead;
  }
  protected override get isEmpty(): boolean {
    return this.collection.length === 0;
  }
  protected override readonly readAction = radioCollection.readAction;

  protected override async take(): Promise<void> {
    await Promise.all([this.collection.fetch(), bandSteeringSettings.fetch()]);
    this.#steering.preserveState();
  }

  /** The router tells which band it uses for itself. */
  async fixRadioDisplay(): Promise<void> {
    const isBridge = WanSettings.get("wanType") === "WirelessBridge";
    const status = isBridge
      ? await this.sandbox.connectivity.getWanStatus().catch(() => undefined)
      : undefined;
    const { band } = status?.output.wirelessConnection ?? {};
    this.#bridgeBand = band && band !== "2.4GHz" ? "5GHz" : band;
    this.update();
  }

  #toggleSteering(): void {
    this.#steering.toggle();
    this.formBuilderController.showFormControls();
    this.update();
  }

  /** Changes wait here for the user: saved from the next screen, they would come as a surprise. */
  advancedSettings(id: string | undefined): void {
    if (fieldHasFocus()) return;
    if (this.formBuilderController.formControlsAreVisible) {
      const { choice, isEdited } = this.#steering;
      const edited = this.collection.filter((radio) => radio.hasEdits);
      this.unsavedChanges = edited.map((radio) => radio.noteEdits());
      if (isEdited) this.unsavedChanges.push(() => this.#steering.choose(choice));
      this.formBuilderController.cancel();
    }
    this.navigate("vantrel_wireless/advancedSettings", { model: this.collection.get(id) });
  }

  // Saving

  async save(): Promise<void> {
    this.hideKeyboard();
    if (!this.isValid() || !(await this.#isAgreed())) return;
    this.#shareNetwork();
    const forget = this.#markChanges();
    const { collection, formBuilderController, sandbox } = this;
    const outcome = await saveWifi(sandbox, "networks", () => collection.save());
    if (outcome === "failed") {
      forget();
      this.tellRefusal(collection.errorHandler);
      return;
    }
    for (const radio of collection) radio.preserveState();
    if (outcome === "cutOff") this.#reconnect();
    else {
      this.reconnectObj = undefined;
      void devicelist.refreshCache();
    }
    formBuilderController.finishSave();
  }

  finishSave(): void {
    this.#steering.preserveState();
    const { radio, wasBehindRouter } = this.reconnectObj ?? {};
    if (!radio || !wasBehindRouter) return;
    this.showConfirmationMsg(
      html`
        <button class="showMeHow">
          ${markup("Saved. Don't forget to reconnect your devices. <a>Show me how</a>")}
        </button>
      `,
      "information",
    );
  }

  cancel(): void {
    this.#steering.undo();
    // Those without a section too: a save that failed may have changed them.
    for (const radio of this.collection) radio.undo();
    if (this.sandbox.connectivity.isNodesRouter) this.collection.setDoSplitNodesRadios();
    this.update();
  }

  override beforeBackButtonClose(): void {
    for (const radio of this.collection) if (radio.hasEdits) radio.undo();
  }

  /** Every device in the house is about to lose the Wi-Fi. */
  async #isAgreed(): Promise<boolean> {
    const { connectivity, dialog } = this.sandbox;
    const buttonLabels = { cancel: t("Cancel"), confirm: t("Continue") };
    if (this.checkIfWirelessOff()) {
      const title = t("Changes to your Wi-Fi settings will take effect when Wi-Fi comes back on.");
      return dialog.alert({ title: unbroken(title), buttonLabels });
    }
    if (!connectivity.isNodesRouter) return true;
    const message = t(
      "Changing Wi-Fi name and/or password will cause all wireless devices to disconnect from your Wi-Fi network. You will have to reconnect each device. Do you want to continue?",
    );
    return dialog.alert({ message: unbroken(message), buttonLabels });
  }

  checkIfWirelessOff(): boolean {
    return this.collection.areAllRadiosOff() || this.lastKnownSchedule?.isCurrentlyBlocked === true;
  }

  /** The radios of a mesh carry one network, each with the security that its band allows. */
  #shareNetwork(): void {
    const { collection } = this;
    if (!this.sandbox.connectivity.isNodesRouter) return;
    if (collection.doSplitRadios) {
      collection.setDoSplitNodesRadios();
      return;
    }
    const first = collection.find((radio) => radio.get("band") === "2.4GHz");
    if (!first) return;
    const shared = collection.getCleanModel(first);
    for (const radio of collection) {
      if (radio === first) continue;
      const settings = { ...radio.get("settings"), ...(shared as object) };
      const is6GHz = radio.get("band") === "6GHz";
      const security = is6GHz
        ? getWF6CombinedSecurityType(radio.attributes, first.get("settings.security"))
        : first.get("settings.security");
      radio.set("settings", { ...settings, security });
    }
  }

  /** Notes how the phone gets back. Gives what takes that back. */
  #markChanges(): () => void {
    const { collection, sandbox } = this;
    const { connectivity } = sandbox;
    for (const radio of collection) if (radio.newName !== undefined) radio.set("ssidChanged", true);
    const current = connectivity.getCurrentRadio();
    const present = collection.get(current?.radioID);
    const newName = present?.newName;
    if (newName !== undefined) {
      present?.set("currentlyConnected", true);
      connectivity.setSSID(newName);
    }
    this.reconnectObj = {
      passwordChanged: collection.didPasswordChanged(),
      radio: collection.getRadioToReconnect(),
      wasBehindRouter: connectivity.isBehindRouter,
    };
    return () => {
      this.reconnectObj = undefined;
      if (current && newName !== undefined) connectivity.setSSID(current.settings.ssid);
    };
  }

  /** The phone is off the Wi-Fi. Who can reach the router through the cloud goes on; others are led back. */
  #reconnect(): void {
    const { connectivity } = this.sandbox;
    const { wifi, data } = connectivity.getConnection();
    if (connectivity.getCredentials().loginType === "cloud" && (wifi || data)) return;
    const { radio = this.collection.at(0), passwordChanged } = this.reconnectObj ?? {};
    this.reconnectObj = undefined;
    connectivity.openConnectToSsid({ model: radio, passwordChanged });
  }
}
