import { services } from "../../../extensions/errorHandler/neighbours";
import { getLocalTime } from "../../../extensions/models/localeModel";
import { timeZoneModel } from "../../../extensions/models/routerAdminModel";
import { navigate } from "../../../runtime/navigate";
import { shown } from "../../../runtime/screens";
import { updateTimeZonePopup } from "../../../shared/timeZone/conflictPopup";
import { checkRouterTimeOffset } from "../../../shared/timeZone/routerTime";
import { startDraft } from "./schedules/draft";

/** Opens the editor for a new schedule. Schedules run on the router's clock, so one that is off is questioned first. */
export function goToCreateSchedule(): void {
  const backButtonPath = shown.path;
  startDraft(backButtonPath);
  const openEditor = () => navigate("vantrel_monitoring/scheduleEdit");
  if (!checkRouterTimeOffset(getLocalTime.get("currentTime") ?? "", timeZoneModel.get("timeZoneID"))) {
    openEditor();
    return;
  }
  updateTimeZonePopup({
    onConfirm(timezoneChanged) {
      services().unsavedChanges = { timezoneChanged };
      openEditor();
    },
    onPickTimeZone: () =>
      navigate("vantrel_router_admin/timeZoneSettings", { previousPage: "timeZonePopup", backButtonPath }),
  });
}
