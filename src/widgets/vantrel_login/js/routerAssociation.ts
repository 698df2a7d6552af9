/*
 * Asks for the password of the router found locally, checks it with a fetch and then has that
 * router join the account. `send` uses one set of request options for all of this;
 * `#setNetworkOwner` obtains the network's id and `#goOnWith` moves the credentials over to it and
 * restarts the app. A password recovery begun here leaves through other screens and returns by way
 * of the shared `recovery` record, after which the new password is submitted without the user.
 */
import cloudOff from "icon:cloud_off";
import { html, nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { RequestOptions } from "../../../corvex-lib/corvex-vrex/contract";
import { unknownName } from "../../../extensions/connectivity/phone";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/discoveredRouters";
import { requestTo } from "../../../extensions/discoveredRouters/requestTo";
import { ErrorHandler } from "../../../extensions/errorHandler/errorHandler";
import type { ErrorEntry } from "../../../extensions/errorHandler/errorTable";
import { sharedCloudErrors } from "../../../extensions/errorHandler/sharedCloudErrors";
import { associatedNetworks } from "../../../extensions/models/account";
import { checkAdminPasswordModel, nodeAdminPasswordModel } from "../../../extensions/models/coreModel";
import { radioCollection } from "../../../extensions/models/wireless";
import { checkedWrite, failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import { sleep } from "../../../runtime/sleep";
import { session } from "../../../runtime/store";
import { t, text } from "../../../runtime/text/translate";
import { messageEvents } from "../../../shared/sharedFunctions/passwordMessages";
import { Failure, failureOf } from "../../../vrex-js/failure";
import { FormPage } from "./formPage";
import { PasswordHint } from "./passwordHint";
import { hasRecoveryKey, recovery } from "./recovery";
import { PasswordAttempts } from "./sharedFunctions";

/** A network takes some seconds to show up in the cloud. */
const listingTime = 5000;
const beforeForm = { element: ".form", attach: "before" } as const;

/** The router's password shows that the user may give the router to the account; the router then joins it. */
export class RouterAssociationView extends FormPage<typeof checkAdminPasswordModel> {
  override viewName = "routerAssociation";
  override shouldReinitialize = "forward" as const;
  override model = checkAdminPasswordModel;
  readonly errorHandlerConfig = sharedCloudErrors;
  readonly #errorHandler = new ErrorHandler({ source: this });
  readonly #attempts = new PasswordAttempts(() => this.update());
  readonly #hint = new PasswordHint(() => this.update());
  /** The router that is to join. It is not the signed-in one until it has. */
  #router: DiscoveredRouter | undefined;

  override beforeRender(): void {
    super.beforeRender();
    this.events = {
      ...this.events,
      ...messageEvents(this.sandbox),
      "tap .showHint": () => this.#hint.toggle(),
      "tap .resetPassword": () => this.#recover(),
    };
    // The router and the emptied field must be in place before `#checkSupport` below, which reads
    // the one at once and may fill the other.
    this.#router = this.sandbox.discoveredRouters.getLocal();
    this.model.set("adminPassword", "");
    // Not when the screen closes: the router goes on waiting while the user looks elsewhere.
    this.#attempts.clear();
    this.#hint.forget();
    // The flag is handed over as a value because `afterOpen` resets it.
    void this.#checkSupport(recovery.isForAssociation);
  }

  /** Who looks for the password may come back on a neighbour's Wi-Fi, whose router must not get it. */
  override onResume(): void {}

  override content() {
    return html`
      <h1 class="claim">${t("Enter your router password")}</h1>
      <p class="subline">${t("We ask this for security purposes.")}</p>
      <form class="form">
        <div class="card">
          ${this.formBuilder.build(["adminPassword"], {
            adminPassword: {
              placeholder: text("Router Password"),
              kind: "password",
              autocomplete: "current-password",
            },
          })}
        </div>
        ${this.#attempts.template()}
        <div class="links">
          ${
            hasRecoveryKey(this.#router)
              ? html`<button type="button" class="link resetPassword">${t("Reset password")}</button>`
              : nothing
          }
          ${this.#hint.text ? this.#hint.link() : nothing}
        </div>
        ${this.#hint.template()}
        <button type="button" class="button primary btnSubmit" ?disabled=${this.#attempts.areDelayed}>${t("Add to Account")}</button>
      </form>
    `;
  }

  override afterOpen(): void {
    // One recovery counts for one return: a later visit starts with an empty field again.
    recovery.isForAssociation = false;
    this.#placeRefusal({ element: ".edit-adminPassword", attach: "after" });
  }

  override afterClose(): void {
    // The error table belongs to the shared model and outlives this screen, so the place set in
    // `afterOpen` has to be undone.
    this.#placeRefusal(beforeForm);
    this.formBuilder.cleanAll();
    session.remove("setupSsid");
  }

  /** Here the message stands beside the field that it is about. */
  #placeRefusal(place: Pick<ErrorEntry, "element" | "attach">): void {
    const table = checkAdminPasswordModel.errorHandlerConfig;
    table["ErrorUnauthorized"] = { ...table["ErrorUnauthorized"], ...place };
  }

  async #checkSupport(isRecovered: boolean): Promise<void> {
    const router = this.#router;
    if (!router) return;
    const newPassword = nodeAdminPasswordModel.get("adminPassword");
    // A password left in the node model is not enough; it is used only on the way back from a
    // recovery.
    if (isRecovered && newPassword) {
      this.model.set("adminPassword", newPassword);
      // The form is not drawn yet.
      await Promise.resolve();
      await this.submit();
      return;
    }
    // Neither lookup is needed to send the form. A failure of one does not stop the other, nor
    // does it reject this promise, which `beforeRender` does not wait for.
    await Promise.allSettled([this.#attempts.checkIfAuthStatusSupported(router), this.#hint.read(router)]);
  }

  #recover(): void {
    recovery.isForAssociation = true;
    recovery.router = this.#router;
    // Not `navigate`, which hands this screen's model on.
    navigate("vantrel_login/enterNodePin");
  }

  /**
   * Messages come from three places here: the page itself, the password attempts and this screen's
   * own error handler.
   */
  protected override clearMessages(): void {
    super.clearMessages();
    this.#attempts.clear();
    this.#errorHandler.clear();
  }

  protected async send(): Promise<void> {
    const { uiInterface } = this.sandbox;
    const way = requestTo(this.#router, this.model.get("adminPassword"));
    try {
      await uiInterface.during("", async () => {
        // This fetch is the check of the password: if it rejects, the router is never asked to
        // join.
        await this.model.fetch({ isQuiet: true, vrex: way, services: this.#router?.info.services });
        const friendlyName = await this.#friendlyName(way);
        await this.#setNetworkOwner(friendlyName ? { friendlyName } : {}, way);
      });
    } catch (failure) {
      // Failures of the joining are caught in `#setNetworkOwner`; what arrives here comes from the
      // fetch or from the search for a name.
      this.#attempts.showRefusal(failureOf(failure));
    }
  }

  /** The name under which the network is listed in the account */
  async #friendlyName(way: RequestOptions): Promise<string | undefined> {
    // The phone's current Wi-Fi comes first, then the name kept from a setup, and the router is
    // asked last. If the phone reports `unknownName` and the session holds "Home", the result is
    // "Home" and no request is sent. A router that lists no radios gives undefined, and the owner
    // request then goes out without a name.
    const ssid = await this.sandbox.connectivity.getSSID();
    if (ssid && ssid !== unknownName) return ssid;
    const chosen = session.get("setupSsid");
    if (chosen) return chosen;
    const { output } = await vrex.send("/wirelessap/GetRadioInfo", {}, way);
    return output.radios[0]?.settings.ssid;
  }

  /** The router itself joins the account, whose token it gets for that. */
  async #setNetworkOwner(name: { friendlyName?: string }, way: RequestOptions): Promise<void> {
    const { connectivity, mintReport } = this.sandbox;
    const ownerSessionToken = connectivity.getCredentials().token ?? "";
    // Filled by either path below: from the answer to the write, or from the read-back when that
    // answer did not come.
    let networkId: string | undefined;
    let wasAnswerLost = false;
    try {
      await checkedWrite({
        async save() {
          const request = { ownerSessionToken, ...name };
          networkId = (await vrex.send("/ownednetwork/SetNetworkOwner", request, way)).output.ownedNetworkID;
        },
        async readBack() {
          // Set before the request, so that it holds even if the read-back fails as well.
          wasAnswerLost = true;
          networkId = (await vrex.send("/ownednetwork/GetOwnedNetworkID", {}, way)).output.ownedNetworkID;
          return Boolean(networkId);
        },
      });
      // A write can pass without an id, and `#goOnWith` has nothing to work with then. Thrown
      // inside the `try`, this is logged and shown like other failures.
      if (!networkId) throw new Failure("refused", { error: "the router did not say which network" });
      await this.#goOnWith(networkId);
    } catch (error) {
      const failure = failureOf(error);
      mintReport.logEvent("SetNetworkOwner failed", {
        rawResp: failure,
        data: { ...name, ownerSessionToken: "xxx" },
      });
      // A lost answer is looked at first, whatever the failure's result. Otherwise one leading
      // underscore is ignored, so "_ErrorCloudUnavailable" and "ErrorCloudUnavailable" open the
      // same dialog.
      if (wasAnswerLost) this.showFailMsg(failedWriteMessage(failure));
      else if (failure.result?.replace(/^_/, "") === "ErrorCloudUnavailable") this.#tellCloudUnavailable();
      else this.#errorHandler.receive(failure, undefined, { source: "routerAssociation" });
    }
  }

  /** From now on the app reaches the router as the account's. */
  async #goOnWith(networkId: string): Promise<void> {
    const { connectivity, discoveredRouters } = this.sandbox;
    const serialNumber = this.#router?.info.serialNumber;
    // A list cached before the joining would lack the new network.
    associatedNetworks.deleteCache();
    session.remove("setupSsid");
    // The credentials must change before `updateSSIDInCloud`, which is not given the router's
    // request options as the calls above are.
    await connectivity.setCredentials({ networkId, serialNumber, adminPassword: "" });
    await sleep(listingTime);
    await radioCollection.updateSSIDInCloud();
    discoveredRouters.clearCache(serialNumber);
    connectivity.deleteRouterCache(serialNumber);
    // Comes last, when the caches for this serial number are cleared and the new credentials are
    // set.
    globalEvent.emit("restartApp");
  }

  #tellCloudUnavailable(): void {
    // The dialog's answer is not used: its button only closes it, and the user sends the form
    // again.
    void this.sandbox.dialog.alert({
      dialogIcon: cloudOff,
      message: t(
        "We are not able to communicate with the cloud. Please check your internet connection and try again.",
      ),
      buttonLabels: { cancel: t("Try again") },
    });
  }
}
