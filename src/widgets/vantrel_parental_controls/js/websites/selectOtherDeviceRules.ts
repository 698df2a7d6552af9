import close from "icon:close";
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { icon } from "../../../../partials/icon";
import { row } from "../../../../partials/row";
import { t } from "../../../../runtime/text/translate";
import { RulePage } from "../rulePage";
import { session } from "../session";
import { getAllDeviceRules, maxSites, sorted, without } from "./sites";

/** Chooses the device's sites among those of all devices. The websites screen saves the choice. */
export class SelectOtherDeviceRules extends RulePage {
  override viewName = "selectOtherDeviceRules";
  override headerText = "Blocked Websites";
  override restart = true;
  override eraseFromHistory = true;
  override pageTransition = true;
  protected override parent = "vantrel_parental_controls/editWebsites" as const;
  override events = { "tap .save": () => this.#handOver() };
  /** The sites whose checkbox differs from the device's rule */
  readonly #flipped = new Set<string>();

  override beforeRender(): void {
    this.#flipped.clear();
  }

  override headerStart() {
    return html`<button class="backButton" aria-label=${t("Cancel")}>${icon(close)}</button>`;
  }

  override headerAction() {
    return html`<button class="save" ?disabled=${this.#flipped.size === 0}>${t("Save")}</button>`;
  }

  override content() {
    const own = this.rule.get("blockedURLs");
    const sites = getAllDeviceRules();
    const checked = sites.filter((site) => own.includes(site) !== this.#flipped.has(site));
    const checkbox = (site: string) => html`
      <input
        type="checkbox"
        .checked=${live(checked.includes(site))}
        ?disabled=${checked.length >= maxSites() && !checked.includes(site)}
        @change=${() => this.#flip(site)}
      />
    `;
    return html`
      <h2 class="sectionTitle">${t("Select up to {maxBlockedURLs}", { maxBlockedURLs: maxSites() })}</h2>
      <div class="card">${sites.map((site) => row({ title: site, control: checkbox(site) }))}</div>
    `;
  }

  #flip(site: string): void {
    if (!this.#flipped.delete(site)) this.#flipped.add(site);
    this.update();
  }

  #handOver(): void {
    const flipped = sorted(this.#flipped);
    const added = without(flipped, this.rule.get("blockedURLs"));
    session.pickedSites = { added, removed: without(flipped, added) };
    this.backButtonCallback();
  }
}
