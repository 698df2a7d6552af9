import edit from "icon:edit";
import refresh from "icon:refresh";
import { html, nothing } from "lit-html";
import { ErrorHandler } from "../../../extensions/errorHandler/errorHandler";
import type { ErrorTable } from "../../../extensions/errorHandler/errorTable";
import { sharedCloudErrors } from "../../../extensions/errorHandler/sharedCloudErrors";
import { associatedNetworks } from "../../../extensions/models/account";
import { deleteNetworkModel } from "../../../extensions/models/account/management";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { header } from "../../../partials/header";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import { local } from "../../../runtime/store";
import { markupText, t } from "../../../runtime/text/translate";
import type { FailureFields } from "../../../vrex-js/failure";
import { connectedRow, detailsOf, type Network, offlineRow, section } from "./networkList";
import { type NodePayload, readPayloads, troubleshoot } from "./networkTroubleshooting";

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A network is well again or gone: what was told about its nodes is out of date. */
    "notifications.removePayloadFromStack": [networkId: string];
  }
}

const unavailable = {
  element: ".form",
  attach: "before",
  message: markupText(
    "{0} is currently not available. Please check it's connection to the internet and try again. If you have recently factory reset this router, you will need to re-associate it to your cloud account. Please access your cloud account while your device is directly connected to your router.",
  ),
} as const;

const refreshPause = 100;
const deletionTime = 3000;
const retryPause = 5000;
const retries = 3;
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

/** The networks of the account: the user chooses the one to manage, and clears away those that are gone. */
export class NetworkSelectView extends PageBaseView<{ networkIdOffline?: string }> {
  override viewName = "networkSelect";
  override headerText = "Routers";
  readonly errorHandlerConfig: ErrorTable = { ...sharedCloudErrors };
  readonly #errorHandler = new ErrorHandler({ source: this });
  #online: readonly Network[] = [];
  #offline: readonly Network[] = [];
  #isUpdating = false;
  #payloads: readonly NodePayload[] = [];
  #troubleshootingIsOpen = false;
  readonly #networksToDelete = new Set<string>();

  override events = {
    "tap .connected": (_: Event, { dataset }: HTMLElement) => this.#select(dataset["id"] ?? ""),
    "tap .fixOfflineNode": (_: Event, { dataset }: HTMLElement) => this.#fix(dataset["id"] ?? ""),
    "change .mark": (_: Event, { dataset }: HTMLElement) => this.#mark(dataset["id"] ?? ""),
    "tap .edit": () => this.#edit(true),
    "tap .cancel": () => this.#edit(false),
    "tap .delete": () => this.#delete(),
    "tap .refresh": () => this.refresh(),
    "tap .troubleshooting": () => this.#openTroubleshooting(),
    "tap .sendReport": () => this.#feedback?.openEmailForFeedback(),
    "tap .logOut": () => this.sandbox.authentication.logout(),
  };

  /** Right after the sign-in nothing lies beneath this screen. */
  get #isSignIn(): boolean {
    return this.entry.viewType === "internalPage";
  }

  get #feedback() {
    return (this.sandbox as { sendFeedback?: { openEmailForFeedback(): void } }).sendFeedback;
  }

  override beforeRender(): void {
    if (this.#isSignIn) globalEvent.emit("finishStartup");
    void readPayloads(this.sandbox).then((payloads) => {
      this.#payloads = payloads;
    });
  }

  override template() {
    const { isEditing } = this;
    const start = isEditing
      ? { start: html`<button type="button" class="cancel">${t("Cancel")}</button>` }
      : {};
    const tools = html`
      ${
        this.#offline.length > 0
          ? html`<button type="button" class="edit">${icon(edit, { label: t("Edit") })}</button>`
          : nothing
      }
      <button type="button" class="refresh ${this.#isUpdating ? "busy" : ""}">
        ${icon(refresh, { label: t("Refresh") })}
      </button>
    `;
    const action = isEditing
      ? html`
          <button type="button" class="delete" ?disabled=${this.#networksToDelete.size === 0}>${t("Delete")}</button>
        `
      : tools;
    return html`
      ${header({ title: this.title(), back: this.hasBackButton(), ...start, action })} ${this.banners()}
      <section class="content">${this.content()}</section>
    `;
  }

  override hasBackButton(): boolean {
    return this.#isSignIn || this.#troubleshootingIsOpen;
  }

  override content() {
    const current = this.sandbox.connectivity.getCredentials().networkId;
    const { isEditing } = this;
    const canBeFixed = this.sandbox.connectivity.iceMachine !== undefined;
    return html`
      <div class="form" aria-busy=${this.#isUpdating ? "true" : "false"}>
        ${section({
          title: t("Connected Routers"),
          networks: this.#online,
          row: (network) => connectedRow(network, { isCurrent: network.id === current, isLocked: isEditing }),
        })}
        ${section({
          title: t("Offline Routers"),
          networks: this.#offline,
          row: (network) => {
            const isMarked = this.#networksToDelete.has(network.id ?? "");
            return offlineRow(network, { isEditing, isMarked, canBeFixed });
          },
        })}
      </div>
      ${this.#offline.length > 0 && !isEditing ? this.#help() : nothing}
    `;
  }

  #help() {
    return html`
      <div class="card">
        ${row({ class: "troubleshooting", title: t("Troubleshoot connection issues") })}
        ${this.#feedback ? row({ class: "sendReport", title: t("Send report") }) : nothing}
        ${row({ class: "logOut", title: t("Log out") })}
      </div>
    `;
  }

  override afterOpen(): void {
    this.#isUpdating = false;
    this.sandbox.uiInterface.showSpinner(t("Finding your networks..."), { label: "networkSelect afterOpen" });
    document.addEventListener("setNetworkID", this.#followHost);
    void this.getNetworks();
    this.sandbox.connectivity.clearAlerts();
  }

  override afterClose(): void {
    if (this.isEditing) this.#edit(false);
  }

  readonly #followHost = (event: Event): void => {
    const { networkID, serialNumber } = event as Event & { networkID: string; serialNumber: string };
    void this.#finishSelectNetwork(networkID, serialNumber, t("Switching networks"));
  };

  // Reading

  /** Answers whether the account's networks could be read. */
  async getNetworks(): Promise<boolean> {
    const { uiInterface, nativeCommunicationsManager } = this.sandbox;
    this.#setUpdating(true);
    try {
      await associatedNetworks.fetch({ isQuiet: true });
    } catch (failure) {
      this.#setUpdating(false);
      uiInterface.hideSpinner();
      this.#errorHandler.receive(failure as FailureFields, undefined, { source: "networkSelect" });
      return false;
    }
    if (associatedNetworks.length === 0) {
      nativeCommunicationsManager.sendToNative("dismissNetworkSelect");
      this.navigate("noAssociatedNetworks");
    } else if (!nativeCommunicationsManager.getVersion()) await this.#checkNetworkStatus();
    return true;
  }

  /** Connectivity calls it when the connection is back. */
  retry(): void {
    void this.getNetworks();
  }

  async refresh(): Promise<void> {
    if (this.#isUpdating) return;
    this.#errorHandler.clear();
    associatedNetworks.deleteCache();
    await wait(refreshPause);
    for (let again = 0; this.isOpen && !(await this.getNetworks()) && again < retries; again++) {
      await wait(retryPause);
    }
  }

  async #checkNetworkStatus(): Promise<void> {
    const { connectivity, uiInterface } = this.sandbox;
    const networks = [...associatedNetworks.models];
    const answers = await Promise.all(networks.map((network) => connectivity.getRouterStatus(network)));
    const withStatus = (wanted: string) => networks.filter((_, index) => answers[index]?.status === wanted);
    this.#online = withStatus("online");
    this.#offline = withStatus("offline");
    this.#setUpdating(false);
    uiInterface.hideSpinner();
    this.#forgetPayloads();
    const [only, ...others] = networks;
    const isLostMesh = only && others.length === 0 && this.#online.length === 0 && detailsOf(only).isNode;
    if (isLostMesh) await troubleshoot(this.sandbox, only, this.#payloads);
  }

  /** A mesh that is connected needs no help any more. */
  #forgetPayloads(): void {
    for (const network of this.#online) {
      const { id, isMesh } = detailsOf(network);
      const isTold = this.#payloads.some(({ networkDevice }) => networkDevice.networkId === id);
      if (isMesh && isTold) globalEvent.emit("notifications.removePayloadFromStack", id);
    }
  }

  #setUpdating(isUpdating: boolean): void {
    this.#isUpdating = isUpdating;
    this.update();
  }

  #networkOf(id: string): Network | undefined {
    return [...this.#online, ...this.#offline].find((network) => network.id === id);
  }

  // Choosing

  #select(id: string): void {
    const network = this.#networkOf(id);
    if (!network || this.#isUpdating || this.isEditing) return;
    const { name, serialNumber } = detailsOf(network);
    const replacements = [name];
    Object.assign(this.errorHandlerConfig, {
      ErrorUnknownTarget: { ...unavailable, replacements },
      ErrorUnexpected: { ...unavailable, replacements },
    });
    const text = this.#isSignIn ? t("Getting router settings...") : t("Switching networks");
    void this.#finishSelectNetwork(id, serialNumber, text);
    this.sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "networkInfo", network: id, name });
  }

  async #finishSelectNetwork(networkId: string, serialNumber: string, text: string): Promise<void> {
    const { connectivity, authentication, uiInterface } = this.sandbox;
    uiInterface.showSpinner(text);
    this.#errorHandler.clear();
    const { networkId: before } = connectivity.getCredentials();
    await connectivity.setCredentials({ networkId, serialNumber });
    if (before && before !== networkId) {
      local.set("rootSpinnerText", t("Switching networks"));
      globalEvent.emit("restartApp");
      return;
    }
    await connectivity.checkIfBehindRouter();
    authentication.fromCache = false;
    try {
      await authentication.finish(true);
    } catch (failure) {
      await this.getNetworks();
      uiInterface.hideSpinner();
      this.#errorHandler.receive(failure as FailureFields, undefined, { source: "networkSelect" });
    }
  }

  // Clearing away

  #edit(isEditing: boolean): void {
    this.#networksToDelete.clear();
    this.showHeaderButtons(isEditing);
    globalEvent.emit(isEditing ? "editing" : "editing:stop");
  }

  #mark(id: string): void {
    if (!this.#networksToDelete.delete(id)) this.#networksToDelete.add(id);
    this.update();
  }

  async #delete(): Promise<void> {
    const ids = [...this.#networksToDelete];
    if (ids.length === 0) return;
    const { dialog, uiInterface } = this.sandbox;
    const isSure = await dialog.alert({
      title: t("Are you sure you want to delete this router?"),
      message: t("This router will be permanently deleted from your account."),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Delete") },
    });
    if (!isSure) return;
    uiInterface.showSpinner(t("Deleting routers..."));
    // A deletion that fails has said so itself.
    await Promise.all(ids.map((id) => this.#deleteNetwork(id))).catch(() => {});
    uiInterface.hideSpinner();
    this.#edit(false);
    await wait(deletionTime);
    associatedNetworks.deleteCache();
    if (this.isOpen) await this.getNetworks();
  }

  async #deleteNetwork(networkId: string): Promise<void> {
    await deleteNetworkModel({ networkId }).save();
    this.#offline = this.#offline.filter(({ id }) => id !== networkId);
    this.update();
    globalEvent.emit("notifications.removePayloadFromStack", networkId);
  }

  // Help

  #fix(id: string): void {
    const network = this.#networkOf(id);
    if (network && !this.#isUpdating) void troubleshoot(this.sandbox, network, this.#payloads);
  }

  #openTroubleshooting(): void {
    this.sandbox.connectivity.openTroubleshooting();
    this.#troubleshootingIsOpen = true;
    this.addBackButtonCommand("troubleshooting", () => this.#closeTroubleshooting());
    this.update();
  }

  /** Back from the tips: to what is known of the node that went offline, else to the list. */
  #closeTroubleshooting(): void {
    const { networkIdOffline } = this.options;
    const additionalData = this.#payloads.find(
      ({ networkDevice }) => networkDevice.networkId === networkIdOffline,
    );
    if (additionalData) {
      this.navigate("vantrel_nodes_parent_troubleshooting", { additionalData, currentStep: "step1" });
      return;
    }
    this.sandbox.connectivity.closeTroubleshooting();
    this.#troubleshootingIsOpen = false;
    this.update();
  }

  override setBackButton(): void {
    super.setBackButton(this.#isSignIn ? () => this.sandbox.authentication.logout() : undefined);
  }
}
