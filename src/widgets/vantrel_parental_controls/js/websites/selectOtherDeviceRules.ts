/*
 * Shows the sites of all rules with a checkbox each and saves the user's changes to the current
 * device's rule in one go. Only differences from that rule are kept in the map, so its size tells
 * whether there is anything to save. After a good save the added sites are left in `session` for
 * the page of blocked websites, which marks them.
 */
import close from "icon:close";
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { icon } from "../../../../partials/icon";
import { row } from "../../../../partials/row";
import { t } from "../../../../runtime/text/translate";
import { RulePage } from "../rulePage";
import { session } from "../session";
import { changeSites, getAllDeviceRules, maxSites, sorted, without } from "./sites";

/** Chooses the device's sites among those of all devices. */
export class SelectOtherDeviceRules extends RulePage {
  override viewName = "selectOtherDeviceRules";
  override headerText = "Blocked Websites";
  override shouldReinitialize = "forward" as const;
  override pageTransition = true;
  protected override parent = "vantrel_parental_controls/editWebsites" as const;
  override events = { "tap .save": () => this.#save() };
  /** The checkboxes that the user has changed, by site */
  readonly #chosen = new Map<string, boolean>();

  override beforeRender(): void {
    this.#chosen.clear();
  }

  override headerStart() {
    return html`<button class="backButton" aria-label=${t("Cancel")}>${icon(close)}</button>`;
  }

  override headerAction() {
    return html`<button class="save" ?disabled=${this.#chosen.size === 0}>${t("Save")}</button>`;
  }

  override content() {
    const own = this.rule.get("blockedURLs");
    const sites = getAllDeviceRules();
    // The choice comes first, even when it is false; with `||` a site that the user has unticked
    // would count as ticked again through the rule.
    const checked = sites.filter((site) => this.#chosen.get(site) ?? own.includes(site));
    // live() compares with the box as it is on the page, which a tap changes without a drawing. At
    // the limit only unticked boxes are disabled, so the user can still untick one to make room.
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
    const isBlocked = this.rule.get("blockedURLs").includes(site);
    const isWanted = !(this.#chosen.get(site) ?? isBlocked);
    // Ticking a box and unticking it again leaves no entry, and Save is disabled once more.
    if (isWanted === isBlocked) this.#chosen.delete(site);
    else this.#chosen.set(site, isWanted);
    this.update();
  }

  async #save(): Promise<void> {
    const changed = sorted(this.#chosen.keys());
    // Whatever changed but was not added is a removal. If a was blocked and the user unticks a and
    // ticks c, then a and c have changed, c is added and a is removed.
    const added = changed.filter((site) => this.#chosen.get(site));
    // If the user has left this page during the save, going back would leave whatever page is open
    // by then.
    if (!(await this.save(changeSites(added, without(changed, added)))) || !this.isOpen) return;
    session.pickedSites = added;
    this.backButtonCallback();
  }
}
