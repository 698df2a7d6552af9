/*
 * Shows the router's WAN and LAN addresses and lets someone at home release and renew a WAN lease.
 * Listening ties model, device and network changes to a redraw and starts a fetch, and the content
 * is then drawn from the shared models plus three private fields: a failed read, the renewal that
 * is running and the last trouble of each IP version. A renewal drops the cached connection type,
 * asks for the WAN status, saves the renewal model and rereads the addresses unless the renewal
 * failed outright. One renewal runs at a time, whichever version it is for.
 */
import { html, nothing } from "lit-html";
import { canReleaseRenewIPv6 } from "../../../../corvex-lib/corvex-util/wan";
import { vrex } from "../../../../corvex-lib/corvex-vrex";
import type { InterruptionHooks } from "../../../../corvex-lib/corvex-vrex/contract";
import { deviceCollection } from "../../../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../../../extensions/models/devicelist/nodes";
import { isCutOff, isUnanswered } from "../../../../extensions/models/requests";
import {
  connectionTypeModel,
  iPv6SettingsModel,
  lanSettingsModel,
  renewIpAddressModel,
  renewIpv6AddressModel,
} from "../../../../extensions/models/routerAdminModel";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { fact } from "../../../../partials/fact";
import { readState } from "../../../../partials/readState";
import { globalEvent } from "../../../../runtime/globalEvent";
import { inTime } from "../../../../runtime/inTime";
import { session } from "../../../../runtime/store";
import { t, text } from "../../../../runtime/text/translate";
import { gotoAppSettings, localAccessHint } from "../../../../shared/sharedFunctions/appSettings";

const versions = {
  ipv4: { label: text("IP Address"), renewal: renewIpAddressModel, defaultAddress: "0.0.0.0" },
  ipv6: { label: text("IPv6 Address"), renewal: renewIpv6AddressModel, defaultAddress: "" },
};
type Version = keyof typeof versions;
/** `unknown`: the answer was lost, and the same address may be an old lease or a new one. */
type Trouble = "disconnected" | "notRenewed" | "unknown";

const troubleTexts = {
  notRenewed: text("IP address was not renewed."),
  unknown: text("We can't tell whether the IP address was renewed."),
};

/** For this long after a save of the internet settings the cached addresses are not trusted. */
const settlingTime = 120_000;
const longestRejoin = 60_000;

/** A renewal shows its own small spinner, and the phone is taken back to the Wi-Fi only when it is over. */
const quietInterruption: InterruptionHooks = {
  uiInterruptionStarted: () => globalEvent.emit("uiInterruptionStarted"),
  uiInterruptionFinished() {
    // Where the host offers no connectToWiFiNetwork the call gives undefined, which
    // Promise.resolve turns into a settled promise, so there is nothing to wait for.
    const rejoined = Promise.resolve(vrex.getOptions().connectToWiFiNetwork?.(["WANInterruption"]));
    // Passed for success and failure alike: a rejoin that fails must still end the interruption
    // for whoever heard it start.
    const finish = () => globalEvent.emit("uiInterruptionFinished");
    inTime(rejoined, longestRejoin).then(finish, finish);
  },
};

/** The router's addresses on the internet and at home. At home its WAN leases can be renewed. */
export class IpDetails extends PageBaseView {
  override viewName = "ipDetails";
  override restart = true;
  override events = {
    "tap .renew": (_: Event, link: HTMLElement) => this.#renew(link.dataset["id"] as Version),
    "tap .appSettings": () => gotoAppSettings(),
  };
  /**
   * Follows the connection type read alone. A failed LAN read does not replace the WAN card with
   * an error.
   */
  #hasReadFailed = false;
  /** Outlives a visit, as the renewal does. */
  #renewing: Version | undefined;
  /**
   * The last bad outcome per version; a missing or undefined entry means no trouble. Every fetch
   * empties it.
   */
  #trouble: Partial<Record<Version, Trouble>> = {};

  override listen(): void {
    const update = () => this.update();
    this.listenTo(globalEvent, "networkChange", update);
    for (const model of [connectionTypeModel, lanSettingsModel, iPv6SettingsModel])
      this.listenTo(model, "change", update);
    // Regained connectivity is no reason to read by itself; #readAfterOutage first looks for a
    // renewal that ended as disconnected.
    this.listenTo(globalEvent, "connectivity:online", () => this.#readAfterOutage());
    this.listenTo(deviceCollection, "collectionSync", update);
    void this.fetch();
  }

  override async fetch(): Promise<void> {
    // With no stored time the result is false: null counts as 0, which lies far more than 120,000
    // ms back, and undefined becomes NaN, which fails the comparison. A save 30 seconds ago gives
    // 30,000 and counts as changed.
    const isChanged = Date.now() - Number(session.get("connectionTypeChange")) < settlingTime;
    // Removed as soon as it is read, so one save causes one forced reload and later fetches may
    // use the caches again.
    session.remove("connectionTypeChange");
    if (isChanged) for (const model of [lanSettingsModel, connectionTypeModel]) model.deleteCache();
    // The LAN read waits for this promise, so a failure of the device list is swallowed here;
    // otherwise the LAN address would not be requested at all.
    const devices = isChanged ? deviceCollection.fetch().catch(() => {}) : Promise.resolve();
    this.#hasReadFailed = false;
    this.#trouble = {};
    this.update();
    // allSettled lets either read fail without rejecting the fetch, whose callers do not catch.
    // Only the first result is kept, as it decides whether the WAN card can be shown.
    const [wan] = await Promise.allSettled([
      connectionTypeModel.fetch(),
      devices.then(() => lanSettingsModel.fetch()),
    ]);
    this.#hasReadFailed = wan.status === "rejected";
    this.update();
  }

  #readAfterOutage(): void {
    // The fetch below empties the trouble, so a further online event stops here until another
    // renewal ends as disconnected.
    if (!Object.values(this.#trouble).includes("disconnected")) return;
    connectionTypeModel.deleteCache();
    void this.fetch();
  }

  override title(): string {
    return this.sandbox.connectivity.isNodesRouter ? t("IP Details") : t("Router IP Details");
  }

  override content() {
    return html`
      <h2 class="sectionTitle">${t("WAN")}</h2>
      ${this.#wan()} ${this.sandbox.connectivity.isBehindRouter ? nothing : this.#remoteNote()} ${this.#lan()}
    `;
  }

  #wan() {
    // A failed read wins over values that are already known: the message with its retry is shown
    // instead of addresses that may be outdated.
    if (this.#hasReadFailed || !connectionTypeModel.isKnown) {
      return readState(this.#hasReadFailed && t("These settings could not be loaded."), () => this.fetch());
    }
    const { detectedWANType, wanConnection, wanIPv6Connection } = connectionTypeModel.attributes;
    const canRenewIPv6 =
      !this.sandbox.connectivity.isInBridgeMode() && canReleaseRenewIPv6(iPv6SettingsModel.attributes);
    return html`
      <div class="card">
        ${fact(t("Connection Type"), detectedWANType)}
        ${this.#address("ipv4", wanConnection?.ipAddress, detectedWANType === "DHCP")}
        ${this.#address("ipv6", wanIPv6Connection?.networkInfo?.ipAddress, canRenewIPv6)}
      </div>
    `;
  }

  #address(version: Version, address: string | undefined, hasLease: boolean) {
    const { label, defaultAddress } = versions[version];
    const trouble = this.#trouble[version];
    // On a line with IPv4 the devices may have all of the IPv6 addresses.
    const hasLine = address || connectionTypeModel.get("wanConnection")?.ipAddress;
    const isDisconnected = trouble === "disconnected" || !hasLine;
    // #renewing holds either version, so a running IPv4 renewal also disables the IPv6 button.
    // Away from home both stay disabled, and the remote note explains why.
    const canRenew = hasLease && !this.#renewing && this.sandbox.connectivity.isBehindRouter;
    const shown = trouble === "notRenewed" ? defaultAddress : isDisconnected ? t("Disconnected") : address;
    // A disconnected row has no button, yet the spinner of its own running renewal stays visible.
    const control =
      this.#renewing === version
        ? html`<span class="renewing" role="status"><span class="spinner spinnerInline"></span>${t("Renewing...")}</span>`
        : html`<button class="button plain renew" data-id=${version} aria-label="${t("Release and renew")}: ${t(label)}" ?disabled=${!canRenew}>${t("Release and renew")}</button>`;
    return html`
      <div class="row ${version}">
        <span class="text">
          <span class="subtitle">${t(label)}</span>
          <bdi class="selectable">${shown}</bdi>
          ${trouble && trouble !== "disconnected" ? html`<span class="subtitle errorMsg" role="alert">${t(troubleTexts[trouble])}</span>` : nothing}
        </span>
        ${isDisconnected && this.#renewing !== version ? nothing : control}
      </div>
    `;
  }

  #remoteNote() {
    const ssid = this.sandbox.connectivity.getCurrentRadio()?.settings.ssid;
    return html`
      <p class="explanation">
        ${ssid ? t("To release and renew IP address (WAN), connect to {ssid}.", { ssid }) : t("To release and renew IP address (WAN), connect to your router's Wi-Fi.")}
        ${localAccessHint()}
      </p>
    `;
  }

  #lan() {
    if (nodesCollection.length <= 1) {
      return html`
        <h2 class="sectionTitle">${t("LAN")}</h2>
        <div class="card">${fact(t("IP Address"), lanSettingsModel.isKnown && lanSettingsModel.get("ipAddress"))}</div>
      `;
    }
    // Nodes without an address are dropped here, which is why the mapping below can read
    // connection.ipAddress without a guard.
    const nodes = nodesCollection.filter((node) => Boolean(node.get("connection")?.ipAddress));
    return html`
      <h2 class="sectionTitle">${t("LAN IP Addresses")}</h2>
      <div class="card">${nodes.map((node) => fact(node.get("deviceName"), node.get("connection").ipAddress))}</div>
    `;
  }

  async #renew(version: Version): Promise<void> {
    const { connectivity, dialog } = this.sandbox;
    // The handler checks both conditions again, although the button is disabled for them, because
    // either can change between the drawing and the tap.
    if (this.#renewing) {
      console.log("Renewing IP address is in progress");
      return;
    }
    if (!connectivity.isBehindRouter) {
      const message = t("This feature is not available through remote access");
      await dialog.alert({ title: t("Release and renew"), message, buttonLabels: { cancel: t("OK") } });
      return;
    }
    // Set before the first await on this path, so a second tap finds it and cannot start another
    // renewal.
    this.#renewing = version;
    this.hideConfirmationMsg();
    this.update();
    const outcome = await this.#requestLease(version);
    // #requestLease turns failed requests into outcomes instead of throwing, so this line is
    // reached after a failure too. Were it skipped, both buttons would stay disabled.
    this.#renewing = undefined;
    // Replaces the entry of this version and keeps the other one: a renewed IPv4 lease does not
    // clear a warning about IPv6.
    this.#trouble = { ...this.#trouble, [version]: outcome === "renewed" ? undefined : outcome };
    if (outcome === "renewed" && this.isOpen) this.showConfirmationMsg(t("IP address renewed"));
    this.update();
  }

  async #requestLease(version: Version): Promise<"renewed" | Trouble> {
    connectionTypeModel.deleteCache();
    // If the status request fails, no renewal is sent, and the row reads as disconnected until the
    // next fetch.
    if (!(await succeeds(this.sandbox.connectivity.getWanStatus()))) return "disconnected";
    const outcome = await versions[version].renewal
      .save(null, { vrex: quietInterruption, isQuiet: true })
      .then(
        () => "renewed" as const,
        (error) => (isUnanswered(error) || isCutOff(error) ? "unknown" : "notRenewed"),
      );
    // After "unknown" the reread fetches whatever address holds now. After "notRenewed" it is
    // skipped, since the row shows the default address anyway. A failed reread does not alter the
    // outcome.
    if (outcome !== "notRenewed") await succeeds(connectionTypeModel.reread());
    return outcome;
  }
}

/**
 * Reduces a request to whether it worked and drops both its value and its error, so callers can
 * await it without a catch.
 */
const succeeds = (request: Promise<unknown>): Promise<boolean> =>
  request.then(
    () => true,
    () => false,
  );
