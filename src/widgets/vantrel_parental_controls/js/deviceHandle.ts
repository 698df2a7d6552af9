/*
 * Shows whether one device is paused, and lets the user pause or resume it, reach its schedules
 * and filters, or remove it. The device is kept in the session shared with the neighbouring
 * screens, so a return without options finds the same one. Opening starts a watch on the router's
 * clock, reads settings and devices, and repairs the rule if needed. Edits are functions on a
 * rule, which the save methods of the base class carry out, and the drawing follows from the rule
 * and the main switch.
 */
import category from "icon:category";
import chevronRight from "icon:chevron_right";
import website from "icon:language";
import pause from "icon:pause";
import play from "icon:play_arrow";
import schedule from "icon:schedule";
import { html, nothing } from "lit-html";
import * as v from "valibot";
import { getUniqueWeekRanges } from "../../../corvex-lib/corvex-util/weekRanges";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import type { ParentalRuleModel } from "../../../extensions/models/parentalControls/rule";
import { parentalControlSettings } from "../../../extensions/models/parentalControls/settings";
import { hasNetworkSecurity } from "../../../extensions/models/parentalControls/support";
import { removeNodePopupTemplate } from "../../../extensions/ui/dialogs/removeNodePopupTemplate";
import { icon } from "../../../partials/icon";
import { row } from "../../../partials/row";
import { withLink } from "../../../partials/withLink";
import { navigate } from "../../../runtime/navigate";
import type { OptionsOf, ScreenPath } from "../../../runtime/screenPaths";
import { markupText, t } from "../../../runtime/text/translate";
import { drawingOf } from "../../../shared/deviceIcons";
import { areSettingsKnown, readSettings } from "../../../shared/parentalControls/read";
import { lacksRoom } from "../../../shared/parentalControls/rule";
import { checkScheduleRules, needsRepair, removeDevice } from "../../../shared/parentalControls/save";
import { goToCreateSchedule, isBackFromTimeZone } from "./newRange";
import { offMark } from "./offMark";
import { presetBadge, presetOf } from "./presetBadge";
import { isKinwell } from "./product";
import { ClockWatch } from "./routerClock";
import { pauseInternet, removeAllBlockedWebsites, resumeInternet } from "./ruleEdits";
import { RulePage } from "./rulePage";
import { session } from "./session";
import { isBlockedNow, isPaused, statusText } from "./status";

const path = "vantrel_parental_controls/deviceHandle";
/**
 * Storage key of the note that the introduction to categories can be skipped; read() writes it and
 * #goToBastionFilters() looks it up.
 */
const introSeen = "categoryBlockingIntroSeen";

/** One device's state, and the ways to change it. */
export class DeviceHandle extends RulePage<OptionsOf<typeof path>> {
  override viewName = "deviceHandle";
  override shouldReinitialize = "forward" as const;
  protected override parent: ScreenPath = "vantrel_parental_controls";
  override events = {
    "tap .blockAll": () => this.#setBlockAll(),
    "tap .schedulePause": () => this.#goToSchedulePause(),
    "tap .categories": () => this.#goToBastionFilters(),
    "tap .websites": () => navigate("vantrel_parental_controls/editWebsites"),
    "tap .removeDevice": () => this.#removeDevice(),
    "tap .removeWebsites": () => this.save(removeAllBlockedWebsites),
  };

  readonly #clock = new ClockWatch(() => this.update());
  /** What a pause or resume that is being saved will make of the rule */
  #expected: { device: DeviceModel; rule: ParentalRuleModel } | undefined;
  /**
   * Worked out in content() and applied in updateNow(), because the class and the colour lie
   * outside the drawn markup.
   */
  #isGrey = false;

  /**
   * Without a model in the options, both the session's device and the present parent are kept, as
   * when one of the deeper screens leads back here.
   */
  override beforeRender(): void {
    const { model, parentPath = "vantrel_parental_controls" } = this.options;
    if (!model) return;
    session.device = model;
    this.parent = parentPath;
  }

  override afterOpen(): void {
    // A tap soon after a back step counts as going back, which brings options but no new drawing.
    this.beforeRender();
    // The session outlives this screen, so values that an earlier visit to the schedule or filter
    // screens left in it are dropped.
    session.previousWanSchedule = undefined;
    session.filter = undefined;
    this.whenClosed(() => this.#clock.stop());
  }

  /**
   * Someone who was sent to set the time zone before making a schedule is taken on to that
   * schedule on return.
   */
  override afterTransition(): void {
    if (session.device && isBackFromTimeZone()) void goToCreateSchedule(this, path);
  }

  /**
   * A device that the router has forgotten is left like any other, so the user lands on the screen
   * they came from.
   */
  protected override leaveLostDevice(): void {
    this.backButtonCallback();
  }

  override updateNow(): void {
    super.updateNow();
    this.el.classList.toggle("paused", this.#isGrey);
    const colour = this.#isGrey ? "var(--parental-paused)" : "var(--parental)";
    // The parent element does not belong to this view, so its colour is touched only while this
    // screen is open.
    if (this.isOpen) this.el.parentElement?.style.setProperty("--safe-area", colour);
  }

  protected override async read(): Promise<void> {
    const { device } = session;
    if (!device) return;
    // The clock is not waited for: the settings can be shown before it is known, and its callback
    // draws again.
    void this.#clock.start();
    await Promise.all([readSettings(), deviceCollection.fetch()]);
    // The session may have moved on to another device during the read. What follows would then
    // note or repair something for the wrong one.
    if (!areSettingsKnown() || device !== session.device) return;
    // Whoever has a preset needs no introduction to them.
    if (presetOf(this.rule)) this.sandbox.storage.set(introSeen, { seen: true });
    if (needsRepair(device)) await this.sandbox.uiInterface.during("", () => checkScheduleRules(device));
  }

  override content() {
    // While a pause or resume is being saved, the outcome is drawn in advance, but only for the
    // device that was tapped. The main switch counts too: a blocked rule gives no grey screen
    // while parental controls are off.
    const rule = this.#expected?.device === this.device ? this.#expected.rule : this.rule;
    const isEnabled = parentalControlSettings.get("isParentalControlEnabled");
    this.#isGrey = isEnabled && isBlockedNow(rule);
    // A device for which there is no room has its controls disabled through the fieldset. The
    // remove button stands outside it and keeps working.
    const isFull = lacksRoom(this.device);
    return html`
      <div class="deviceTop">
        <span class="disc large">${icon(drawingOf(this.device.get("deviceIcon")))}</span>
        <div role="status">
          <p class="statusLine ${isEnabled ? "" : "off"}">${statusText(rule, "long")}</p>
          ${offMark()}
        </div>
        <p class="caption">${isKinwell() ? t("Kinwell") : t("PARENTAL CONTROLS")}</p>
      </div>
      ${isFull ? html`<p class="subline">${t("Maximum number of devices added")}</p>` : nothing}
      <fieldset class="group" ?disabled=${isFull}>
        <button class="button primary blockAll" ?disabled=${this.isSaving}>${icon(isPaused(rule) ? play : pause)} ${pauseLabel(rule)}</button>
        <div class="card">
          <button class="row schedulePause" ?disabled=${this.isSaving}>
            ${icon(schedule)}
            <span class="text"><span class="title">${t("Schedule a Pause")}</span></span>
            <span class="value">${scheduleBadge(rule)}</span>
            ${icon(chevronRight, { directed: true })}
          </button>
          ${hasNetworkSecurity() ? categoryRow(rule) : nothing}
          ${isKinwell() ? nothing : websitesRow(rule)}
        </div>
      </fieldset>
      ${isKinwell() ? discontinuedNotice(rule.get("blockedURLs").length) : nothing}
      <button class="button danger plain removeDevice">
        ${isKinwell() ? t("Remove from Kinwell") : t("Remove from parental controls")}
      </button>
    `;
  }

  async #setBlockAll(): Promise<void> {
    if (this.isSaving) return;
    const { device, rule } = this;
    // The direction is fixed from the rule as it is at the tap. The same edit then serves twice:
    // on this rule for the drawing, and in save() for the router.
    const edit = isPaused(rule) ? resumeInternet : pauseInternet;
    edit(rule);
    this.#expected = { device, rule };
    await this.save(edit, false);
    // From here the real rule is drawn again, so after a refused save the button returns to its
    // former label.
    this.#expected = undefined;
    this.update();
  }

  /**
   * With no schedule to list, the list is skipped and the user goes straight to making the first
   * one.
   */
  #goToSchedulePause(): void {
    if (this.rule.hasSchedules()) navigate("vantrel_parental_controls/scheduledPause");
    else void goToCreateSchedule(this, path);
  }

  async #goToBastionFilters(): Promise<void> {
    // Whatever value is stored counts as seen, and a failed read counts as not seen, so at worst
    // the introduction appears once more.
    const isSeen = await this.sandbox.storage.get(introSeen, v.unknown()).catch(() => false);
    if (!this.isOpen) return;
    navigate(
      isSeen
        ? "vantrel_parental_controls/setBastionFilters"
        : "vantrel_parental_controls/bastionFilterBlockingIntro",
    );
  }

  async #removeDevice(): Promise<void> {
    // The device is taken before the dialog opens, so what gets removed is the one that the user
    // was asked about.
    const { device } = this;
    if (this.isSaving) return;
    const isConfirmed = await this.sandbox.dialog.alert({
      baseTemplate: removeNodePopupTemplate,
      classes: { main: "removeDevicePopup" },
      nodesPopup: true,
      title: t("Remove device?"),
      message: t("Removing this device will delete all parental controls settings associated with it."),
      buttonLabels: { confirm: t("Remove"), cancel: t("Cancel") },
    });
    if (!isConfirmed) return;
    const isRemoved = await this.saveWith(
      () => removeDevice(device),
      t("Removing from parental controls..."),
    );
    // After a failed removal the user stays here. If the screen was left meanwhile, going back
    // would disturb the one now shown.
    if (isRemoved && this.isOpen) this.backButtonCallback();
  }
}

/**
 * The label promises a schedule only if one will run again: a schedule that is switched off, or
 * none at all, gives plain internet access.
 */
function pauseLabel(rule: ParentalRuleModel): string {
  if (!isPaused(rule)) return t("Pause Internet Access");
  return rule.hasSchedules() && !rule.isDisabledManually()
    ? t("Resume Schedule")
    : t("Resume Internet Access");
}

function scheduleBadge(rule: ParentalRuleModel): unknown {
  if (rule.isDisabledManually()) return t("Off");
  // A manual block without schedules is not counted, since its blocked week is no schedule of the
  // user's. Paused school nights still show 1, and a count of 0 shows nothing.
  const isCounted = rule.hasSchedules() || !rule.isManuallyBlocked();
  return (isCounted && getUniqueWeekRanges(rule.getActiveScheduleAttribute()).length) || nothing;
}

/**
 * Without a preset the subtitle and the value stay empty, and the row is just a way in.
 */
function categoryRow(rule: ParentalRuleModel) {
  const preset = presetOf(rule);
  return row({
    drawing: category,
    title: t("Block by Category"),
    subtitle: preset && t(preset.name),
    value: preset && presetBadge(rule),
    class: "categories",
    arrow: true,
  });
}

function websitesRow(rule: ParentalRuleModel) {
  return html`
    <button class="row websites">
      ${icon(website)}
      <span class="text"><span class="title">${t("Block Specific Websites")}</span></span>
      <span class="value">${rule.get("blockedURLs").length || nothing}</span>
      ${icon(chevronRight, { directed: true })}
    </button>
  `;
}

function discontinuedNotice(amount: number) {
  if (amount === 0) return nothing;
  // Singular and plural are separate whole sentences, so that each can be translated by itself.
  const count =
    amount > 1
      ? t("You have {amount} blocked websites on this device.", { amount })
      : t("You have {amount} blocked website on this device.", { amount });
  const advice = markupText("Try <b class='link goSafeBrowsing'>Safe Browsing</b> to manage content.");
  return html`
    <div class="card padded prose">
      <p><span class="errorMsg">${t("Block Specific Websites feature is discontinued.")}</span> ${count}</p>
      <button class="button removeWebsites">${t("Remove now")}</button>
      <p>${withLink(advice, () => navigate("vantrel_safe_browsing"))}</p>
    </div>
  `;
}
