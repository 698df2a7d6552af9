import { html, nothing } from "lit-html";
import { leadsToSetup } from "../../../extensions/authentication/unconfigured";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";
import { errorTexts } from "../../../extensions/errorHandler/errorTexts";
import { checkAdminPasswordModel } from "../../../extensions/models/coreModel";
import { FormBuilder } from "../../../extensions/ui/forms/formBuilder";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { t, text } from "../../../runtime/text/translate";
import { passwordTip } from "../../../shared/sharedFunctions/passwordMessages";
import { failureOf } from "../../../vrex-js/failure";
import { forgetLastFailure, lastFailure } from "./lastFailure";
import { Pane } from "./pane";
import { PasswordHint } from "./passwordHint";
import { hasRecoveryKey, recovery } from "./recovery";
import { PasswordAttempts } from "./sharedFunctions";

/** The router whose password the field holds. Each path of the login page has a pane, but all share the field. */
let fieldOwner: string | undefined;

/** Finds the router at home and signs in with its own password. */
export class AdminLoginView extends Pane {
  readonly model = checkAdminPasswordModel;
  declare formBuilder: FormBuilder<typeof checkAdminPasswordModel>;
  /** The tab is chosen. */
  isActive = false;
  router: DiscoveredRouter | undefined;
  readonly #attempts = new PasswordAttempts(() => this.update());
  readonly #hint = new PasswordHint(() => this.update());
  #finding: Promise<void> | undefined;

  override events = {
    "tap .btnSubmit": () => this.submit(),
    "tap .showHint": () => this.#hint.toggle(),
    "tap .resetPassword": () => this.#resetPassword(),
    "tap .weakPassword": () => this.#replaceWeakPassword(),
  };

  protected createForm(): FormBuilder {
    if (!fieldOwner) this.model.set("adminPassword", "");
    return new FormBuilder(this, { editOnly: true });
  }

  override template() {
    if (this.router?.service.isConfigured === false) {
      return html`<p class="empty">${t("The router on this network has not been set up yet.")}</p>`;
    }
    return html`
      <form class="form">
        <div class="card">
          ${this.formBuilder.build(["adminPassword"], {
            adminPassword: {
              label: text("Router password"),
              placeholder: text("Enter router password"),
              kind: "password",
              autocomplete: "current-password",
            },
          })}
        </div>
        ${this.#attempts.template()}
        <div class="links">
          ${
            hasRecoveryKey(this.router)
              ? html`<button type="button" class="link resetPassword">${t("Reset Password")}</button>`
              : nothing
          }
          ${this.#hint.link()}
        </div>
        ${this.#hint.template()}
        <button type="button" class="button primary btnSubmit" ?disabled=${this.#attempts.areDelayed}>${t("Log in")}</button>
        ${this.showsTip ? passwordTip() : nothing}
      </form>
    `;
  }

  override afterOpen(): void {
    super.afterOpen();
    globalEvent.on("networkChange", this.#followPhone, this);
  }

  override afterClose(): void {
    super.afterClose();
    globalEvent.off("networkChange", this.#followPhone);
  }

  override clearMessages(): void {
    super.clearMessages();
    this.#attempts.clear();
  }

  /** Why the app could not sign in by itself, if it was the router that refused */
  #showLastFailure(): void {
    const failure = lastFailure();
    const [name = ""] = errorTexts(failure ?? {});
    if (!failure || !Object.hasOwn(this.model.errorHandlerConfig, name)) return;
    forgetLastFailure();
    // The user has not typed the password that was wrong, and need not take it out again.
    if (/Unauthorized|InvalidAdminPassword/.test(name)) this.model.set("adminPassword", "");
    this.#attempts.showRefusal(failure);
  }

  /** The app has looked around already. Who is typing is only disturbed for another router. */
  readonly #followPhone = (): void => {
    const { discoveredRouters } = this.sandbox;
    const isSame = this.router?.info.serialNumber === discoveredRouters.getLocalSerialNumber();
    if (!isSame && !discoveredRouters.discoveryStarted) this.#choose();
  };

  /** The router that the user has picked, the one that the app has come for, or whatever a search finds */
  findLocal(): Promise<void> {
    this.#finding = this.#findLocal();
    return this.#finding;
  }

  async #findLocal(): Promise<void> {
    const { router, isAutoForwarded } = this.options.parent.options;
    const { discoveredRouters } = this.sandbox;
    // The phone may have left its network since, and a new search forgets which of its routers was picked.
    const local = discoveredRouters.getLocal();
    const isKnown = router
      ? router.info.serialNumber === local?.info.serialNumber
      : isAutoForwarded && local && discoveredRouters.getAdminable().length < 2;
    if (isKnown) this.#setLocal();
    else await this.#search();
  }

  async #search(): Promise<void> {
    const { discoveredRouters } = this.sandbox;
    // A call during a search waits for that search.
    const isFresh = !discoveredRouters.discoveryStarted;
    await discoveredRouters.search({ showSpinner: true, ...(isFresh && { useCache: false }) });
    this.#choose();
  }

  #choose(): void {
    const { discoveredRouters } = this.sandbox;
    if (!this.isActive || !this.options.parent.isOpen) return;
    const { length } = discoveredRouters.getAdminable();
    if (length === 1) this.#setLocal();
    else if (length > 1) navigate("vantrel_login/localSelect");
    else navigate("vantrel_login/checkLocalConnection", { replace: true });
  }

  #setLocal(): void {
    const { discoveredRouters, connectivity, productConfig } = this.sandbox;
    const { parent } = this.options;
    const router = discoveredRouters.getLocal();
    const serialNumber = router?.info.serialNumber;
    if (serialNumber !== this.router?.info.serialNumber) {
      this.#hint.forget();
      this.clearMessages();
    }
    if (serialNumber !== fieldOwner) this.#fillFor(serialNumber);
    this.router = router;
    this.update();
    if (!router || leadsToSetup(this.sandbox)) return;

    const { info, service } = router;
    productConfig.init(info.modelNumber, info.hardwareVersion);
    connectivity.checkForVrexRouter().catch(() => {});
    if (!service.isConfigured) return;
    if (info.isNodes && info.isAdminPasswordSetByUser === false) {
      // Who comes back from the recovery key must not be sent there again.
      if (parent.fromBackButton) parent.showCloud();
      else navigate("vantrel_login/enterNodePin");
      parent.fromBackButton = false;
      return;
    }
    this.#showLastFailure();
    // The password can be typed and sent meanwhile. A router that does not answer now says so then.
    void Promise.allSettled([this.#attempts.checkIfAuthStatusSupported(router), this.#hint.read(router)]);
  }

  /** The field never holds the password of another router, stored or typed. What was typed during the search stays. */
  #fillFor(owner: string | undefined): void {
    const { serialNumber, adminPassword = "" } = this.sandbox.connectivity.getCredentials();
    const typed = fieldOwner ? "" : this.model.get("adminPassword");
    this.model.set("adminPassword", typed || (serialNumber === owner ? adminPassword : ""));
    fieldOwner = owner;
  }

  override async submit(): Promise<void> {
    if (!this.#attempts.areDelayed) await super.submit();
  }

  protected async signIn(): Promise<void> {
    const { authentication, mintReport, uiInterface } = this.sandbox;
    await this.#finding;
    // The search has led elsewhere.
    if (!this.router) return;
    try {
      const { serialNumber } = this.router.info;
      await authentication.localStartup({ adminPassword: this.model.get("adminPassword"), serialNumber });
    } catch (failure) {
      uiInterface.hideSpinner();
      this.#attempts.showRefusal(failureOf(failure));
      return;
    }
    if (this.options.parent.isForNthNode) {
      mintReport.logEvent("Configured Nimbra Nth Node Login: Admin");
      globalEvent.emit("nthNodeLogin");
    }
  }

  #replaceWeakPassword(): void {
    recovery.router = this.router;
    navigate("vantrel_login/resetRouterPassword");
  }

  #resetPassword(): void {
    this.formBuilder.clearValidation();
    recovery.router = this.router;
    navigate("vantrel_login/enterNodePin");
  }
}
