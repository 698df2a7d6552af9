/*
 * Shows the WPS switch and pairs a device by push button, or lists the reasons why WPS is not
 * available. The switch saves at once, while Connect hands over to a `WpsSession`, which runs the
 * dialogs and keeps the error text that is drawn here. A success on the PIN page comes back
 * through the `wpsPinSuccess` option and ends in the same confirmation as one by push button.
 */
import check from "icon:check";
import print from "icon:print";
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { macFilterModel, radioCollection, wps } from "../../../extensions/models/wireless";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { productConfig } from "../../../extensions/productConfig/productConfig";
import { wpsUnavailableReasons } from "../../../extensions/stringsMap/wps";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { WpsSession } from "./wpsSession";

/** Switches WPS on and off, and connects a device by its push button. */
export class WpsPage extends SettingsPage<typeof wps, OptionsOf<"vantrel_wireless/wps">> {
  override viewName = "wps";
  override headerText = "WPS";
  override restart = true;
  override isEditable = false;
  override model = this.draftOf(wps);
  protected override confirmsSave = false;
  /**
   * The session calls back into this page: `update` to redraw when its error changes, and
   * `whenClosed` to take down its dialog.
   */
  readonly #session = new WpsSession(this);
  #isConnected = false;

  /**
   * The switch handler negates the draft's value and does not read the checkbox, so the draft
   * decides what is saved.
   */
  override events = {
    "change .enabled": () => this.saveValue("enabled", !this.model.get("enabled")),
    "tap .connect": () => this.#connect(),
    "tap .usePin": () => this.navigate("vantrel_wireless/wpsPin"),
  };

  /**
   * Drops the outcome of an earlier visit. This has to run before `afterOpen`, which may set the
   * connected mark again.
   */
  override beforeRender(): void {
    this.#session.error = "";
    this.#isConnected = false;
  }

  override afterOpen(): void {
    if (!this.options.wpsPinSuccess) return;
    // The option is used up here, so that opening the page again does not announce the same device
    // twice.
    this.options = { ...this.options, wpsPinSuccess: false };
    this.#showConnected();
  }

  /** Whether WPS is available follows from the radios and the MAC filter. */
  protected override async read(): Promise<void> {
    // Only models not read yet are fetched, side by side. WPS itself is fetched on each read and
    // after them; if one of them fails, it is not reached.
    const unread = [radioCollection, macFilterModel].filter(({ isRead }) => !isRead);
    if (unread.length > 0) await Promise.all(unread.map((model) => model.fetch()));
    await wps.fetch();
  }

  /**
   * With even one reason the list replaces the whole content, switch and buttons included. A code
   * that has no text in the map is shown as it is.
   */
  protected override body(): unknown {
    if (wps.unavailableReasons.length === 0) return super.body();
    return html`
      <div class="card padded">
        <p>${t("WPS is not available because of one or more of the following settings:")}</p>
        <ul class="reasons">
          ${wps.unavailableReasons.map((code) => html`<li>${t(wpsUnavailableReasons[code] ?? code)}</li>`)}
        </ul>
      </div>
    `;
  }

  override content() {
    // Off disables the whole fieldset, and with it both buttons. `live` compares with the checkbox
    // as it stands in the page, so a switch the user has flipped is set back if the draft kept its
    // value.
    const isOn = this.model.get("enabled");
    const { modelNumber } = productConfig;
    const { error } = this.#session;
    return html`
      <div class="card">
        ${row({
          title: t("WPS"),
          subtitle: t(
            "Turn on to use WPS to connect devices to your Wi-Fi. When off, WPS will also be turned off on your router.",
          ),
          class: "enabled",
          control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
      <fieldset class="group" ?disabled=${!isOn}>
        <div class="card padded">
          <div class="pairing">
            <img alt="" src=${getPictureByModelNumber(modelNumber)} />
            <span class="divider ${this.#isConnected ? "success" : ""}">${this.#isConnected ? icon(check) : nothing}</span>
            ${icon(print)}
          </div>
          <p class="centered">
            ${t("Wi-Fi Protected Setup allows you to easily connect new devices to your Wi-Fi network without manually configuring security settings.")}
          </p>
        </div>
        ${error ? html`<p class="errorMsg" role="alert">${error}</p>` : nothing}
        <button class="button primary connect">${t("Connect")}</button>
        <button class="button plain usePin">${t("Use a PIN")}</button>
      </fieldset>
    `;
  }

  /**
   * `start` gives false when a session is already running, was refused, ran out or was closed by
   * the user. The page may also have been left during the wait, hence the check of `isOpen` before
   * anything is shown.
   */
  async #connect(): Promise<void> {
    this.#isConnected = false;
    this.hideConfirmationMsg();
    if ((await this.#session.start()) && this.isOpen) this.#showConnected();
  }

  #showConnected(): void {
    this.#isConnected = true;
    this.showConfirmationMsg(t("Device Connected"));
  }
}
