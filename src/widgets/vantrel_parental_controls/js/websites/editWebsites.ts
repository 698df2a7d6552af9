/*
 * Lists the blocked sites of one device and lets the user add or remove them. Additions and
 * removals both hand an edit function to the inherited save(), after which #followRule() renews
 * the limits and redraws from the rule. The list itself is read from the rule at each drawing; the
 * private fields only decide which row is marked, asks its question or is hidden. The typed
 * address has a model of its own, so it survives a visit to the page for choosing other devices'
 * sites. That page hands its additions back through `session.pickedSites`.
 */
import check from "icon:check";
import copy from "icon:content_copy";
import trash from "icon:delete";
import { html, nothing } from "lit-html";
import { repeat } from "lit-html/directives/repeat.js";
import { trimBlockedDomain } from "../../../../corvex-lib/corvex-util/parentalControls";
import type { DeviceModel } from "../../../../extensions/models/devicelist/deviceModel";
import { parentalControlSettings } from "../../../../extensions/models/parentalControls/settings";
import { WebsiteModel } from "../../../../extensions/models/parentalControls/website";
import type { FormBuilder } from "../../../../extensions/ui/forms/formBuilder";
import { FormBuilderController } from "../../../../extensions/ui/forms/formBuilderController";
import { icon } from "../../../../partials/icon";
import { row } from "../../../../partials/row";
import { create } from "../../../../runtime/create";
import { t } from "../../../../runtime/text/translate";
import { drawingOf } from "../../../../shared/deviceIcons";
import { offMark } from "../offMark";
import { isKinwell } from "../product";
import { RulePage } from "../rulePage";
import { session } from "../session";
import { changeSites, getAllDeviceRules, maxSites, sorted, without } from "./sites";

/** The websites that are blocked for one device. Every change is saved at once. */
export class EditWebsites extends RulePage {
  override viewName = "editWebsites";
  declare formBuilder: FormBuilder<WebsiteModel>;
  readonly #website = create(WebsiteModel);
  readonly #forms = new FormBuilderController(this, {
    save: () => this.#saveWebsite(),
    cancel: () => this.#clearField(),
  });
  /** The device for which the address was typed */
  #typedFor: DeviceModel | undefined;
  /** What the last addition brought; it gets a check mark. */
  #newWebsites: readonly string[] = [];
  /** The site whose row shows Delete and Cancel */
  #confirming: string | undefined;
  /** The site whose row is gone while its removal is saved */
  #removing: string | undefined;

  override beforeRender(): void {
    this.#website.preserveState();
    this.formBuilder = this.#forms.of(this.#website, true) as FormBuilder as typeof this.formBuilder;
  }

  override afterOpen(): void {
    // Under the same condition content() leaves out the form, but the rows keep their trash
    // buttons.
    this.isEditable = !isKinwell();
    // The picked sites are taken over once and then cleared, so that a later opening does not mark
    // them again.
    this.#newWebsites = session.pickedSites ?? [];
    session.pickedSites = undefined;
    this.#confirming = undefined;
    // A half-typed address is kept on return to the same device, but must not turn up on the page
    // of another.
    if (this.#typedFor !== session.device) this.#clearField();
    this.#typedFor = session.device;
    if (session.device) this.#followRule();
  }

  override listen(): void {
    // Not in `events`, which would drop a tap on Delete within half a second of the tap on the trash button.
    const onTap = ({ target }: Event) => this.#onTap(target as Element);
    // Each opening makes a new function, which the browser would add beside the former one.
    // Without the removal on closing, one tap would be handled twice.
    this.el.addEventListener("click", onTap);
    this.whenClosed(() => this.el.removeEventListener("click", onTap));
  }

  override afterTransition(): void {
    // The page may have been left again before the transition ended.
    if (this.#website.get("url") === "" || !this.isOpen) return;
    this.formBuilder.showFormControls();
    this.formBuilder.validate();
  }

  override afterClose(): void {
    this.formBuilder.hideFormControls();
  }

  override content() {
    // repeat() below uses the site as its key, and keys must be unique; sorted() drops doubles.
    const sites = sorted(this.rule.get("blockedURLs")).filter((site) => site !== this.#removing);
    return html`
      <div class="websitesHead">
        ${icon(drawingOf(this.device.get("deviceIcon")))}
        <h2>${t("BLOCK SPECIFIC WEBSITES")}</h2>
        ${offMark()}
      </div>
      ${isKinwell() ? nothing : this.#form()}
      <ul class="card" ?hidden=${sites.length === 0}>${repeat(
        sites,
        (site) => site,
        (site) => this.#row(site),
      )}</ul>
    `;
  }

  #form() {
    const sites = this.rule.get("blockedURLs");
    const picker = {
      title: t("Choose from sites already entered"),
      drawing: copy,
      view: "vantrel_parental_controls/selectOtherDeviceRules",
    } as const;
    // At the limit a notice takes the place of the field. The row for choosing appears only if
    // some rule blocks a site that this device lacks: with a and b blocked anywhere and only a
    // here, b is left and the row is shown.
    return html`
      <p class="explanation">${t("Websites you enter will be blocked on this device.")}</p>
      <div class="card">
        ${sites.length >= maxSites() ? row({ title: t("Maximum number of sites added") }) : this.formBuilder.build(["url"])}
        ${without(getAllDeviceRules(), sites).length > 0 ? row(picker) : nothing}
      </div>
    `;
  }

  #row(site: string) {
    const isAsking = site === this.#confirming;
    const mark = this.#newWebsites.includes(site) ? icon(check, { label: t("Saved") }) : nothing;
    // The trash button stays in the row, so that it keeps the keyboard's focus.
    return html`
      <li data-site=${site}>
        <div class="row site">
          <span class="text">
            <span class="title"><bdi>${site}</bdi> ${mark}</span> <span class="subtitle">${t("Blocked")}</span>
          </span>
          <button class="iconButton trash" aria-label=${t("Remove {site}", { site })} aria-expanded=${isAsking}>${icon(trash)}</button>
          <span class="question" ?hidden=${!isAsking}>
            <button class="button danger delete">${t("Delete")}</button>
            <button class="button">${t("Cancel")}</button>
          </span>
        </div>
      </li>
    `;
  }

  /** A tap anywhere but on a trash button closes the open question. */
  #onTap(target: Element): void {
    const site = target.closest<HTMLElement>("[data-site]")?.dataset["site"];
    // A tap on another row's trash button moves the question there, and a second tap on the same
    // one leaves it open. A tap on Delete closes the question and then goes on to the removal.
    this.#confirming = target.closest(".trash") ? site : undefined;
    if (site !== undefined && target.closest(".delete")) void this.#removeWebsite(site);
    // #removeWebsite() has already set #removing by now, since it runs up to its first await at
    // once. This drawing therefore leaves the row out without waiting for the save.
    this.update();
  }

  /** What the address is checked against */
  #setLimits(): void {
    this.#website.set({
      currentSites: this.rule.get("blockedURLs"),
      maxRuleBlockedURLLength: parentalControlSettings.get("maxRuleBlockedURLLength"),
    });
  }

  #clearField(): void {
    this.#website.set("url", "");
    this.formBuilder.hideFormControls();
    this.formBuilder.clearValidation();
  }

  async #saveWebsite(): Promise<void> {
    const url = trimBlockedDomain(this.#website.get("url"));
    this.#website.set("url", url);
    // The rule may have changed since the page was opened, so the limits are renewed right before
    // the check.
    this.#setLimits();
    this.formBuilder.formValidation.lastSaveEventTimestamp = Date.now();
    // A truthy result means that there are errors; the address then stays in the field.
    if (this.formBuilder.validate()) return;
    this.hideKeyboard();
    // After a failed save the address stays in the field and gets no mark. After a good one the
    // mark is set before #followRule() redraws, so it appears together with the row.
    if (await this.save(changeSites([url], []))) {
      this.#newWebsites = [url];
      this.#clearField();
    }
    this.#followRule();
  }

  async #removeWebsite(site: string): Promise<void> {
    // #removing has room for one site, so a second Delete is dropped while a save is running.
    if (this.isSaving) return;
    this.#removing = site;
    // Differs from changeSites() in its result: this edit returns "remove" even if other sites are
    // left, where changeSites() would return "add".
    await this.save((rule) => {
      rule.setBlockedURLs(without(sorted(rule.get("blockedURLs")), [site]));
      return "remove";
    }, false);
    // Also reached when the save was refused. The rule then still holds the site, and the next
    // drawing brings its row back.
    this.#removing = undefined;
    this.#followRule();
    // The removal can make a refused address acceptable, for example when the typed site is the
    // one just removed, so the field is checked again.
    if (this.#website.get("url") !== "") this.formBuilder.validate();
  }

  #followRule(): void {
    this.#setLimits();
    // At the limit the field is not drawn, so a typed address and its messages must not linger
    // behind it.
    if (this.rule.get("blockedURLs").length >= maxSites()) this.#clearField();
    this.update();
  }
}
