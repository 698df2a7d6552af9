/*
 * Lets the owner switch a DNS filter on or off and pick one where the router offers several. The
 * choice lives in the context of safeBrowsingMachine, which other screens share, and the page
 * redraws on each of its transitions. Opened on its own, the page reads the LAN settings, feeds
 * them to the machine and saves after a confirmation. Opened with fromNetworkSettings, it works on
 * the model it was given, neither reads nor saves, and hands the choice back when it is left.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { type DnsFilter, dnsModes } from "../../../extensions/models/dnsMode";
import { type LanSettingsModel, lanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { card, closeButton } from "../../../extensions/ui/dialogs/template";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { choice } from "../../../partials/choice";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { settings } from "../../../runtime/settings";
import { markup, t, text } from "../../../runtime/text/translate";
import {
  chooseService,
  isOffered,
  safeBrowsingMachine,
  saveService,
} from "../../../shared/machines/safeBrowsingMachine";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { confirmWifiRestart } from "../../../shared/wifiSave/confirmRestart";

/**
 * Taken once for the whole module, so the machine has to change this object in place; a replaced
 * context would go unnoticed here.
 */
const { context } = safeBrowsingMachine;
const bannerTime = 10_000;

/**
 * The rows appear in this order, less those that isOffered rejects. Their texts are translated
 * only when they are drawn.
 */
const filters: readonly { service: DnsFilter; title: string; subtitle: string }[] = [
  { service: "fortinet", title: text("Secure DNS"), subtitle: text("Fortinet Secure DNS") },
  { service: "openDNS", title: text("OpenDNS"), subtitle: text("Family filter, run by OpenDNS") },
  {
    service: "openDNSHome",
    title: text("OpenDNS (custom)"),
    subtitle: text("Customize blocked content by category using the OpenDNS dashboard"),
  },
];

/** Chooses a DNS filter and saves it, or hands the choice back to the local network page. */
export class SafeBrowsing extends SettingsPage<LanSettingsModel, OptionsOf<"vantrel_safe_browsing">> {
  override viewName = "safeBrowsing";
  override headerText = "Safe Browsing";
  override model = this.draftOf(lanSettingsModel);
  /** The back arrow stays beside Save, and asks before it discards. */
  override isEditable = false;
  #bannerTimer: ReturnType<typeof setTimeout> | undefined;

  /**
   * The switch goes by the context and not by the checkbox: from "off" it picks the default
   * filter, and from whichever filter is chosen it goes to "off".
   */
  override events = {
    "change #safeBrowsing": () => chooseService(context.current === "off" ? this.#defaultService : "off"),
    "tap .signUp": () => this.#openOpenDNSHome(settings.openDNSHome.signUp),
    "tap .dashboard": () => this.#openOpenDNSHome(settings.openDNSHome.dashboard),
  };

  /**
   * Compares values, so going from "off" to a filter and back to "off" leaves nothing to save.
   */
  override get hasEdits(): boolean {
    return context.current !== context.original;
  }

  /**
   * Fortinet needs both a router that has it and a connection other than PPPoE; otherwise OpenDNS
   * is used.
   */
  get #defaultService(): DnsFilter {
    return context.hasFortinet && !this.sandbox.connectivity.isPPPOE() ? "fortinet" : "openDNS";
  }

  /**
   * Coming from the local network page, a filter is already chosen at the first drawing. The
   * update goes first, because the test for "off" must see the model that was handed over.
   */
  override beforeRender(): void {
    if (!this.options.fromNetworkSettings) return;
    this.#updateMachine();
    if (context.current === "off") chooseService(this.#defaultService);
  }

  /** Also after a screen that covered this one: others use the machine too. */
  override afterOpen(): void {
    this.#updateMachine();
  }

  override listen(): void {
    this.listenTo(globalEvent, "safeBrowsingTransition", () => this.refresh());
  }

  override finishOpen(): void {
    if (this.options.fromNetworkSettings) this.setBackButton(() => this.#handBack());
  }

  /**
   * A banner's timer must not fire on a page that is closed.
   */
  override afterClose(): void {
    clearTimeout(this.#bannerTimer);
  }

  protected override async read(): Promise<void> {
    if (this.options.fromNetworkSettings) return;
    // Without this the read could be answered from the cache, and a change made elsewhere would
    // not show.
    lanSettingsModel.deleteCache();
    await super.read();
    // The page may have been closed during the read; it must not then overwrite the state of a
    // machine that others use.
    if (this.isOpen) this.#updateMachine();
  }

  #updateMachine(): void {
    // An update during a save would replace the very choice that is being saved.
    if (!this.isSaving) safeBrowsingMachine.send("UPDATE", this.options.fromNetworkSettings ?? this.model);
  }

  override headerAction() {
    return html`<button class="save" ?disabled=${!this.isEditing}>${t("Save")}</button>`;
  }

  /**
   * The browser flips the checkbox on a tap by itself, so live compares with the real element and
   * not with the value last drawn. The list of filters appears only where Fortinet is the default;
   * elsewhere the switch alone stands for OpenDNS.
   */
  override content() {
    const isOn = context.current !== "off";
    return html`
      <div class="card">
        ${row({
          title: html`${t("Safe Browsing")} <span class="tag">${t("Beta")}</span>`,
          control: html`<input id="safeBrowsing" class="switch" type="checkbox" role="switch" .checked=${live(isOn)} />`,
        })}
      </div>
      <p class="explanation">
        ${t("Protect your family and block pre-determined adult, illegal and malicious content with a single tap. Safe Browsing applies to all devices on your network.")}
      </p>
      ${isOn && this.#defaultService === "fortinet" ? this.#services() : nothing}
    `;
  }

  #services() {
    const rows = filters
      .filter(({ service }) => isOffered(service))
      .map(({ service, title, subtitle }) => {
        // A tap on the selected row turns filtering off, unlike an ordinary radio button.
        const isSelected = service === context.current;
        const select = () => chooseService(isSelected ? "off" : service);
        return choice({ title: t(title), subtitle: t(subtitle), isSelected, select });
      });
    return html`
      <div id="children" class="card" role="radiogroup" aria-label=${t("Safe Browsing")}>${rows}</div>
      ${isOffered("openDNSHome") ? openDNSHomeSteps() : nothing}
    `;
  }

  /**
   * Going to either OpenDNS page also selects the custom filter, which still has to be saved.
   */
  #openOpenDNSHome(address: string): void {
    linkToExternalWebsite(address);
    chooseService("openDNSHome");
  }

  /**
   * False means that nothing was saved here: the choice was handed back, a save is already
   * running, or the restart was declined. A running save is checked first, so a second tap opens
   * no second confirmation.
   */
  override async save(): Promise<boolean> {
    if (this.options.fromNetworkSettings) this.#handBack();
    else if (!this.isSaving && (await confirmWifiRestart())) return this.#saveService();
    return false;
  }

  async #saveService(): Promise<boolean> {
    const { title, subtext } = saveSpinners.localNetwork;
    this.#hideBanners();
    // Set before the spinner starts, since it holds off both updates of the machine and another
    // save until the result is in.
    this.isSaving = true;
    const result = await this.sandbox.uiInterface.during(
      { title: t(title), subtext: t(subtext) },
      saveService,
    );
    this.isSaving = false;
    this.refresh();
    // Being cut off is separate from the outcome: the router may have accepted the settings before
    // the connection went, so the page leads back and still shows a banner.
    if (result?.isCutOff) this.leadBack();
    // An unknown outcome stays on screen until the next save, while the other messages disappear
    // after bannerTime.
    if (result?.outcome === "unknown") this.showFailure(result.message);
    else {
      if (result?.outcome === "refused") this.showFailMsg(t("Settings failed to save. Please try again."));
      else this.showConfirmationMsg(t("Settings saved"));
      this.#bannerTimer = setTimeout(() => this.#hideBanners(), bannerTime);
    }
    // Judged by whether an edit remains, so a refused choice that has been reset counts as settled
    // too.
    return !this.hasEdits;
  }

  /**
   * Stops the timer as well, or one from an earlier save would take away the next banner too soon.
   */
  #hideBanners(): void {
    clearTimeout(this.#bannerTimer);
    this.showFailure("");
    this.hideConfirmationMsg();
  }

  /**
   * A choice of "off" is written to the model as automatic DNS before going back, so that the
   * local network page finds it there.
   */
  #handBack(): void {
    if (context.current === "off") context.model.setDns(dnsModes.auto);
    this.sandbox.history.back("vantrel_local_network_settings");
  }

  /**
   * With the local network page behind it, leaving discards nothing and needs no question: the
   * choice travels back with the model.
   */
  override leaveWithEdits(): void {
    if (this.options.fromNetworkSettings) {
      this.#handBack();
      return;
    }
    void new this.sandbox.dialog.Modal({
      title: t("You have unsaved changes on this page"),
      buttonLabels: { cancel: t("Go back"), confirm: t("Leave and discard changes") },
      nodesPopup: true,
      baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
      confirmCallback: () => {
        // Puts the shared machine back first; otherwise the discarded choice would outlive the
        // page and still count as an edit.
        chooseService(context.original);
        navigate("vantrel_homescreen");
      },
    }).open();
  }
}

/**
 * The class names signUp and dashboard tie these buttons to the page's events, and dashboard sits
 * inside a translated sentence, so translations have to keep it.
 */
const openDNSHomeSteps = () => html`
  <div class="card padded">
    <p>${t("To use this feature:")}</p>
    <ol class="steps">
      <li><button class="signUp">${t("Create an account with OpenDNS")}</button></li>
      <li>${markup('Log in to the <button class="dashboard">OpenDNS dashboard</button> to add your network and customize settings')}</li>
    </ol>
  </div>
`;
