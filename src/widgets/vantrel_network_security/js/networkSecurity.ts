import chevronRight from "icon:chevron_right";
import database from "icon:database";
import shieldOff from "icon:remove_moderator";
import settingsIcon from "icon:settings";
import shield from "icon:shield";
import shieldOn from "icon:verified_user";
import { html, nothing } from "lit-html";
import {
  type CounterSummaryModel,
  NetworkSecurityCounterSummaryModel,
  ThreatSignatureStatusModel,
} from "../../../extensions/models/networkSecurity";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { withLink } from "../../../partials/withLink";
import { navigate } from "../../../runtime/navigate";
import { sleep } from "../../../runtime/sleep";
import { markup, markupText, t } from "../../../runtime/text/translate";
import { readSettings } from "../../../shared/parentalControls/read";
import { getDisplayDate } from "./displayDate";
import { learnMore, needsAccount, openHelp, serverTrouble, spinner } from "./parts";

const settingsPath = "vantrel_network_security/networkSecuritySettings";
/** How long the spinner outlasts the cloud's answer, while the router's answers arrive. */
const settleTime = 2000;
/** A silent cloud takes a minute and a half to fail. The page can be used long before. */
const longestSpinner = 10_000;

/** What has been blocked in the last 30 days and in all. */
export class NetworkSecurity extends PageBaseView {
  override viewName = "networkSecurity";
  override shouldReinitialize = "always" as const;
  override events = {
    "tap .threats": () => this.navigate("vantrel_network_security/networkThreatsDetails", this.#logOptions),
    "tap .websites": () =>
      this.navigate("vantrel_network_security/maliciousWebsitesDetails", this.#logOptions),
  };
  override goToHelp = openHelp;
  /** None without an account: a sign-in with the router's password has no network id. */
  #counter: CounterSummaryModel | undefined;
  #hasFailed = false;

  get #logOptions() {
    return this.#counter ? { counter: this.#counter } : {};
  }

  /** Undefined until the router has said it */
  get #isOn(): boolean | undefined {
    return parentalControlSettings.isKnown
      ? parentalControlSettings.get("isThreatDetectionEnabled")
      : undefined;
  }

  override afterOpen(): void {
    this.populateView();
  }

  override listen(): void {
    this.listenTo(parentalControlSettings, "change", () => this.update());
    this.listenTo(parentalControlSettings, "sync", () => this.update());
    this.listenTo(ThreatSignatureStatusModel, "change", () => this.update());
  }

  populateView(): void {
    // The error handler reports a failure, and the last known state stays.
    readSettings({ isQuiet: false }).catch(() => {});
    void ThreatSignatureStatusModel.fetch();
    const { networkId } = this.sandbox.connectivity.getCredentials();
    this.#counter = networkId ? NetworkSecurityCounterSummaryModel({ networkId }) : undefined;
    this.#hasFailed = false;
    this.update();
    if (!this.#counter) return;

    const read = this.#read(this.#counter).then(() => sleep(settleTime));
    const left = new Promise<void>((resolve) => this.whenClosed(resolve));
    void this.sandbox.uiInterface.during(spinner(t("Please wait")), () =>
      Promise.race([read, left, sleep(longestSpinner)]),
    );
  }

  async #read(counter: CounterSummaryModel): Promise<void> {
    await counter.fetch().catch(() => {
      if (counter === this.#counter) this.#hasFailed = true;
    });
    this.update();
  }

  override content() {
    const date = getDisplayDate(ThreatSignatureStatusModel.get("signatureDate"));
    return html`
      <div class="stack" data-splunk-event="Bastion: Network Security Dashboard">
        <h1 class="pageTitle">${markup("<span>Network Security</span> by Vantrel Bastion")}</h1>
        ${this.#isOn === false ? offNotice() : nothing} ${this.#counts()}
        <div class="card">${row({ title: t("Settings"), drawing: settingsIcon, view: settingsPath })}</div>
        ${learnMore()}
        ${date ? html`<p class="signature">${icon(database)} ${t("Bastion's Security Database is up to date as of {date}", { date })}</p>` : nothing}
      </div>
    `;
  }

  #counts() {
    if (!this.#counter) return needsAccount();
    if (!this.#counter.isKnown)
      return readState(this.#hasFailed && serverTrouble(), () => this.populateView());
    const { threats, websiteattacks, totalthreats, totalwebsiteattacks } = this.#counter.attributes;
    const total = totalthreats + totalwebsiteattacks;
    return html`
      ${this.#isOn && total === 0 ? zeroThreatsNotice() : nothing}
      <div class="card total ${this.#isOn ? "on" : ""}">
        <span class="disc large">${icon(this.#isOn ? shieldOn : this.#isOn === false ? shieldOff : shield)}</span>
        <span class="count">${total}</span>
        <span>${t("Total Threats Blocked")}</span>
      </div>
      <h2 class="sectionTitle">${t("Last 30 days")}</h2>
      <div class="counts">
        ${countTile("threats", threats, t("Network Threats Blocked"))}
        ${countTile("websites", websiteattacks, t("Malicious Websites Blocked"))}
      </div>
    `;
  }
}

const offNotice = () => html`
  <div class="securityNotice">
    <h2>${t("Network Security is OFF")}</h2>
    <p>${withLink(markupText("Turn it ON in Settings to keep your Wi-Fi and devices safe from malicious sites and uninvited users. <span>Go to Settings</span>"), () => navigate(settingsPath))}</p>
  </div>
`;

const zeroThreatsNotice = () => html`
  <div class="securityNotice good">
    ${icon(shieldOn)}
    <p>${markup("<b>Bastions up!</b> No one's tried any funny business yet.")}</p>
  </div>
`;

/** What the usage reports call each tile and its count */
const tracking = {
  threats: { action: "ViewNetworkThreatsDetails", id: "networkThreatsCount" },
  websites: { action: "ViewMaliciousWebsitesDetails", id: "maliciousWebsitesCount" },
};

function countTile(kind: keyof typeof tracking, count: number, title: string) {
  const { action, id } = tracking[kind];
  return html`
    <button class="card ${kind}" data-splunk="sendEvent" data-splunk-action=${action} data-splunk-scrape-ids=${id}>
      <span class="count" id=${id}>${count}</span>
      <span class="name hyphenated">${title}</span>
      <span class="details">${t("Details")} ${icon(chevronRight, { directed: true })}</span>
    </button>
  `;
}
