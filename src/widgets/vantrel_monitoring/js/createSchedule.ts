/*
 * Starts a draft for a new schedule, has the time zone settled, and then opens either the schedule
 * editor or the time zone settings, depending on which callback is run.
 */
import { services } from "../../../extensions/services";
import type { PageBaseView } from "../../../extensions/views/pageBaseView";
import { navigate } from "../../../runtime/navigate";
import { shown } from "../../../runtime/screens";
import { settleTimeZone } from "../../../shared/timeZone/settleTimeZone";
import { startDraft } from "./schedules/draft";

/** Opens the editor for a new schedule, once the router's time zone is settled. */
export function goToCreateSchedule(page: Pick<PageBaseView, "sandbox" | "isOpen">): Promise<void> {
  // Read before any navigation, which would change `shown.path`. The draft and the time zone page
  // get the same way back.
  const backButtonPath = shown.path;
  startDraft(backButtonPath);
  return settleTimeZone(page, {
    onConfirm(timezoneChanged) {
      // Set before navigating, so that the editor can find it when it opens.
      services().unsavedChanges = { timezoneChanged };
      navigate("vantrel_monitoring/scheduleEdit");
    },
    onPickTimeZone: () =>
      navigate("vantrel_router_admin/timeZoneSettings", { previousPage: "timeZonePopup", backButtonPath }),
  });
}
