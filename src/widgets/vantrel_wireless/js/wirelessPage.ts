import { html } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import { WanSettings } from "../../../extensions/models/WANSettingsModel";
import { bandSteeringSettings } from "../../../extensions/models/wireless/bandSteering";
import type { Radio } from "../../../extensions/models/wireless/radio";
import { type RadioCollection, radioCollection } from "../../../extensions/models/wireless/radioCollection";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { helpLink } from "../../../extensions/ui/help";
import { fieldHasFocus } from "../../../extensions/views/fields";
import { row } from "../../../partials/row";
import { unbroken } from "../../../partials/unbroken";
import { globalEvent } from "../../../runtime/globalEvent";
import { markup, t } from "../../../runtime/text/translate";
import { scheduleNotice } from "../../../shared/wifiSave/schedule";
import { WifiPage } from "../../../shared/wifiSave/wifiPage";
import { BandSteering } from "./bandSteering";
import { networksOf } from "./networks";
import { radioView } from "./radioView";
import { shareRadios } from "./share";

/** What a phone needs to know that a save has thrown off the Wi-Fi. */
interface Reconnection {
  /** Nothing when neither a name nor a password has changed */
  radio: Radio | undefined;
  passwordChanged: boolean;
  wasBehindRouter: boolean;
}

/** The names and passwords of the router's networks. */
export class WirelessPage extends WifiPage<RadioCollection> {
  override viewName = "wireless";
  override headerText = "Wi-Fi Settings";
  override model = this.draftOf(radioCollection);
  protected override saveSettings = { spinner: saveSpinners.networks };
  /** Of the last save, as long as the phone has to be taken back by hand */
  reconnectObj: Reconnection | undefined;
  readonly #steeringDraft = this.draftOf(bandSteeringSettings);
  readonly #steering = new BandSteering(this.#steeringDraft, this.model);
  /** The band that leads to the main router in wireless bridge mode */
  #bridgeBand: string | undefined;

  override events = {
    "tap .advancedSettings": (_: Event, row: HTMLElement) => this.advancedSettings(row.dataset["id"]),
    "tap .bandSteeringMode": () =>
      this.navigate("vantrel_wireless/bandSteeringMode", { model: this.#steeringDraft }),
    "change .bandSteering": () => this.#steering.toggle(),
    "tap .showMeHow": () => globalEvent.emit("showMeHow", { model: this.reconnectObj?.radio }),
  };

  override content() {
    const sections = networksOf(this.model).map((radio) =>
      radioView(radio, this.model, radio.get("band") === this.#bridgeBand ? undefined : this.formOf(radio)),
    );
    return html`
      ${scheduleNotice(this.lastKnownSchedule)} ${this.#steering.template()}
      ${sections}
      <div class="card">${row({ title: t("Connect a Device With WPS"), view: "vantrel_wireless/wps" })}</div>
      ${helpLink(t("Learn more about Wi-Fi Settings"))}
    `;
  }

  override afterOpen(): void {
    this.#steering.takePicked();
    super.afterOpen();
    void this.fixRadioDisplay();
  }

  /** The router tells which band it uses for itself. */
  async fixRadioDisplay(): Promise<void> {
    // A sign-in leaves it unread, and the list of steering modes depends on it too.
    if (!WanSettings.isRead) await WanSettings.fetch({ isQuiet: true }).catch(() => {});
    const isBridge = WanSettings.get("wanType") === "WirelessBridge";
    const status = isBridge
      ? await this.sandbox.connectivity.getWanStatus().catch(() => undefined)
      : undefined;
    const { band } = status?.output.wirelessConnection ?? {};
    this.#bridgeBand = band && band !== "2.4GHz" ? "5GHz" : band;
    this.update();
  }

  /** That screen has a draft of its own: what was typed here stays here. */
  advancedSettings(id: string | undefined): void {
    if (!fieldHasFocus())
      this.navigate("vantrel_wireless/advancedSettings", { model: radioCollection.get(id) });
  }

  optionalLinkCb(_event: Event, _path: string, radio: unknown): void {
    shareRadios(this.sandbox, this.model, radio as Radio);
  }

  // Saving

  protected override async write(): Promise<void> {
    await this.model.save();
  }

  protected override readBack(): Promise<boolean> {
    return this.model.readBack();
  }

  /** The phone goes along to the new network, or stays on the old one. */
  protected override async send(): Promise<SaveResult> {
    const { connectivity } = this.sandbox;
    const current = connectivity.getCurrentRadio();
    const present = this.model.get(current?.radioID);
    const newName = present?.newName;
    this.reconnectObj = {
      passwordChanged: this.model.didPasswordChanged(),
      radio: this.model.getRadioToReconnect(present),
      wasBehindRouter: connectivity.isBehindRouter,
    };
    if (newName !== undefined) connectivity.setSSID(newName);
    const result = await super.send();
    if (result.outcome === "refused" && current && newName !== undefined)
      connectivity.setSSID(current.settings.ssid);
    if (result.outcome === "saved") this.#steeringDraft.commit();
    return result;
  }

  protected override afterSave({ outcome, isCutOff }: SaveResult): void {
    if (outcome !== "saved") return;
    const { connectivity } = this.sandbox;
    if (connectivity.isNodesRouter) radioCollection.setDoSplitNodesRadios();
    if (!isCutOff) {
      // The cloud may have confirmed it to a phone that has lost the Wi-Fi.
      const isBack = connectivity.getCredentials().loginType === "local" || connectivity.isBehindRouter;
      if (isBack) this.reconnectObj = undefined;
      void devicelist.refreshCache();
    }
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

  /** Every device in the house is about to lose the Wi-Fi. */
  protected override async confirmSave(): Promise<boolean> {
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
    return this.model.areAllRadiosOff() || this.lastKnownSchedule?.isCurrentlyBlocked === true;
  }

  /** Who can reach the router through the cloud goes on. */
  protected override leadBack(): void {
    const { connectivity } = this.sandbox;
    const { wifi, data } = connectivity.getConnection();
    if (connectivity.getCredentials().loginType === "cloud" && (wifi || data)) return;
    const { radio = this.model.at(0), passwordChanged } = this.reconnectObj ?? {};
    this.reconnectObj = undefined;
    connectivity.openConnectToSsid({ model: radio, passwordChanged });
  }
}
