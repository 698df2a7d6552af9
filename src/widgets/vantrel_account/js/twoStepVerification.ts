/*
 * Shows each delivery method as a switch whose position comes from the shared methods collection,
 * never from the tap itself. Opening the screen reads the list, and the account's on or off flag
 * is then set from whether it is empty. Turning a method on leads to the code screen, by way of
 * the phone number if a text message has nowhere to go. Turning one off asks first, then changes
 * the local list, or reads it again if the removal failed.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { mfaMethodsCollection as methods } from "../../../extensions/models/account";
import { failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import type { CodeMethod } from "../../../extensions/twoStepVerification/twoStepVerification";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { t } from "../../../runtime/text/translate";
import { findMethod, hasPhoneNumber, readMethods, setMfaEnabled } from "./preferences";
import { verifyMethod } from "./verifyMethod";

/** The delivery methods of two-step verification, as switches. */
export class TwoStepVerification extends PageBaseView {
  override viewName = "twoStepVerification";
  override headerText = "2-Step Verification";
  #state: "reading" | "failed" | "known" = "reading";
  #reads = 0;
  #isRemoving = false;

  override events = {
    "change .switch": (_: Event, input: HTMLElement) => this.#toggle(input.dataset["id"] as CodeMethod),
  };

  override afterOpen(): void {
    void this.fetch();
  }

  /**
   * A fixed target, so that going back does not lead through the phone number and code screens
   * that may lie in between.
   */
  override backButtonCallback(): void {
    this.sandbox.history.back("vantrel_account");
  }

  override async fetch(): Promise<void> {
    // Each read takes a number. If a second visit starts read 2 while read 1 is pending, the
    // answer to read 1 finds the count at 2 and is dropped.
    const read = ++this.#reads;
    this.#state = "reading";
    this.update();
    const state = await readMethods().then(
      () => "known" as const,
      () => "failed" as const,
    );
    // The answer to an earlier visit's read may come last.
    if (read !== this.#reads) return;
    // Only a list that was read may change the flag, since a failed read says nothing about the
    // account.
    if (state === "known") setMfaEnabled(methods.length > 0);
    this.#state = state;
    this.update();
  }

  override content() {
    return html`
      <div class="card padded prose">
        <h2>${t("2-Step Verification")}</h2>
        <p>${t("2-step verification adds a layer of security to your account. When you log in from a new device, we'll ask you to enter a verification code sent via email or SMS.")}</p>
      </div>
      <h2 class="sectionTitle">${t("Delivery Methods")}</h2>
      ${
        this.#state === "known"
          ? this.#switches()
          : readState(this.#state === "failed" && t("These settings could not be loaded."), () =>
              this.fetch(),
            )
      }
    `;
  }

  #switches() {
    // The browser has flipped the checkbox by the time a tap is handled, while the value in the
    // template is still the same. live compares with the element itself, so a redraw puts the
    // switch back; a plain binding would see no change and skip it.
    const method = (name: CodeMethod, title: string, subtitle: string) =>
      row({
        title,
        subtitle,
        control: html`
          <input class="switch" type="checkbox" role="switch" data-id=${name} .checked=${live(findMethod(name) !== undefined)} />
        `,
      });
    return html`
      <div class="card">
        ${method("email", t("Email"), t("You'll receive verification codes via the email address associated with your account."))}
        ${method("sms", t("Text Message"), t("You'll receive verification codes via SMS message to your phone number."))}
      </div>
      <p class="explanation">${t("If you turn on both options, we'll ask you how you want to receive your code when you log in.")}</p>
    `;
  }

  /** A switch moves only once the cloud has changed. */
  #toggle(name: CodeMethod): void {
    this.update();
    // One removal at a time: further taps are ignored until its popup and any read after it are
    // done.
    if (this.#isRemoving) return;
    this.hideFailMsg();
    if (findMethod(name)) void this.#turnOff(name);
    else if (name === "sms" && !hasPhoneNumber()) this.navigate("vantrel_account/twoSVEnterPhoneNumber");
    else verifyMethod(this.sandbox, name);
  }

  async #turnOff(name: CodeMethod): Promise<void> {
    this.#isRemoving = true;
    try {
      const id = findMethod(name)?.get("id") ?? "";
      if (!(await this.sandbox.twoStepVerification.showDisableMfaMethodPopup({ id }))) return;
      // The filter runs before the reset, so findMethod still finds the method that is to go.
      methods.reset(methods.models.filter((model) => model !== findMethod(name)));
      setMfaEnabled(methods.length > 0);
    } catch (failure) {
      // The answer may have been lost after the method was removed.
      await this.fetch();
      // Three endings are possible. If the list could not be read, the message depends on the
      // first failure; if the method is still there, the removal failed; if it is gone, the
      // removal worked and nothing is said.
      if (this.#state !== "known") this.showFailMsg(failedWriteMessage(failure));
      else if (findMethod(name)) this.showFailMsg();
    } finally {
      // Also reached when the user declines in the popup, so the switches answer again.
      this.#isRemoving = false;
      this.update();
    }
  }
}
