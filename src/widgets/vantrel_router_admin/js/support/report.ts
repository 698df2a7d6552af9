/*
 * Collects an optional message and sends it with the logs. Every input goes through #keep into
 * both the field and the store, so the text survives a visit to the preview or a failed upload.
 * #send guards the upload and then either opens the error page or leaves through
 * backButtonCallback, which also clears the stored text. Where the user came from is noted on
 * opening, since the way back and the closing question depend on it.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { backhaulDevicesModel } from "../../../../extensions/models/routerAdminModel";
import { initialize, type Report } from "../../../../extensions/reports/reportFunctions";
import { card, closeButton } from "../../../../extensions/ui/dialogs/template";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { navigate } from "../../../../runtime/navigate";
import type { OptionsOf, ScreenPath } from "../../../../runtime/screenPaths";
import { shown } from "../../../../runtime/screens";
import { sleep } from "../../../../runtime/sleep";
import { local } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { setupScreenBefore } from "./returnPath";

/**
 * Shared with the topics page, which removes the entry before it starts a new report.
 */
export const unsentMessageKey = "cache.userInput";

const path = "vantrel_router_admin/report";
/**
 * Coming back from one of these must not change #setupScreen, because the screen shown last is
 * then not the one that led to the report.
 */
const ownScreens: readonly string[] = [
  "vantrel_router_admin/reportPreview",
  "vantrel_router_admin/cloudError",
];
/**
 * Counted by string length, so an emoji usually takes two or more. The two times below are in
 * milliseconds.
 */
const longestMessage = 3000;
const sendPause = 500;
const thanksTime = 2500;

/** Sends the logs of app and router to support, with a message. The message is stored until it is sent or given up. */
export class ReportPage extends PageBaseView<OptionsOf<typeof path>> {
  override viewName = "report";
  override headerText = "Send network logs";
  override restart = true;
  override events = {
    "input textarea": (_: Event, field: HTMLElement) => this.#keep((field as HTMLTextAreaElement).value),
    "tap .send": () => this.#send(),
    "tap .details": () => navigate("vantrel_router_admin/reportPreview", { backButtonPath: path }),
  };
  #report!: Report;
  #message = "";
  #isSending = false;
  #setupScreen: ScreenPath | undefined;

  override beforeRender(): void {
    this.#message = local.get(unsentMessageKey) ?? "";
  }

  override afterOpen(): void {
    if (!ownScreens.includes(shown.last)) this.#setupScreen = setupScreenBefore();
    this.#report = initialize();
    // Fetched ahead for the event logged in #upload. The report does not depend on it, so a
    // failure is ignored.
    if (this.sandbox.connectivity.isNodesRouter)
      backhaulDevicesModel.fetch({ isQuiet: true }).catch(() => {});
  }

  /** Not before: the focus would scroll the screen that is sliding in. */
  override afterTransition(): void {
    this.$("textarea")?.focus();
    this.sandbox.util.keyboard.stop();
  }

  override headerAction() {
    // A message of exactly 3000 leaves 0 and can be sent; with 3001 the count is -1 and the button
    // is disabled.
    return html`<button class="send" ?disabled=${this.#remaining < 0}>${t("Send")}</button>`;
  }

  override content() {
    const hint = t("Include a message with your network logs. (Optional)");
    return html`<textarea class="card padded" dir="auto" placeholder=${hint} aria-label=${hint} .value=${live(this.#message)}></textarea>`;
  }

  override footer() {
    const isTooLong = this.#remaining < 0;
    return html`
      <footer class="reportFooter">
        ${isTooLong ? nothing : html`<button class="button plain details">${t("Details")}</button>`}
        <bdi class="remaining ${isTooLong ? "errorMsg" : ""}">${this.#remaining}</bdi>
      </footer>
    `;
  }

  /**
   * Leaving on purpose gives the message up, and so does leaving after a successful upload. The
   * page is taken out of the history first, so that no later step back lands on it.
   */
  override backButtonCallback(): void {
    local.remove(unsentMessageKey);
    this.sandbox.history.remove(path);
    this.sandbox.history.back(this.options.backButtonPath ?? this.#setupScreen);
  }

  get #remaining(): number {
    return longestMessage - this.#message.length;
  }

  #keep(message: string): void {
    this.#message = message;
    local.set(unsentMessageKey, message);
    this.update();
  }

  async #send(): Promise<void> {
    // The spinner and the disabled button may lag behind a quick second tap, so both conditions
    // are checked again here.
    if (this.#isSending || this.#remaining < 0) return;
    this.#isSending = true;
    this.hideKeyboard();
    const isSent = await this.#upload(this.#message).then(
      () => true,
      () => false,
    );
    // Reset before the check below, so that the flag does not stay set when the page was closed
    // during the upload.
    this.#isSending = false;
    if (!this.isOpen) return;
    if (!isSent) {
      navigate("vantrel_router_admin/cloudError", { backButtonPath: this.options.backButtonPath ?? path });
      return;
    }
    // The question about what to do next is opened after going back, so it stands over the setup
    // screen and not over this page.
    this.backButtonCallback();
    if (this.#setupScreen?.endsWith("/failureNode")) this.#askWhatNext();
  }

  /**
   * Rejects if the report can't be sent, and #send turns that into false. The stored message is
   * removed only after sendReport has finished, so a failure before that keeps it. The thanks stay
   * for 2.5 seconds because the spinner lasts as long as this function runs.
   */
  #upload(feedback: string): Promise<void> {
    const texts = { title: t("Sending your report..."), classes: { main: "SetUpSpinner" } };
    return this.sandbox.uiInterface.during(texts, async (spinner) => {
      await sleep(sendPause);
      await this.#report.sendReport(feedback);
      local.remove(unsentMessageKey);
      this.sandbox.mintReport?.logEvent("Feedback Solicitation", {
        feedback,
        userAction: "Report an Issue Submitted",
        backhaulDevices: backhaulLinks(),
      });
      spinner.update(t("Thanks for your feedback!"));
      await sleep(thanksTime);
    });
  }

  #askWhatNext(): void {
    const buttons = html`
      <div class="buttons stacked">
        <button class="button primary cancel">${t("Keep trying")}</button>
        <button class="button callUs">${t("Call support")}</button>
      </div>
    `;
    new this.sandbox.dialog.Modal({
      title: t("Thanks for your feedback!"),
      message: html`${t("Our engineers will get right on it.")}<br />${t("What do you want to do now?")}`,
      // Replaces the dialog's usual buttons with the stacked pair above and keeps its other areas.
      baseTemplate: (areas) => html`${closeButton()} ${card({ ...areas, buttons })}`,
    }).open();
  }
}

/**
 * Leaves out fields that are missing, empty or zero instead of sending them as such. A wired node
 * without a speed gives only its deviceUUID and connectionType, and RSSI appears only with
 * wireless details.
 */
const backhaulLinks = () =>
  backhaulDevicesModel
    .get("backhaulDevices")
    .map(({ deviceUUID, connectionType, speedMbps, wirelessConnectionInfo }) => ({
      ...(deviceUUID && { deviceUUID }),
      ...(connectionType && { connectionType }),
      ...(speedMbps && { speedMbps }),
      ...(wirelessConnectionInfo && { RSSI: wirelessConnectionInfo.stationRSSI }),
    }));
