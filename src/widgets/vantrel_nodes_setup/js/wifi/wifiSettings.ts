import { html, nothing } from "lit-html";
import { nodeSettings } from "../../../../extensions/models/wireless/nodeSettings";
import { globalEvent } from "../../../../runtime/globalEvent";
import { t } from "../../../../runtime/text/translate";
import type { WifiEvent } from "../../../../shared/machines/setupWifiMachine/parts";
import type { Step } from "../../../../shared/stepLayout";
import { SetupForm } from "../setupForm";

/** The form has been shown in this run of the app, so what the context holds was typed here. */
let hasOpened = false;

/** Names the new Wi-Fi. The Wi-Fi machine takes the values from the model. */
export class WifiSettings extends SetupForm<typeof nodeSettings, WifiEvent> {
  override model = nodeSettings;
  override viewName = "wifiSettings";
  #error = "";

  override beforeRender(): void {
    const { ssid = "", passphrase = "" } = this.context.device;
    const isRefilled = ssid !== "" && (hasOpened || this.context.hasWifiSaveFailed);
    this.model.set(isRefilled ? { ssid, passphrase } : { ssid: "", passphrase: "" });
    this.#error = "";
    hasOpened = true;
    super.beforeRender();
  }

  override listen(): void {
    this.listenTo(this.model, "change", () => {
      if (this.#error && !this.#firstError()) this.#showError("");
    });
  }

  step(): Step<WifiEvent> {
    return {
      leave: "back",
      lead: this.#notice(),
      title: t("Name your Wi-Fi"),
      lines: [t("Pick something memorable and secure.")],
      body: html`
        ${this.#error ? html`<p class="problem" role="alert">${this.#error}</p>` : nothing}
        ${this.form(this.formBuilder.build(["ssid", "passphrase"]), t("Next"))}
      `,
    };
  }

  #notice(): unknown {
    const state = this.options.machine.currentState;
    if (state === "enterWifiSettingsError") {
      return html`<div class="problem">${t(
        "Something went wrong and we couldn't transfer your Wi-Fi settings. Enter them manually for devices to reconnect automatically, or choose something new.",
      )}</div>`;
    }
    if (state !== "retry" && !this.context.hasWifiSaveFailed) return nothing;
    return html`
      <div class="problem">
        <h2>${t("Unable to save network settings")}</h2>
        ${t("Something went wrong. Please try again.")}
        ${state === "retry" ? html`<button class="button" data-event="RETRY">${t("Try Again")}</button>` : nothing}
      </div>
    `;
  }

  #firstError(): string {
    const { ssid, passphrase } = this.formBuilder.validate() ?? {};
    return ssid ?? passphrase ?? "";
  }

  #showError(message: string): void {
    this.#error = message;
    this.update();
  }

  protected override validateAndSubmit(): Promise<void> {
    this.#showError(t(this.#firstError()));
    return super.validateAndSubmit();
  }

  protected async submit(): Promise<void> {
    const { ssid, passphrase } = this.model.attributes;
    globalEvent.emit("radioInfo", this.model.getRadios());
    Object.assign(this.context.device, { ssid, passphrase });
    this.send("SAVE");
  }
}
