import add from "icon:add";
import { html, nothing } from "lit-html";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { WanSettingsModel } from "../../../../extensions/models/WANSettingsModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { icon } from "../../../../partials/icon";
import type { EventTable } from "../../../../runtime/mvc/gestures";
import { isEqual } from "../../../../runtime/paths";
import { sleep } from "../../../../runtime/sleep";
import { t, text } from "../../../../runtime/text/translate";
import type { InternetCheckEvent } from "../../../../shared/machines/internetCheckMachine/context";
import { linked, type Step } from "../../../../shared/stepLayout";
import { type Attempt, IspForm, type WanPath } from "./ispForm";
import { nextButton } from "./linePage";

const required = [
  "staticSettings.ipAddress",
  "staticSettings.subnetMask",
  "staticSettings.gateway",
  "staticSettings.dnsServer1",
] as const;
const optional = ["staticSettings.dnsServer2", "staticSettings.dnsServer3"] as const;

const address = { kind: "address", placeholder: text("e.g. 192.0.2.1") } as const;
const fields = {
  ...Object.fromEntries([...required, ...optional].map((path) => [path, address])),
  "staticSettings.ipAddress": { ...address, label: text("IP Address") },
  "staticSettings.subnetMask": { ...address, placeholder: text("e.g. 255.255.0.0") },
};

/** Milliseconds under the spinner, and from the save until the line is checked */
const spinnerTime = 5000;
const settlingTime = 90_000;

/** The addresses of a line without DHCP. */
export class StaticIP extends IspForm {
  #optionalCount = 0;

  override events: EventTable = {
    "tap .addDns": () => {
      this.#optionalCount += 1;
      this.update();
    },
  };

  protected get paths(): WanPath[] {
    return [...required, ...optional.slice(0, this.#optionalCount)];
  }

  protected prepare(model: WanSettingsModel): void {
    // An attempt with PPPoE may have left tagging on.
    if (vrex.isServiceSupported("/router/Router8")) model.set("wanTaggingSettings", { isEnabled: false });
    model.set("wanType", "Static");
  }

  /** A field with text is never hidden, since its value is sent. */
  override beforeRender(): void {
    super.beforeRender();
    this.#optionalCount = optional.findLastIndex((path) => this.typed.getAt(path)) + 1;
  }

  override listen(): void {
    this.listenTo(this.typed, "change", () => this.update());
  }

  protected noInternetError(): unknown {
    const goOn = t("You can also keep these settings and continue without internet.");
    return html`
      <p>${t("We were unable to connect to the internet. Please check your settings and try again.")}</p>
      <p>${linked("WITHOUTINTERNET", html`<a>${goOn}</a>`)}</p>
    `;
  }

  protected async apply(attempt: Attempt): Promise<void> {
    this.sandbox.customInternetSettings = "static";
    const saving = this.#save(attempt);
    await this.sandbox.uiInterface.during(t("Saving"), () => Promise.race([saving, sleep(spinnerTime)]));
    if (!(await saving) || attempt.isDropped) return;
    await new Promise<void>((resolve) => this.after(settlingTime, resolve));
    this.report(attempt, "NEXT");
  }

  /** True when the node has the settings. */
  async #save(attempt: Attempt): Promise<boolean> {
    const request = this.typed.getData();
    try {
      if (!(await this.findPort(attempt))) return false;
    } catch {
      if (!attempt.isDropped) this.showError(this.noInternetError());
      return false;
    }
    const result = await this.write(
      () => vrex.send("/router/SetWANSettings", request),
      ({ staticSettings }) => isEqual(staticSettings, request.staticSettings),
    );
    if (result.outcome !== "saved" && !attempt.isDropped) this.showError(saveError(result));
    return result.outcome === "saved";
  }

  step(): Step<InternetCheckEvent> {
    const isBusy = this.attempt !== undefined;
    const isFilled = required.every((path) => this.typed.getAt(path));
    const addDns = html`<div class="ispControls"><button class="button plain addDns">${icon(add)} ${t("Add DNS")}</button></div>`;
    return {
      title: t("Static IP Address"),
      lines: [
        t("These settings are specifically for users with a static IP address."),
        linked("WHATISIPADDRESS", html`<a>${t("What is a static IP address?")}</a>`),
      ],
      body: [
        this.errorArea(),
        html`<div class="card" ?inert=${isBusy}>${this.formBuilder.build(this.paths, fields)}</div>`,
        this.#optionalCount < optional.length && !isBusy ? addDns : nothing,
        isBusy
          ? html`<p class="subline" role="status">${t("This could take up to two minutes")}</p>`
          : nothing,
        nextButton({ isDisabled: !isFilled, isBusy }),
        html`<button class="button plain" data-event="BACK">${t("I don't have a static IP address")}</button>`,
      ],
    };
  }
}

const saveError = ({ failure, message }: SaveResult): string =>
  failure?.result === "ErrorInvalidGateway"
    ? t("Invalid Gateway")
    : message || t("Your data has not been saved. Please try again.");
