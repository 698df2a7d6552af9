/*
 * Draws the page for the connection type and its basic fields, and holds three drafts, for the
 * line, the cloned MAC address and IPv6, that leave together in one save. Rows open further pages
 * that write into these same drafts. The save is stopped early when the phone is not on the
 * router's network or the MTU is invalid, then goes through a confirmation about bridge mode to
 * saveInternet, and a warning in its result starts a slow watch that withdraws it once the line is
 * up. Away from the router, network changes and the app's return start a search for it.
 */
import { html, nothing } from "lit-html";
import { isArdentMesh } from "../../../corvex-lib/corvex-util/nodes";
import { isWANTypeLocked } from "../../../corvex-lib/corvex-util/wan";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { connectionTypeModel, iPv6SettingsModel } from "../../../extensions/models/routerAdminModel";
import {
  macSettings,
  vlanPath,
  WanSettings,
  type WanSettingsModel,
} from "../../../extensions/models/WANSettingsModel";
import type { SaveResult } from "../../../extensions/saving/runSave";
import { IPv6WANType, wanType } from "../../../extensions/stringsMap/internet";
import type { FormPath } from "../../../extensions/ui/forms/formOptions";
import { helpLink } from "../../../extensions/ui/help";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import { sleep } from "../../../runtime/sleep";
import { t } from "../../../runtime/text/translate";
import { gotoAppSettings, needsLocalAccess } from "../../../shared/sharedFunctions/appSettings";
import { connectHint, remoteNotice } from "./remoteNotice";
import { isBridgeCompatible } from "./saving/bridgeGate";
import { rediscover } from "./saving/rediscover";
import { findInternet, saveInternet } from "./saving/saveInternet";
import { labelOf } from "./typeLists";

const tunnelFields = ["tpSettings.server", "tpSettings.username", "tpSettings.password"] as const;

/**
 * Keyed by the value of wanType. A type that is missing here, such as Bridge, gets no basic
 * fields, because content() falls back to an empty list.
 */
const fieldsOfType: Readonly<Record<string, readonly FormPath<WanSettingsModel>[]>> = {
  Static: [
    "staticSettings.ipAddress",
    "staticSettings.subnetMask",
    "staticSettings.gateway",
    "staticSettings.dnsServer1",
  ],
  PPPoE: ["pppoeSettings.username", "pppoeSettings.password", vlanPath],
  PPTP: tunnelFields,
  L2TP: tunnelFields,
};

/** Milliseconds between two looks for a line that was not up after the save, and for which they go on */
const lookPause = 15_000;
/**
 * With a pause of 15 s before each look, ten minutes allow at most 40 looks, and fewer as the
 * requests take time themselves.
 */
const longestLook = 600_000;

/** The connection type with its basic settings, and the one save of all internet settings. */
export class InternetSettings extends SettingsPage<WanSettingsModel> {
  override viewName = "internetSettingsView";
  override headerText = "Internet Settings";
  override model = this.draftOf(WanSettings);
  override editOnly = true;
  /**
   * Kept beside the page's own model so that edits to all three stay unsaved until send() hands
   * them over together.
   */
  readonly #mac = this.draftOf(macSettings);
  readonly #ipv6 = this.draftOf(iPv6SettingsModel);
  /**
   * Network events can arrive while a search is still waiting. This flag drops the later ones, so
   * two searches never run side by side.
   */
  #isSearching = false;

  /**
   * The pages get the drafts themselves, not the shared models. What they write is therefore still
   * an unsaved edit when the user comes back here.
   */
  override events = {
    "tap .connectionType": () =>
      this.navigate("vantrel_node_internet_settings/connectionTypeView", {
        model: this.model,
        ipv6: this.#ipv6,
      }),
    "tap .ipv6": () =>
      this.navigate("vantrel_node_internet_settings/ipv6WanTypesView", {
        model: this.#ipv6,
        wan: this.model,
      }),
    "tap .additional": () =>
      this.navigate("vantrel_node_internet_settings/additionalSettingsView", {
        model: this.model,
        macAddress: this.#mac,
      }),
    "tap .appSettings": () => gotoAppSettings(),
  };

  /**
   * A network change gets one look, after the default pause of 5 s. A return to the app gets two,
   * the first after 0.5 s and the second 5 s later, if the router is still missing.
   */
  override listen(): void {
    this.listenTo(globalEvent, "networkChange", () => this.#search({ searches: 1 }));
    this.listenTo(globalEvent, "onResume", () => {
      // The user may have given the permission meanwhile.
      if (needsLocalAccess()) void this.#search({ searches: 2, firstDelay: 500 });
    });
  }

  async #search(options: Parameters<typeof rediscover>[1]): Promise<void> {
    // isBehindRouter is read from the object again after the search and must not be copied out
    // here, or the old answer would be used below.
    const { connectivity, uiInterface } = this.sandbox;
    if (!connectivity.isBehindRouter && !this.isSaving && !this.#isSearching) {
      this.#isSearching = true;
      await uiInterface.during("", () => rediscover(this.sandbox, options));
      this.#isSearching = false;
    }
    // What an earlier tap on Save has asked for is done.
    if (connectivity.isBehindRouter && this.failure === connectHint(this.sandbox)) this.showFailure("");
    // Redraws even when no search ran, since the notice and the lock on the fields depend on where
    // the phone is now.
    this.update();
  }

  /** The status tells which types go together. */
  protected override async read(): Promise<void> {
    // With allSettled, one failed read neither rejects this one nor cuts the other short.
    await Promise.allSettled([super.read(), connectionTypeModel.fetch()]);
  }

  override content() {
    const type = this.model.get("wanType");
    const isLocked =
      !this.sandbox.connectivity.isBehindRouter || isWANTypeLocked(vrex.cache.deviceInfo?.modelNumber);
    // Without this service the VLAN path is filtered out, so PPPoE shows just its username and
    // password.
    const hasVlan = vrex.isServiceSupported("/router/Router8");
    const ipv6 = {
      title: t("IPv6"),
      subtitle: labelOf(IPv6WANType, this.#ipv6.get("wanType")),
      arrow: true,
      class: "ipv6",
    };
    // The additional settings stand outside the fieldset, so a locked connection type does not
    // disable them.
    return html`
      ${remoteNotice(this.sandbox)}
      <fieldset class="group" ?disabled=${isLocked}>
        <div class="card">
          ${row({ title: t("Connection Type"), subtitle: labelOf(wanType, type), arrow: true, class: "connectionType" })}
          ${this.form.build((fieldsOfType[type] ?? []).filter((path) => hasVlan || path !== vlanPath))}
        </div>
        ${type === "Bridge" ? html`<p class="explanation">${bridgeText()}</p>` : nothing}
        ${vrex.isServiceSupported("/router/Router5") ? html`<div class="card">${row(ipv6)}</div>` : nothing}
      </fieldset>
      ${type === "Bridge" ? nothing : html`<div class="card">${row({ title: t("Additional Settings"), arrow: true, class: "additional" })}</div>`}
      ${helpLink(t("Learn more"))}
    `;
  }

  override async save(): Promise<boolean> {
    if (this.isSaving) return false;
    // The MTU check may change the draft, so it runs only when the phone can reach the router and
    // the save can go on.
    const obstacle = this.sandbox.connectivity.isBehindRouter ? this.#checkMtu() : connectHint(this.sandbox);
    if (!obstacle) return super.save();
    this.showFailure(obstacle);
    return false;
  }

  /** The MTU is edited on another page, so its error has to name it. For PPPoE it falls back to automatic. */
  #checkMtu(): string {
    // For example, an invalid MTU on a Static line gives "MTU: " with the error and stops the
    // save. On PPPoE the draft becomes "0", the result is empty and the save goes on.
    const error = this.model.preValidate("mtu", this.model.get("mtu"));
    if (error && this.model.get("wanType") !== "PPPoE") return `${t("MTU")}: ${error}`;
    if (error) this.model.set("mtu", "0");
    return "";
  }

  protected override confirmSave(): Promise<boolean> {
    // WanSettings still has the type from before the edit. The commit after a successful write
    // makes both the same, so this comparison has to come before the save.
    return isBridgeCompatible(this.sandbox, WanSettings.get("wanType"), this.model.get("wanType"));
  }

  protected override send(): Promise<SaveResult> {
    return saveInternet(this.sandbox, { wan: this.model, mac: this.#mac, ipv6: this.#ipv6 });
  }

  /** A warning is that save's only message. */
  protected override afterSave({ outcome, message }: SaveResult): void {
    // A saved result carries a message only when the check found no internet. It is empty when the
    // line is up or the connection was cut off.
    if (outcome !== "saved" || !message) return;
    this.hideConfirmationMsg();
    this.showFailure(message);
    void this.#withdrawOnceOnline(message);
  }

  /** Some lines need minutes, and whoever believes the warning undoes a setting that is right. */
  async #withdrawOnceOnline(warning: string): Promise<void> {
    // The warning text serves as the token of this loop: once another message or none is shown,
    // the watch ends.
    const end = Date.now() + longestLook;
    while (this.failure === warning && Date.now() < end) {
      // The pause comes first because the save itself has just looked in vain for up to 40 s.
      await sleep(lookPause);
      // A closed page sends no request, though the loop keeps its time. Zero seconds make a single
      // router be asked once, and a failure counts as not online yet.
      const isOnline =
        this.isOpen &&
        (await findInternet(this.sandbox.connectivity, 0).then(
          () => true,
          () => false,
        ));
      // Compared again because another message may have appeared during the request, and that one
      // must stay.
      if (isOnline && this.failure === warning) this.showFailure("");
    }
  }

  override cancel(): void {
    if (this.isSaving) return;
    void this.sandbox.dialog.alert({
      message: t(
        "You have unsaved changes to your ISP settings that will be discarded. Are you sure you want to discard these changes?",
      ),
      buttonLabels: { cancel: t("Discard changes"), confirm: t("Keep making changes") },
      nodesPopup: true,
      onlyClose: true,
      // The button that discards sits in the dialog's cancel place, so leaving the page hangs on
      // this callback and not on the confirming one.
      cancelCallback: () => super.cancel(),
    });
  }
}

const bridgeText = (): string =>
  isArdentMesh(vrex.cache.deviceInfo?.modelNumber)
    ? t(
        "In bridge mode, you will not be able to use Kinwell, device prioritization, custom internal IP addresses, and other advanced features.",
      )
    : t(
        "In bridge mode, you will not be able to use parental controls, device prioritization, custom internal IP addresses, and other advanced features.",
      );
