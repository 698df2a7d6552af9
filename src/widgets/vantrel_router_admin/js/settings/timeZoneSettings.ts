/*
 * Lets the user choose the router's time zone and its daylight saving switch on a draft of
 * timeZoneModel. A pick in the list goes through #pick, which changes both values, and the
 * inherited save ends in afterSave. From there the user goes back to the calling screen after a
 * short pause or, when the conflict popup led here, on to the schedule editor of the widget they
 * came from.
 */
import { html } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { getLocalTime } from "../../../../extensions/models/localeModel";
import { timeZoneModel } from "../../../../extensions/models/routerAdminModel";
import type { SaveResult } from "../../../../extensions/saving/runSave";
import { ListBuilder, type ListItem } from "../../../../extensions/ui/forms/listBuilder";
import { SettingsPage } from "../../../../extensions/views/settingsPage";
import { row } from "../../../../partials/row";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigateUnchecked } from "../../../../runtime/navigate";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { shown } from "../../../../runtime/screens";
import { local } from "../../../../runtime/store";
import { t, text } from "../../../../runtime/text/translate";
import { getGMTStr, getRegionStr } from "../../../../shared/timeZone/regions";
import { rememberTimeZoneChoice } from "../../../../shared/timeZone/routerTime";

declare module "../../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Something was changed that may have restarted motion sensing. */
    fetchMotionRunningStatus: [];
  }
}

/**
 * In milliseconds.
 */
const returnPause = 500;

/** The editor that the user was about to open, by the widget in which the conflict popup was shown */
const scheduleEditors: Readonly<Record<string, string>> = {
  vantrel_parental_controls: "vantrel_parental_controls/editSchedule",
  vantrel_monitoring: "vantrel_monitoring/scheduleEdit",
};

/** The router's time zone. Schedule editors come here too, and get the user back afterwards. */
export class TimeZoneSettings extends SettingsPage<
  typeof timeZoneModel,
  OptionsOf<"vantrel_router_admin/timeZoneSettings">
> {
  override viewName = "timeZoneSettings";
  override headerText = "Time Zone";
  override holdsPolling = true;
  override model = this.draftOf(timeZoneModel);
  override events = {
    "change .switch": () => this.model.set("autoAdjustForDST", !this.model.get("autoAdjustForDST")),
  };
  protected override confirmsSave = false;
  protected override saveSettings = { spinner: { title: text("Updating router time zone...") } };
  #list!: ListBuilder<typeof timeZoneModel>;

  override beforeRender(): void {
    this.sandbox.unsavedChanges = {};
    this.backButtonPath = this.options.backButtonPath;
    this.#list = new ListBuilder(this, {
      attr: "timeZoneID",
      customList: () => this.#zones(),
      setValue: (timeZoneID) => this.#pick(timeZoneID),
    });
  }

  override content() {
    const { observesDST } = this.model;
    return html`
      <div class="daylightSaving">
        <div class="card">
          ${row({
            title: t("Adjust for Daylight Saving Time"),
            class: observesDST ? "" : "unavailable",
            control: html`<input class="switch" type="checkbox" role="switch" .checked=${live(this.model.get("autoAdjustForDST"))} ?disabled=${!observesDST} />`,
          })}
        </div>
      </div>
      ${this.#list.build()}
    `;
  }

  override afterTransition(): void {
    // The list can be long, so the chosen zone is brought to the middle. The optional calls cover
    // a list without a checked row and an environment without scrollIntoView.
    this.$('[aria-checked="true"]')?.scrollIntoView?.({ block: "center", inline: "nearest" });
  }

  override cancel(): void {
    // A save under way can't be called back, so leaving now would suggest that the zone stayed as
    // it was.
    if (this.isSaving) return;
    super.cancel();
    this.#returnSoon();
  }

  protected override afterSave({ outcome }: SaveResult): void {
    // After a refusal the page stays open with the pick still in the draft, so the user can try
    // again or cancel.
    if (outcome !== "saved") return;
    this.sandbox.unsavedChanges = { timezoneChanged: true };
    // The zone is already saved at this point, so a failed reread of the local time must not count
    // as an error.
    getLocalTime.reread().catch(() => {});
    // Keeps the widget's name: "vantrel_monitoring/scheduleList" gives "vantrel_monitoring", which
    // finds "vantrel_monitoring/scheduleEdit" above.
    const [cameFrom = ""] = shown.last.split("/");
    if (this.options.previousPage === "timeZonePopup") {
      rememberTimeZoneChoice(this.model.get("timeZoneID"));
      const editor = scheduleEditors[cameFrom];
      // With replace, going back from the editor skips this page. A widget without an editor falls
      // through to the ordinary return.
      if (editor && this.isOpen) navigateUnchecked(editor, { replace: true });
      else this.#returnSoon();
      return;
    }
    this.#returnSoon();
    if (cameFrom === "vantrel_router_admin") globalEvent.emit("fetchMotionRunningStatus");
    local.set("motionSensingRestartedSource", "timeZoneSettings");
  }

  #zones(): ListItem[] {
    // The copy is needed because sort works in place and would reorder the model's own list.
    // Offsets ascend, so -600 comes before -420, and equal ones keep their order. A zone without a
    // region name is labelled by its description, or else by its ID.
    return [...this.model.get("supportedTimeZones")]
      .sort((one, other) => one.utcOffsetMinutes - other.utcOffsetMinutes)
      .map(({ timeZoneID, description = "" }) => ({
        value: timeZoneID,
        text: getRegionStr(timeZoneID) || description || timeZoneID,
        description: getGMTStr(description),
      }));
  }

  /**
   * The ID has to be set first, since observesDST then answers for the new zone. An earlier change
   * of the switch by hand is overwritten.
   */
  #pick(timeZoneID: string): void {
    this.model.set("timeZoneID", timeZoneID);
    this.model.set("autoAdjustForDST", this.model.observesDST);
  }

  #returnSoon(): void {
    const path = this.options.backButtonPath || "vantrel_router_admin";
    const timer = setTimeout(() => this.sandbox.history.back(path), returnPause);
    // If the page closes during the pause, a timer left running would send the user back from
    // whatever screen is open by then.
    this.whenClosed(() => clearTimeout(timer));
  }
}
