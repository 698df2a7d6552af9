/*
 * Lets the user pick an age preset for one device and change what it blocks. The choice lives in a
 * `FilterDraft` held by `session.filter`, made from the device's rule when first needed. Cards,
 * rows and switches change the draft and then call `update`, which draws the screen from it again.
 * Save writes the draft to the rule, and on success stores the list on the phone and goes back. A
 * draft without edits gives way to newer settings from the router.
 */
import rating from "icon:verified";
import { html } from "lit-html";
import { parentalControlSettings } from "../../../../extensions/models/parentalControls/settings";
import { hasNetworkSecurity3 } from "../../../../extensions/models/parentalControls/support";
import { announceEditing } from "../../../../extensions/ui/forms/editingBar";
import { HeaderShrink } from "../../../../extensions/ui/headerShrink";
import { carousel } from "../../../../extensions/ui/sliding/carousel";
import { icon } from "../../../../partials/icon";
import { globalEvent } from "../../../../runtime/globalEvent";
import { isEqual } from "../../../../runtime/paths";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import { drawingOf } from "../../../../shared/deviceIcons";
import { areSettingsKnown } from "../../../../shared/parentalControls/read";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../../shared/sharedFunctions/webPages";
import { RulePage } from "../rulePage";
import { session } from "../session";
import { type Category, type CategoryGroup, categories } from "./categories";
import { FilterDraft } from "./filterDraft";
import { presetPicture } from "./pictures";
import { off, type Preset, presetsWith, type SpecialGroup, specialGroups } from "./presets";
import { groupBlock, type RowContext, specialRow } from "./rows";
import { getBlockListStored, updateBlockListStored } from "./storedLists";
import "../../../../extensions/ui/help.css";

/** Pixels that the presets keep while the list scrolls: 275 with the page's header. */
const scrollStop = 219;

/** An age preset for one device, and the categories that it blocks. */
export class SetBastionFilters extends RulePage {
  override viewName = "setBastionFilters";
  override events = { "tap .save": () => this.#save() };
  #shrink: HeaderShrink | undefined;
  /**
   * Holds the group and category objects themselves, so they have to be the same objects at every
   * drawing.
   */
  readonly #expanded = new Set<CategoryGroup | Category>();

  /**
   * One object for the life of the page, as guarded rows keep the handlers of an earlier drawing.
   * Its members are arrow functions because the rows pass some of them on without their object.
   */
  readonly #rows: RowContext = {
    blocks: (id) => this.#draft.blocks(id),
    setBlocked: (ids, isBlocked) => {
      this.#draft.setBlocked(ids, isBlocked);
      this.update();
    },
    isSupported,
    isExpanded: (item) => this.#expanded.has(item),
    toggleExpanded: (item) => {
      // `delete` gives false when the item was not there, so the item is added only if it was
      // closed.
      if (!this.#expanded.delete(item)) this.#expanded.add(item);
      this.update();
    },
  };

  /**
   * Reading this can create the draft and put it into the session, so even a look at it needs a
   * device and its rule.
   */
  get #draft(): FilterDraft {
    session.filter ??= this.#newDraft();
    return session.filter;
  }

  #newDraft(): FilterDraft {
    const { description, urlBlockedCategoryIDs } = this.rule.attributes;
    return new FilterDraft(
      description,
      urlBlockedCategoryIDs,
      getBlockListStored(this.device.get("macAddress")),
    );
  }

  /** A read may bring what another phone has chosen, also between drawing this screen ahead and opening it. */
  #renewDraft(): void {
    // Without a draft the getter will build a fresh one anyway, and with edits the user's choice
    // goes before what was read.
    if (!session.filter || session.filter.hasEdits) return;
    const latest = this.#newDraft();
    // Compares what the two drafts started from. If that is equal, the old one stays, together
    // with the changes it remembers for other presets.
    if (!isEqual(latest.saved, session.filter.saved)) session.filter = latest;
  }

  override afterOpen(): void {
    // The page can be opened again, and then starts with its groups closed.
    this.#expanded.clear();
    // With the first frame: sooner, it would force a layout.
    requestAnimationFrame(() => this.$(".content")?.scrollTo?.({ top: 0 }));
    // Paired with the call in `afterClose`; both are needed for the announcement to end with the
    // page.
    announceEditing(this, true);
    const unsupported = categories
      .flatMap((group) => group.categories)
      .filter((category) => !isSupported(category));
    if (unsupported.length > 0) {
      console.log(
        "Unsupported categories:",
        unsupported.map(({ categoryID, categoryName }) => `${categoryID} ${categoryName}`).join(", "),
      );
    }
  }

  override listen(): void {
    // Catches up with a read that finished before the listener below was in place.
    this.#renewDraft();
    this.listenTo(globalEvent, "parentalControls:update", () => this.#renewDraft());
  }

  override afterTransition(): void {
    // Needs the header in the page, and `??=` keeps a later transition from making a second one.
    if (this.$(".topHeader")) this.#shrink ??= new HeaderShrink(this, { scrollStop });
  }

  override afterClose(): void {
    announceEditing(this, false);
  }

  override goToHelp(): void {
    linkToExternalWebsite(getUrlForKbByArticle(settings.categoryBlockingArticle));
  }

  override headerAction() {
    // The draft is asked last, since asking may create it; until a device is chosen and its
    // settings are known, Save is disabled.
    const hasEdits = session.device && areSettingsKnown() && this.#draft.hasEdits;
    return html`<button class="save" ?disabled=${!hasEdits}>${t("Save")}</button>`;
  }

  override content() {
    const { filterName } = this.#draft;
    const presets = presetsWith(parentalControlSettings.get("predefinedFilters") ?? []);
    // A rule's description can be a name that is not among the presets. `findIndex` then gives -1,
    // which becomes slide 0.
    const index = Math.max(
      0,
      presets.findIndex((preset) => preset.filterName === filterName),
    );
    // A tap on the card already shown selects its preset again, which drops the changes made under
    // it unless it is the saved one.
    const card = (preset: Preset) => html`
      <button class="preset" @click=${() => this.#select(preset)}>
        ${presetPicture(preset.filterName)} <b>${t(preset.filterName)}</b> <span>${t(preset.description)}</span>
      </button>
    `;
    // The carousel reports a slide's index, so slides and `presets` must keep the same order.
    const onSelect = (chosen: number) => this.#select(presets[chosen] as Preset);
    const offText = t(
      "Swipe or tap the arrow to choose an age-appropriate preset to block content from the internet.",
    );
    return html`
      <div class="topHeader" data-shown=${presets[index]?.filterName}>
        <div class="iconContent">${icon(drawingOf(this.device.get("deviceIcon")))}</div>
        ${carousel({ label: t("Block by Category"), slides: presets.map(card), index, onSelect })}
        <h2>${t("Block by Category")}</h2>
      </div>
      ${filterName === off ? html`<p class="empty">${offText}</p>` : this.#groups()}
      <button class="helpContain">${icon(rating)} ${t("Learn more about Block by Category")}</button>
    `;
  }

  /** From the third version of the service on, malicious websites have one switch for the whole network. */
  #groups() {
    // Only the row goes away. The malicious IDs remain in the draft and are saved with the preset.
    const special = specialGroups.filter(({ shortID }) => shortID !== "malicious" || !hasNetworkSecurity3());
    return html`
      <ul class="card">${categories.map((group) => groupBlock(group, this.#rows))}</ul>
      <h2 class="sectionTitle">${t("Advanced Categories")}</h2>
      <ul class="card">
        ${special.map((group) => specialRow(group, this.#draft.blocks(group.blockedIDs[0]), () => this.#toggleSpecial(group)))}
      </ul>
    `;
  }

  #select(preset: Preset): void {
    this.#draft.select(preset);
    this.update();
  }

  async #toggleSpecial({ shortID, blockedIDs }: SpecialGroup): Promise<void> {
    const isBlocked = this.#draft.blocks(blockedIDs[0]);
    // Only allowing malicious sites asks first; blocking them, or changing untested sites, takes
    // effect at once. Without consent the draft is left as it was.
    if (isBlocked && shortID === "malicious" && !(await this.#showMaliciousAlert())) return;
    // Goes through `#rows` rather than straight to the draft, because that also redraws the
    // screen.
    this.#rows.setBlocked(blockedIDs, !isBlocked);
  }

  #showMaliciousAlert(): Promise<boolean> {
    return this.sandbox.dialog.alert({
      title: t("Allow Malicious Websites"),
      message: t(
        "Warning: This is not recommended. Allowing sites known for malicious activity greatly compromises your device's security.",
      ),
      buttonLabels: { confirm: t("Allow"), cancel: t("Cancel") },
      classes: { buttons: "danger" },
      nodesPopup: true,
    });
  }

  async #save(): Promise<void> {
    // Read before the wait, so that the list stored afterwards is the one that was sent, even if
    // the draft has changed meanwhile.
    const { filterName, urlBlockedCategoryIDs } = this.#draft;
    const macAddress = this.device.get("macAddress");
    const isSaved = await this.save((rule) => {
      // The preset's name is saved as the rule's description, from which `#newDraft` reads it
      // back. The list is copied, so the rule does not share the draft's array.
      rule.set({ description: filterName, urlBlockedCategoryIDs: [...urlBlockedCategoryIDs] });
      return filterName === off ? "off" : "add";
    });
    // After a failure the page stays open with its draft, and a second Save can send the same
    // choice.
    if (!isSaved) return;
    // "Off" is not stored, as it would overwrite the very list that should return after it.
    if (filterName !== off) updateBlockListStored(macAddress, { filterName, urlBlockedCategoryIDs });
    // The user may have left during the save, and going back then would leave another page.
    if (this.isOpen) this.backButtonCallback();
  }
}

/**
 * Without a list from the router no category is supported, and the groups have no rows.
 */
function isSupported({ categoryID }: Category): boolean {
  return (
    parentalControlSettings.get("supportedCategories")?.some((each) => each.categoryID === categoryID) ??
    false
  );
}
