/*
 * Offers two ways to sign in as tabs of one page, and leaves the work to the pane behind the open
 * tab. Both panes are made before the first drawing and kept. `afterOpen` picks one, and later
 * changes go through `showCloud` or `showLocal`, which store the choice and then swap the panes in
 * `#show`. The Enter key and errors go to whichever pane `#pane` holds.
 */
import info from "icon:info";
import { html, nothing } from "lit-html";
import { errorTexts } from "../../../extensions/errorHandler/errorTexts";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { create } from "../../../runtime/create";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { getActiveView } from "../../../runtime/screens";
import { local, session } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { makeTappable, messageEvents } from "../../../shared/sharedFunctions/passwordMessages";
import { AdminLoginView } from "./adminLogin";
import { CloudLoginView } from "./cloudLogin";
import type { Pane } from "./pane";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Somebody has signed in to add a node to the mesh. */
    nthNodeLogin: [];
  }
}

/** What a router or the cloud says to a password that is not the right one */
const ERRORS_INCORRECT_PASSWORD = [
  "INVALID_ACCOUNT_CREDENTIALS",
  "ErrorUnauthorized",
  "ErrorInvalidAdminPassword",
  "ErrorPasswordCheckDelayed",
  "ErrorInvalidAdminPasswordLastAttempt",
  "ErrorAdminAccountLocked",
];

/** Signs in with the account, or with the router's own password. */
export class Login2View extends PageBaseView<OptionsOf<"vantrel_login/login2">> {
  override viewName = "login2";
  override headerText = "Log In";
  override callable = { showCloud: () => this.showCloud(), showLocal: () => this.showLocal() };
  cloudLogin!: CloudLoginView;
  adminLogin!: AdminLoginView;
  /** The pane on the page */
  #pane!: Pane;
  /** Whoever signs in here goes on to add a node. */
  isForNthNode = false;

  /**
   * Runs before each drawing, so `??=` keeps the panes and the open tab as they are. The account
   * pane is the first value because `content` needs a pane even before `afterOpen` has chosen one.
   */
  override beforeRender(): void {
    const options = { sandbox: this.sandbox, parent: this };
    this.cloudLogin ??= create(CloudLoginView, options);
    this.adminLogin ??= create(AdminLoginView, options);
    this.#pane ??= this.cloudLogin;
    this.events = {
      ...messageEvents(this.sandbox),
      "tap .info": () => this.navigate("vantrel_help", { helpOption: "" }),
    };
  }

  override headerAction() {
    return html`<button type="button" class="info" aria-label=${t("Help")}>${icon(info)}</button>`;
  }

  override content() {
    const tab = (id: string, pane: Pane, label: string) => html`
      <button type="button" role="tab" data-id=${id} id="${this.cid}-${id}" aria-selected=${this.#pane === pane}>
        ${label}
      </button>
    `;
    const id = this.#pane === this.cloudLogin ? "cloud" : "local";
    return html`
      <div class="tabs" role="tablist">
        ${tab("cloud", this.cloudLogin, t("Email"))} ${tab("local", this.adminLogin, t("Router Password"))}
      </div>
      ${this.isForNthNode ? html`<p class="nthNode">${t("Login to add a node to your system.")}</p>` : nothing}
      <div role="tabpanel" aria-labelledby="${this.cid}-${id}">${this.#pane.el}</div>
    `;
  }

  override afterOpen(): void {
    // The landing screen must not send the user here again when they go back to it.
    if (session.get("restartPath")?.includes("vantrel_login/")) session.remove("restartPath");
    const { loginType, nthNode = false } = this.options;
    // These two options count for one opening. If the screen opens again without new ones, the
    // stored tab decides and the text about adding a node is gone.
    this.options = { ...this.options, loginType: undefined, nthNode: undefined };
    this.isForNthNode = nthNode;
    // The first value that is not empty wins: "admin" asked for with "cloud" stored opens the
    // router's tab. With neither, the path `vantrel_login/adminLogin` matches as well, and a text
    // without "local" or "admin" opens the account's tab.
    const way = loginType || local.get("lastLoginType") || getActiveView()?.path || "";
    if (/local|admin/.test(way)) this.showLocal();
    else this.showCloud();
  }

  override afterClose(): void {
    // A pane that was hidden by a change of tab has had this call already, so `afterClose` of a
    // pane must bear being called twice.
    this.cloudLogin.afterClose();
    this.adminLogin.afterClose();
  }

  override selectTab(id: string): void {
    if (id === "local") this.showLocal();
    else this.showCloud();
  }

  showCloud(): void {
    local.set("lastLoginType", "cloud");
    this.adminLogin.isActive = false;
    this.#show(this.cloudLogin);
  }

  showLocal(): void {
    local.set("lastLoginType", "local");
    // Set before `#show`, so that the pane is active by the time it is drawn and opened. The
    // search for the router starts after that and is not waited for.
    this.adminLogin.isActive = true;
    this.#show(this.adminLogin);
    void this.adminLogin.findLocal();
  }

  #show(pane: Pane): void {
    // Showing the same pane again does not close it, but its messages are cleared and its
    // `afterOpen` runs once more. The page is updated first, so that the pane's element is in it
    // by then.
    if (this.#pane !== pane) this.#pane.afterClose();
    this.#pane = pane;
    pane.clearMessages();
    this.updateNow();
    pane.afterOpen();
  }

  override onEnterKey(): void {
    void this.#pane.submit();
  }

  override onError(): void {
    makeTappable(this.el);
    // Just the first error counts. With none, the empty text is not in the list and the tip goes
    // away.
    const [error = ""] = errorTexts(this.#pane.model.errorHandler.resp);
    this.#pane.showsTip = ERRORS_INCORRECT_PASSWORD.includes(error);
    this.#pane.update();
  }
}
