/*
 * Takes the PIN of a device, runs a WPS session with it, and returns to the WPS page once the
 * device has joined. The router's own PIN is shown below the form for devices that ask for it.
 * Errors come from the `WpsSession` and appear at the field.
 */
import { html, nothing } from "lit-html";
import { wpsServerStatus } from "../../../extensions/models/wireless";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { editField } from "../../../partials/field";
import { markup, t } from "../../../runtime/text/translate";
import { WpsSession } from "./wpsSession";

/** Connects a device by its PIN, and shows the router's own. */
export class WpsPin extends PageBaseView {
  override viewName = "wpsPin";
  override headerText = "WPS";
  override shouldReinitialize = "forward" as const;
  readonly #session = new WpsSession(this);
  /**
   * Kept as text, so leading zeros and a dash are not lost.
   */
  #clientPIN = "";

  override events = {
    "input input": (_: Event, input: HTMLElement) => {
      this.#clientPIN = (input as HTMLInputElement).value;
    },
    "tap .btnSubmit": () => this.#connect(),
  };

  override beforeRender(): void {
    this.#clientPIN = "";
    this.#session.error = "";
  }

  /**
   * The page can be drawn before the status is there; the change event then redraws it with the
   * router's PIN.
   */
  override listen(): void {
    this.listenTo(wpsServerStatus, "change", () => this.update());
    if (!wpsServerStatus.isRead) void wpsServerStatus.fetch();
  }

  override content() {
    const { error } = this.#session;
    const serverPin = wpsServerStatus.get("serverPIN");
    // Nine characters leave room for eight digits and a dash, as in 1234-5670.
    return html`
      <div class="card">
        ${editField({
          id: "wpsClientPIN",
          name: "clientPIN",
          label: t("Enter your device's Wi-Fi Protected Setup PIN."),
          kind: "number",
          maxlength: 9,
          value: this.#clientPIN,
          error,
        })}
      </div>
      <button class="button primary btnSubmit">${t("Connect")}</button>
      ${
        serverPin
          ? html`
            <p class="centered">${t("Or")}</p>
            <p class="card padded centered serverPin">
              ${markup("If your device asks for the router's WPS PIN, use: <br/><span>{serverPin}</span>", { serverPin })}
            </p>
          `
          : nothing
      }
    `;
  }

  async #connect(): Promise<void> {
    this.hideKeyboard();
    // The option tells the WPS page to show the success, since this page is gone by then.
    if ((await this.#session.start(this.#clientPIN)) && this.isOpen)
      this.sandbox.history.back("vantrel_wireless/wps", { wpsPinSuccess: true });
  }
}
