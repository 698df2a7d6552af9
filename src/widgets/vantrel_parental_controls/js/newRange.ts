import { getLocalTime } from "../../../extensions/models/localeModel";
import { timeZoneModel } from "../../../extensions/models/routerAdminModel";
import type { PageBaseView } from "../../../extensions/views/pageBaseView";
import { navigate } from "../../../runtime/navigate";
import { shown } from "../../../runtime/screens";
import { updateTimeZonePopup } from "../../../shared/timeZone/conflictPopup";
import { checkRouterTimeOffset } from "../../../shared/timeZone/routerTime";
import { readRouterClock } from "./routerClock";
import { session } from "./session";

type Opener = Pick<PageBaseView, "sandbox" | "isOpen">;
type OpenerPath = "vantrel_parental_controls/deviceHandle" | "vantrel_parental_controls/scheduledPause";

/** Opens the editor for a new range. If the router's clock and the phone's disagree, it asks about the zone first. */
export async function goToCreateSchedule(page: Opener, backButtonPath: OpenerPath): Promise<void> {
  session.edit = {};
  const isRead = await page.sandbox.uiInterface.during("", () =>
    readRouterClock().then(
      () => true,
      () => false,
    ),
  );
  if (!page.isOpen) return;
  const openEditor = () => navigate("vantrel_parental_controls/editSchedule");
  if (!isRead || !checkRouterTimeOffset(getLocalTime.get("currentTime"), timeZoneModel.get("timeZoneID"))) {
    return openEditor();
  }
  updateTimeZonePopup({
    onConfirm: openEditor,
    onPickTimeZone: () =>
      navigate("vantrel_router_admin/timeZoneSettings", { previousPage: "timeZonePopup", backButtonPath }),
  });
}

/** The user has left the time-zone screen without choosing one, and still wants the new range. */
export const isBackFromTimeZone = (): boolean => /timezonesettings/i.test(shown.last);
