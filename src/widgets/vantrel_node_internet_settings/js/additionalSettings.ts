import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import type { MacAddressSettings, WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { mut } from "../../../extensions/stringsMap/internet";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { gotoAppSettings } from "../../../shared/sharedFunctions/appSettings";
import { behaviorText } from "./connectionMode";
import { remoteNotice } from "./remoteNotice";

/** The settings that few providers ask for. Save hands them to the page before. */
export class AdditionalSettings extends SettingsPage<
  WanSettingsModel,
  OptionsOf<"vantrel_node_internet_settings/additionalSettingsView">
> {
  override viewName = "additionalSettingsView";
  override headerText = "Additional Settings";
  override editOnly = true;
  #mac!: MacAddressSettings;

  override events = {
    "change .macClone input": () =>
      this.#mac.set("isMACAddressCloneEnabled", !this.#mac.get("isMACAddressCloneEnabled")),
    "tap .appSettings": () => gotoAppSettings(),
  };

  override beforeRender(): void {
    this.#mac = this.draftOf(this.options.macAddress);
  }

  override listen(): void {
    this.#followNetwork();
    this.listenTo(globalEvent, "networkChange", this.#followNetwork);
  }

  readonly #followNetwork = (): void => {
    this.isEditable = this.sandbox.connectivity.isBehindRouter || this.hasEdits;
    this.update();
  };

  override content() {
    const mtu = t(Number(this.model.get("mtu")) === 0 ? mut.auto : mut.manual);
    const isCloning = this.#mac.get("isMACAddressCloneEnabled");
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(isCloning)} />`;
    const ofType = this.#settingsOfType();
    return html`
      ${remoteNotice(this.sandbox)}
      <fieldset class="group" ?disabled=${!this.sandbox.connectivity.isBehindRouter}>
        ${ofType ? html`<div class="card">${ofType}</div>` : nothing}
        <div class="card">${row({ title: t("MTU"), value: mtu, view: "vantrel_node_internet_settings/mtuView" })}</div>
        <div class="card">
          ${row({ title: t("MAC Address Clone"), class: "macClone", control })}
          <fieldset class="group" ?disabled=${!isCloning}>${this.formOf(this.#mac).build(["macAddress"])}</fieldset>
        </div>
      </fieldset>
    `;
  }

  #settingsOfType(): unknown[] | undefined {
    switch (this.model.get("wanType")) {
      case "Static":
        return this.form.build(["staticSettings.dnsServer2", "staticSettings.dnsServer3"]);
      case "PPPoE":
        return [this.form.build(["pppoeSettings.serviceName"]), this.#connectionMode()];
      case "PPTP":
        return [this.#address(), this.#connectionMode()];
      case "L2TP":
        return [this.#connectionMode()];
      default:
        return undefined;
    }
  }

  #address() {
    const subtitle = this.model.get("tpSettings.useStaticSettings")
      ? t("Specify an IPv4 address")
      : t("Obtain IPv4 address automatically (DHCP)");
    return row({
      title: t("IP Address"),
      subtitle,
      view: "vantrel_node_internet_settings/pptpIPAddressView",
    });
  }

  #connectionMode() {
    const subtitle = behaviorText(this.model);
    return row({
      title: t("Connection Mode"),
      subtitle,
      view: "vantrel_node_internet_settings/connectionModeView",
    });
  }
}
