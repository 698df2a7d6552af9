/*
 * Offers the app's log to the user in one popup that shows a single panel at a time.
 * `displaySharePopUp` finds out whether there is an e-mail account and holds the module's one
 * popup. Taps start asynchronous steps, and each step changes the panel through `#show`. Sharing
 * runs from main over waiting, address and waiting to thanks, and a failure on that way ends in
 * `#sendEmail`. Copying runs over waiting to copied, or back to main with a message.
 */
import checkCircle from "icon:check_circle";
import { html, nothing } from "lit-html";
import { checkRuleSet } from "../../corvex-lib/validation";
import { editField } from "../../partials/field";
import { icon } from "../../partials/icon";
import { clipboard } from "../../plugins/clipboard";
import { emailComposer } from "../../plugins/email-composer";
import { inTime } from "../../runtime/inTime";
import type { EventTable } from "../../runtime/mvc/gestures";
import type { Sandbox } from "../../runtime/sandbox";
import { settings } from "../../runtime/settings";
import { t } from "../../runtime/text/translate";
import { Dialog } from "../ui/dialogs/dialog";
import { type Kind, kinds } from "../ui/dialogs/kinds";
import { closeButton } from "../ui/dialogs/template";
import { logWithDeviceReport } from "./deviceReport";
import { shareEmailFeedback } from "./feedbackEmail";
import { initialize, readRouterInfo } from "./reportFunctions";
import "./sendLogsPopup.css";

/**
 * Stays set after the popup has closed, so `isOpen` decides whether a new one may open, not the
 * presence of a value.
 */
let reportPopup: SendLogsPopup | undefined;

/** Opens the "Send logs" popup, unless it is open or the app runs outside its shell. */
export async function displaySharePopUp(sandbox: Sandbox): Promise<void> {
  if (!emailComposer.isPresent) return;
  // A failed query counts as no account: the popup still opens, but offers only the clipboard.
  const emailAvailable = await inTime(emailComposer.hasAccount()).catch(() => false);
  // Checked after the wait, because another call may have opened a popup meanwhile. Nothing below
  // waits before the assignment, so two calls cannot both get past this line.
  if (reportPopup?.isOpen) return;
  if (!emailAvailable) sandbox.mintReport?.logEvent("Send logs: shake: device with no account setup");
  sandbox.util.keyboard.hide();
  reportPopup = new SendLogsPopup(sandbox, emailAvailable).open();
}

/**
 * Decides between the upload and the e-mail at the moment of the tap. A cloud login without a
 * `networkId` has no router to report on, while a local login needs none.
 */
function canDoUpload({ connectivity }: Sandbox): boolean {
  const { loginType, networkId } = connectivity.getCredentials();
  const hasRouter = loginType === "local" || (loginType === "cloud" && Boolean(networkId));
  // Without an `iceMachine` the state is undefined, which differs from "offline", so a local login
  // then still counts as able to upload.
  return hasRouter && connectivity.iceMachine?.service.currentState !== "offline";
}

/**
 * These names are the keys of the record in `template`, so a new one does not compile until it has
 * a panel there.
 */
type Panel = "main" | "waiting" | "copied" | "address" | "thanks";

/** Without a family the popup replaces no other dialog: that may be just what the user wants to report. */
const { family: _, ...overlaying } = kinds.Alert;

/** Three ways to share the log: a report to the cloud, an e-mail, and the clipboard. */
class SendLogsPopup extends Dialog {
  protected readonly kind: Kind = overlaying;
  readonly #sandbox: Sandbox;
  readonly #emailAvailable: boolean;
  #panel: Panel = "main";
  /**
   * Only the main panel shows it. Empty means no message.
   */
  #failure = "";
  /**
   * The raw text of the address field, split and checked only at the upload. It starts as the user
   * name of the login.
   */
  #addresses: string;

  constructor(sandbox: Sandbox, emailAvailable: boolean) {
    super({ classes: { main: "sendLogs" } });
    this.#sandbox = sandbox;
    this.#emailAvailable = emailAvailable;
    this.#addresses = sandbox.connectivity.getCredentials().username ?? "";
  }

  /**
   * The selectors must match the classes in the templates. Two buttons are labelled "Share logs":
   * `.share` on the main panel starts the check of the router, and `.upload` on the address panel
   * sends the report.
   */
  protected override events(): EventTable {
    return {
      "tap .cancel": () => this.cancel(),
      "tap .share": () => (canDoUpload(this.#sandbox) ? this.#askForAddresses() : this.#sendEmail()),
      "tap .copy": () => this.#copyToClipboard(),
      "tap .upload": () => this.#doUploadLog(),
      "input input": (_event, field) => {
        // Kept at each input, since `#doUploadLog` reads this field and not the page, which shows
        // the waiting panel by then.
        this.#addresses = (field as HTMLInputElement).value;
      },
    };
  }

  protected override template(): unknown {
    const copyLabel = t("Copy error log to clipboard");
    // Functions, so that only the current panel is built.
    const panels: Record<Panel, () => unknown> = {
      // Without an e-mail account there is no share button, so neither the upload nor its fallback
      // to e-mail can be reached, and copying becomes the primary action.
      main: () =>
        panel(
          t("Send logs"),
          html`
            <p>${t("Your logs help the Vantrel team improve the app and diagnose your router. Don't worry, no private information is shared.")}</p>
            ${this.#failure ? html`<p class="errorMsg" role="alert">${this.#failure}</p>` : nothing}
          `,
          this.#emailAvailable
            ? html`
                <button class="button primary share">${t("Share logs")}</button>
                <p class="aside">${t("Want to send it on your own?")}</p>
                <button class="button plain copy">${copyLabel}</button>
              `
            : html`<button class="button primary copy">${copyLabel}</button>`,
        ),
      // Has no buttons, so no second share or copy can be tapped while one is running.
      waiting: () =>
        html`<div class="loading" role="status" aria-label=${t("Please wait")}><div class="spinner"></div></div>`,
      copied: () => html`
        <div class="body">
          ${checkMark()}
          <h2 class="title">${t("Successfully copied")}</h2>
          <p class="message">${t("When you send the log, address it to:")} <strong class="selectable">${settings.feedbackAddress}</strong></p>
        </div>
        <div class="buttons"><button class="button cancel">${t("Ok")}</button></div>
      `,
      address: () =>
        panel(
          t("Verify email"),
          editField({
            id: "sendLogsAddresses",
            name: "addresses",
            label: "",
            kind: "email",
            value: this.#addresses,
            placeholder: settings.exampleAddress,
            info: t("Send to multiple emails by separating them with a comma."),
          }),
          html`<button class="button primary upload">${t("Share logs")}</button>`,
        ),
      thanks: () => html`
        ${closeButton()}
        <div class="body">${checkMark()}<h2 class="title">${t("Thanks for helping improve our products")}</h2></div>
      `,
    };
    return panels[this.#panel]();
  }

  /**
   * Sets both fields before the update, so that the template draws from the new state. Leaving out
   * `failure` clears the message of an earlier attempt.
   */
  #show(panel: Panel, failure = ""): void {
    this.#panel = panel;
    this.#failure = failure;
    this.updateOptions({});
  }

  async #askForAddresses(): Promise<void> {
    this.#show("waiting");
    // The result is dropped, as the upload reads the information again. This read only shows that
    // the router answers before the user is asked for addresses.
    await readRouterInfo().then(
      () => this.#show("address"),
      () => this.#sendEmail(),
    );
  }

  async #doUploadLog(): Promise<void> {
    // Empty and invalid parts are dropped without a message: three parts with an empty one in the
    // middle leave two at most. The report is sent even if none is left.
    const addresses = this.#addresses
      .split(",")
      .map((address) => address.trim())
      .filter((address) => address && checkRuleSet(() => ({ email: true }), address));
    this.#show("waiting");
    try {
      // The router is read inside the `try`, so a failure of that read leads to the e-mail just as
      // a failed report does.
      await initialize("MANUALLY_REPORT", await readRouterInfo(), addresses).sendReport(
        "MANUALLY: LOG REPORTED",
      );
      this.#show("thanks");
    } catch {
      this.#sendEmail();
    }
  }

  async #copyToClipboard(): Promise<void> {
    this.#show("waiting");
    try {
      const log = await logWithDeviceReport(this.#sandbox);
      // Building the log takes time. If the user has closed the popup by now, the clipboard keeps
      // what it had.
      if (this.isOpen) await inTime(clipboard.copy(log));
      this.#show("copied");
    } catch {
      // Back to the main panel, whose copy button allows another attempt.
      this.#show("main", t("The log could not be copied. Please try again."));
    }
  }

  /** A user who has closed the popup meanwhile gets no e-mail. */
  #sendEmail(): void {
    if (!this.isOpen) return;
    this.clear();
    void shareEmailFeedback(this.#sandbox, "Send app logs");
  }
}

/**
 * This and `panel` are constants below the class that uses them. That works because a template is
 * drawn only after the whole module has run.
 */
const checkMark = () => html`<div class="disc">${icon(checkCircle)}</div>`;

const panel = (title: string, message: unknown, buttons: unknown) => html`
  ${closeButton()}
  <div class="body"><h2 class="title">${title}</h2><div class="message">${message}</div></div>
  <div class="buttons stacked">${buttons}</div>
`;
