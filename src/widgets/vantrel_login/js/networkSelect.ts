/*
 * Shows the account's routers as connected and offline, opens the one that is tapped and deletes
 * offline ones that are marked. `getNetworks` reads the list, and `content` draws it from
 * `#networks`. A choice stores the new credentials, then either restarts the app or finishes the
 * sign-in. `#isUpdating` and `isEditing` hold back taps that would get in the way. Failures of
 * reading and opening go through `#tell`, which decides between a message of their own and the
 * general one.
 */
import edit from "icon:edit";
import { html, nothing } from "lit-html";
import { checkConnection } from "../../../extensions/authentication/connectionCheck";
import { ErrorHandler } from "../../../extensions/errorHandler/errorHandler";
import type { ErrorTable } from "../../../extensions/errorHandler/errorTable";
import { firstError } from "../../../extensions/errorHandler/errorTexts";
import { sharedCloudErrors } from "../../../extensions/errorHandler/sharedCloudErrors";
import { associatedNetworks } from "../../../extensions/models/account";
import { deletionTime } from "../../../extensions/models/account/checkedDeletion";
import { failedWriteMessage } from "../../../extensions/saving/checkedWrite";
import { Refresh, refreshButton } from "../../../extensions/ui/refresh";
import { refreshOnPull } from "../../../extensions/ui/refreshOnPull";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { sleep } from "../../../runtime/sleep";
import { local } from "../../../runtime/store";
import { markupText, t } from "../../../runtime/text/translate";
import { failureOf } from "../../../vrex-js/failure";
import { AccountNetworks } from "./accountNetworks";
import { connectedRow, detailsOf, offlineRow, section } from "./networkList";

/**
 * The common part of the message for a router that does not answer. `#select` adds the router's
 * name, which takes the place of {0}.
 */
const unavailable = {
  element: ".form",
  attach: "before",
  message: markupText(
    "{0} is currently not available. Please check it's connection to the internet and try again. If you have recently factory reset this router, you will need to re-associate it to your cloud account. Please access your cloud account while your device is directly connected to your router.",
  ),
} as const;

/** The screen that was opened last, of the two that show this view */
let latest: NetworkSelectView | undefined;

/** The networks of the account: the user chooses the one to manage, and clears away those that are gone. */
export class NetworkSelectView extends PageBaseView<OptionsOf<"vantrel_login/networkSelect">> {
  override viewName = "networkSelect";
  override headerText = "Routers";
  /**
   * A copy, because `#select` writes entries into it that name one router. Written into the shared
   * table, they would show up on other screens.
   */
  readonly errorHandlerConfig: ErrorTable = { ...sharedCloudErrors };
  readonly #errorHandler = new ErrorHandler({ source: this });
  #networks!: AccountNetworks;
  #isUpdating = false;
  /** Something has failed, and nothing else on the screen says so. */
  #hasFailed = false;
  /** The chosen network did not open: the dashboard would lack what a sign-in reads. */
  #isUnopened = false;
  /**
   * Ids of the offline networks that are marked. It is emptied whenever editing starts or ends.
   */
  readonly #networksToDelete = new Set<string>();

  override events = {
    "tap .connected": (_: Event, { dataset }: HTMLElement) => this.#select(dataset["id"] ?? ""),
    "tap .fixOfflineNode": (_: Event, { dataset }: HTMLElement) => this.#fix(dataset["id"] ?? ""),
    "change .mark": (_: Event, { dataset }: HTMLElement) => this.#mark(dataset["id"] ?? ""),
    "tap .edit": () => this.#edit(true),
    "tap .cancel": () => this.#edit(false),
    "tap .delete": () => this.#delete(),
    "tap .troubleshooting": () =>
      this.sandbox.connectivity.openTroubleshooting({ onBack: () => this.#backToWizard() }),
    "tap .sendReport": () => this.sandbox.sendFeedback.openEmailForFeedback(),
    "tap .logOut": () => this.sandbox.authentication.logout(),
  };

  /** Right after the sign-in nothing lies beneath this screen. */
  get #isSignIn(): boolean {
    return this.entry.viewType === "internalPage";
  }

  override beforeRender(): void {
    if (this.#isSignIn) globalEvent.emit("finishStartup");
    // Made once and kept over later drawings. The payloads are not waited for, so the screen can
    // be drawn without them.
    this.#networks ??= new AccountNetworks(this.sandbox);
    void this.#networks.readPayloads();
  }

  override afterRender(): void {
    // The cache is dropped ahead of the reading, so that a refresh does not show the old list
    // again.
    const forget = async () => associatedNetworks.deleteCache();
    const send = [{ method: forget }, { method: () => this.getNetworks() }];
    new Refresh().init({
      view: this,
      refreshID: "networkSelect",
      refreshConfig: { nextSendTimeout: 100, send },
    });
  }

  override headerStart() {
    return this.isEditing ? html`<button type="button" class="cancel">${t("Cancel")}</button>` : undefined;
  }

  override headerAction() {
    if (this.isEditing) {
      return html`
        <button type="button" class="delete" ?disabled=${this.#networksToDelete.size === 0}>${t("Delete")}</button>
      `;
    }
    // Only offline routers can be marked, so without any there is nothing to edit.
    const canEdit = this.#networks.offline.length > 0;
    return html`
      ${canEdit ? html`<button type="button" class="edit" aria-label=${t("Edit")}>${icon(edit)}</button>` : nothing}
      ${refreshButton()}
    `;
  }

  override content() {
    const { connectivity } = this.sandbox;
    const current = connectivity.getCredentials().networkId;
    const { isEditing } = this;
    // Without an `iceMachine`, a mesh that is offline gets a plain row that cannot be tapped.
    const canBeFixed = connectivity.iceMachine !== undefined;
    return html`
      ${this.#hasFailed ? html`<div class="errorHandlerMessage" role="alert">${t("Something went wrong. Please try again")}</div>` : nothing}
      <div class="form">
        ${section({
          title: t("Connected Routers"),
          networks: this.#networks.online,
          row: (network) => connectedRow(network, { isCurrent: network.id === current, isLocked: isEditing }),
        })}
        ${section({
          title: t("Offline Routers"),
          networks: this.#networks.offline,
          row: (network) => {
            const isMarked = this.#networksToDelete.has(network.id ?? "");
            return offlineRow(network, { isEditing, isMarked, canBeFixed });
          },
        })}
      </div>
      ${this.#networks.offline.length > 0 && !isEditing ? this.#help() : nothing}
    `;
  }

  #help() {
    return html`
      <div class="card">
        ${row({ class: "troubleshooting", title: t("Troubleshoot connection issues") })}
        ${row({ class: "sendReport", title: t("Send report") })}
        ${row({ class: "logOut", title: t("Log out") })}
      </div>
    `;
  }

  override afterOpen(): void {
    const { connectivity, uiInterface } = this.sandbox;
    latest = this;
    // The function is the same at each opening, so opening this view again does not register it
    // twice.
    document.addEventListener("setNetworkID", this.#followHost);
    const texts = { title: t("Finding your networks..."), label: "networkSelect afterOpen" };
    // `getNetworks` has told the failure by then. The empty catch only keeps the rejection from
    // going unhandled.
    uiInterface.during(texts, () => this.getNetworks()).catch(() => {});
    connectivity.clearAlerts();
    refreshOnPull(this, () => {
      associatedNetworks.deleteCache();
      return this.getNetworks();
    });
  }

  override afterClose(): void {
    // The header buttons, the pull to refresh and the back command were changed for editing, and
    // have to be put back when the screen closes.
    if (this.isEditing) this.#edit(false);
  }

  override setBackButton(): void {
    super.setBackButton(() => this.#leave());
  }

  /** Who has a home goes back to it, and hears at once whether it can be reached. An account without one signs out. */
  #leave(): void {
    const { authentication, connectivity } = this.sandbox;
    const { loginType, networkId } = connectivity.getCredentials();
    // A network that failed to open has its id stored already, so an account in that state is not
    // signed out here but gets the restart.
    if (loginType === "cloud" && !networkId) authentication.logout();
    else if (this.#isUnopened) globalEvent.emit("restartApp");
    else {
      navigate("vantrel_homescreen");
      checkConnection(this.sandbox);
    }
  }

  /** Connectivity calls it too, when the connection is back. */
  retry(): void {
    this.getNetworks().catch(() => {});
  }

  /** Reads the list anew. A failure is told, and handed on to whoever may want to try again. */
  async getNetworks(): Promise<void> {
    const { connectivity, nativeCommunicationsManager } = this.sandbox;
    this.#isUpdating = true;
    this.#errorHandler.clear();
    this.#hasFailed = false;
    try {
      await associatedNetworks.fetch({ isQuiet: true });
      // An answer that comes too late must not lead away from the next screen.
      if (!this.isOpen) return;
      if (associatedNetworks.length === 0) {
        // The next start would look for a router that the account no longer has.
        void connectivity.setCredentials({ networkId: undefined, serialNumber: undefined });
        nativeCommunicationsManager.sendToNative("dismissNetworkSelect");
        this.navigate("vantrel_login/noAssociatedNetworks");
      } else if (!nativeCommunicationsManager.getVersion()) {
        // Runs only where the native side reports no version. The check takes time, so `isOpen` is
        // asked again before the user is led off to the troubleshooting.
        await this.#networks.checkStatus();
        const { lostMesh } = this.#networks;
        if (lostMesh && this.isOpen) this.#networks.troubleshoot(lostMesh);
      }
    } catch (failure) {
      this.#tell(failure);
      throw failure;
    } finally {
      // Runs on the early return and after a failure too. Otherwise the rows would go on ignoring
      // taps.
      this.#isUpdating = false;
      this.update();
    }
  }

  #tell(failure: unknown): void {
    // The handler has to receive the failure first, as the next step reads the errors from it. A
    // code with no entry in the table, or no code at all, turns the general message on.
    this.#errorHandler.receive(failureOf(failure), undefined, { source: "networkSelect" });
    // Without a message of its own it only has the connection checked, which may be fine.
    this.#hasFailed = !this.errorHandlerConfig[firstError(this.#errorHandler.errors) ?? ""];
  }

  // Choosing

  #select(id: string): void {
    const network = this.#networks.find(id);
    // A tap counts for nothing while the list is being read or edited, or when the id is no longer
    // in it.
    if (!network || this.#isUpdating || this.isEditing) return;
    const { name, serialNumber } = detailsOf(network);
    const entry = { ...unavailable, replacements: [name] };
    // Both codes lead to the same message. The entries are written anew at each choice, so they
    // name the router tapped last.
    Object.assign(this.errorHandlerConfig, { ErrorUnknownTarget: entry, ErrorUnexpected: entry });
    const text = this.#isSignIn ? t("Getting router settings...") : t("Switching networks");
    void this.#finishSelectNetwork(id, serialNumber, text);
    this.sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "networkInfo", network: id, name });
  }

  /** The iPhone's host shows the list itself. */
  readonly #followHost = (event: Event): void => {
    // Listeners of earlier views stay on the document. This test lets only the view opened last
    // act, so that one event does not switch networks twice.
    if (latest !== this) return;
    const { networkID, serialNumber } = event as Event & { networkID: string; serialNumber: string };
    void this.#finishSelectNetwork(networkID, serialNumber, t("Switching networks"));
  };

  async #finishSelectNetwork(
    networkId: string,
    serialNumber: string | undefined,
    text: string,
  ): Promise<void> {
    const { connectivity, authentication, uiInterface } = this.sandbox;
    uiInterface.showSpinner(text);
    this.#errorHandler.clear();
    // Read before `setCredentials` overwrites it, since the old id decides what happens next.
    const { networkId: before } = connectivity.getCredentials();
    const chosen = associatedNetworks.get(networkId);
    const routerFriendlyName = chosen && detailsOf(chosen).name;
    await connectivity.setCredentials({ networkId, serialNumber, routerFriendlyName });
    // From network A to B the app restarts, and the spinner stays on. With no network before, or
    // with A chosen again, the sign-in is finished right here.
    if (before && before !== networkId) {
      local.set("rootSpinnerText", t("Switching networks"));
      globalEvent.emit("restartApp");
      return;
    }
    await connectivity.checkIfBehindRouter();
    authentication.fromCache = false;
    try {
      await authentication.finish(true);
      this.#isUnopened = false;
    } catch (failure) {
      this.#isUnopened = true;
      // `getNetworks` clears the messages when it starts, so the failure is told only after the
      // list has been read again. Told earlier, it would be wiped away. A failure of this second
      // reading is ignored here, as the first one matters more to the user.
      await this.getNetworks().catch(() => {});
      uiInterface.hideSpinner();
      this.#tell(failure);
      this.update();
    }
  }

  // Clearing away

  #edit(isEditing: boolean): void {
    // Marks do not outlast editing, so starting again begins with none.
    this.#networksToDelete.clear();
    this.showHeaderButtons(isEditing);
    globalEvent.emit(isEditing ? "editing" : "editing:stop");
    // Pulling the list down would read it anew under the user's marks, so it is off while editing.
    this.sandbox.ui.pullToRefresh[isEditing ? "disable" : "enable"]();
    // The back button then ends the editing first, and does not leave the screen.
    if (isEditing) this.addBackButtonCommand("cancelEditing", () => this.#edit(false));
    else this.removeBackButtonCommand("cancelEditing");
  }

  #mark(id: string): void {
    // `delete` returns whether the id was there. The first tap finds nothing and adds it; the
    // second removes it and adds nothing.
    if (!this.#networksToDelete.delete(id)) this.#networksToDelete.add(id);
    this.update();
  }

  async #delete(): Promise<void> {
    // A copy, so that exactly the networks marked at this moment are deleted. Ending the editing
    // empties the set, even while the dialog is open.
    const ids = [...this.#networksToDelete];
    if (ids.length === 0) return;
    const { dialog, uiInterface } = this.sandbox;
    const isSure = await dialog.alert({
      title: t("Are you sure you want to delete this router?"),
      message: t("This router will be permanently deleted from your account."),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Delete") },
    });
    if (!isSure) return;
    // The deletions start together, and each one updates the screen when it is done. The first
    // failure ends the wait, but the others still run on.
    const deleteAll = () => Promise.all(ids.map((id) => this.#networks.delete(id).then(() => this.update())));
    this.hideFailMsg();
    await uiInterface
      .during(t("Deleting routers..."), deleteAll)
      .catch((failure) => this.showFailMsg(failedWriteMessage(failure)));
    // Reached after a failure as well, because the catch above has dealt with it. The marks are
    // gone then, and a second try needs new ones.
    this.#edit(false);
    // The list is read again only after this pause, and only if the user is still here.
    await sleep(deletionTime);
    if (this.isOpen) this.retry();
  }

  #backToWizard(): void {
    // Without a payload for the network named in the options, the user stays on this screen.
    const networkDevice = this.#networks.payloadOf(this.options.networkIdOffline)?.networkDevice;
    if (networkDevice)
      this.navigate("vantrel_nodes_parent_troubleshooting", { additionalData: { networkDevice } });
  }

  /** Finds out what is wrong with a mesh that is offline. */
  #fix(id: string): void {
    // Ignored while the list is being read, like a choice. Editing needs no test, since
    // `offlineRow` draws no repair button then.
    const network = this.#networks.find(id);
    if (network && !this.#isUpdating) this.#networks.troubleshoot(network);
  }
}
