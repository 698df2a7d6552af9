import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { isUnanswered } from "../../../extensions/models/requests";
import { lockoutOf, resetCodeModel } from "../../../extensions/models/resetCodeModel";
import { getTemplateVars } from "../../../extensions/productConfig/templateVars";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { plainDigits } from "../../../partials/field";
import { navigate } from "../../../runtime/navigate";
import { type NavigationOptions, shown } from "../../../runtime/screens";
import { t } from "../../../runtime/text/translate";
import { makeTappable, messageEvents } from "../../../shared/sharedFunctions/passwordMessages";
import { type Failure, failureOf } from "../../../vrex-js/failure";
import { recovery } from "./recovery";

const boxes = ["digit1", "digit2", "digit3", "digit4", "digit5"] as const;

/** The key on the bottom of the router proves that the user stands beside it, and opens the way to a new password. */
export class EnterNodePinView extends PageBaseView<object, typeof resetCodeModel> {
  override viewName = "enterNodePin";
  override headerText = "Enter recovery key";
  override restart = true;
  override model = resetCodeModel;
  #error = "";
  #isVerifying = false;

  override beforeRender(): void {
    const { discoveredRouters, productConfig } = this.sandbox;
    // A router that is off already is the one of the sign-in screen, or else the next that is found. One that joins an
    // account stays the same on any Wi-Fi.
    if (!recovery.isForAssociation) recovery.router = discoveredRouters.getLocal() ?? recovery.router;
    const { modelNumber, hardwareVersion } = recovery.router?.info ?? {};
    productConfig.init(modelNumber, hardwareVersion);
    this.#error = "";
    this.model.errorHandler.clear();
    this.model.clearAttributes();
    this.events = {
      ...messageEvents(this.sandbox),
      "input .digit": (event, box) => this.#type(event as InputEvent, box as HTMLInputElement),
      "keydown .digit": (event, box) => this.#goBack(event as KeyboardEvent, box as HTMLInputElement),
      "focus .digit": (_, box) => (box as HTMLInputElement).select(),
    };
  }

  /** The return from a screen about a lost connection is no new visit: the digits stay. */
  override reinitialize(options?: NavigationOptions): void {
    if (!shown.path.startsWith("vantrel_connectivity")) super.reinitialize(options);
  }

  /** Who unplugs the router to read its key may come back on a neighbour's Wi-Fi, whose router must not get it. */
  override onResume(): void {}

  override content() {
    return html`
      <img class="picture" src=${getTemplateVars({ screenId: "LPC_100" }).imgProduct ?? ""} alt="" />
      <p class="subline" id="${this.cid}-what">
        ${t("Look on the bottom of your router for the recovery key and enter it below")}
      </p>
      <div class="pinError errorMsg" role="alert">${this.#error}</div>
      <div class="pin" role="group" aria-labelledby="${this.cid}-what">
        ${boxes.map(
          (digit, index) => html`
            <input
              class="digit"
              id="${this.cid}-${index}"
              data-digit=${digit}
              inputmode="numeric"
              autocomplete="off"
              aria-label=${t("Digit {number} of {count}", { number: index + 1, count: boxes.length })}
              aria-invalid=${this.#error ? "true" : "false"}
              .value=${live(this.model.get(digit) ?? "")}
            />
          `,
        )}
      </div>
    `;
  }

  /** There is nothing else to do here. */
  override afterTransition(): void {
    this.#box(boxes.findIndex((digit) => !this.model.get(digit)))?.focus();
  }

  override onError(): void {
    makeTappable(this.el);
  }

  /** One digit goes into its box, in place of the one that was there; a pasted key goes into all of them. */
  #type({ data }: InputEvent, box: HTMLInputElement): void {
    const first = boxes.indexOf(box.dataset["digit"] as (typeof boxes)[number]);
    const typed = [...plainDigits(data?.length === 1 ? data : box.value).replace(/\s/g, "")];
    for (const [index, name] of boxes.slice(first, first + Math.max(1, typed.length)).entries()) {
      this.model.set(name, typed[index] ?? "");
    }
    const isWrong = boxes.some((name) => !/^\d?$/.test(this.model.get(name) ?? ""));
    this.#error = isWrong ? t("Should be all numbers.") : "";
    this.updateNow();
    if (isWrong || typed.length === 0) return;
    this.model.errorHandler.clear();
    if (this.model.get("isPinComplete")) void this.#verify();
    else this.#box(first + typed.length)?.focus();
  }

  #goBack({ key }: KeyboardEvent, box: HTMLInputElement): void {
    const index = boxes.indexOf(box.dataset["digit"] as (typeof boxes)[number]);
    if (key === "Backspace" && box.value === "") this.#box(index - 1)?.focus();
  }

  #box(index: number): HTMLElement | null {
    return document.getElementById(`${this.cid}-${index}`);
  }

  async #verify(): Promise<void> {
    if (this.#isVerifying) return;
    this.#isVerifying = true;
    const { uiInterface, connectivity, discoveredRouters } = this.sandbox;
    recovery.router ??= discoveredRouters.getLocal();
    try {
      await uiInterface.during("", () =>
        this.model.save(null, { validate: false, vrex: requestTo(recovery.router) }),
      );
    } catch (failure) {
      await this.#explain(failureOf(failure));
      return;
    } finally {
      this.#isVerifying = false;
    }
    // If the request fails, the router may have an owner.
    const owned = await connectivity.checkIfOwned().catch(() => undefined);
    if (!this.isOpen) return;
    const isFree = owned?.output.isOwnedNetwork === false;
    navigate(`vantrel_login/${isFree ? "createNodePassword" : "notifyAccountHolder"}`);
  }

  async #explain(failure: Failure): Promise<void> {
    const { model } = this;
    model.set("currentTime", new Date());
    // The end of a lock-out is told in the router's time, which can be read only after a sign-in.
    const isLockedOut = lockoutOf(failure).lockoutExpirationTime !== undefined;
    const { authentication, connectivity } = this.sandbox;
    const { serialNumber, services } = recovery.router?.info ?? {};
    if (
      isLockedOut &&
      authentication.loggedIn &&
      connectivity.getCredentials().serialNumber === serialNumber
    ) {
      await model.getCurrentRouterDate().catch(() => {});
    }
    model.handleFailure(failure, services);
    // With the boxes full, the first digit that is corrected would already send the key and use up a try.
    model.clearAttributes();
    const isLost = isUnanswered(failure);
    if (isLost) this.#error = t("Your request timed out. Please check your connection and try again.");
    this.updateNow();
    if (!isLost) model.errorHandler.receive(failure);
    this.#box(0)?.focus();
  }
}
