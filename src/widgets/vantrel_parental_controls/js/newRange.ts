import type { PageBaseView } from "../../../extensions/views/pageBaseView";
import { navigate } from "../../../runtime/navigate";
import { shown } from "../../../runtime/screens";
import { settleTimeZone } from "../../../shared/timeZone/settleTimeZone";
import { session } from "./session";

type Opener = Pick<PageBaseView, "sandbox" | "isOpen">;
type OpenerPath = "vantrel_parental_controls/deviceHandle" | "vantrel_parental_controls/scheduledPause";

/** Opens the editor for a new range, once the router's time zone is settled. */
export function goToCreateSchedule(page: Opener, backButtonPath: OpenerPath): Promise<void> {
  session.edit = {};
  return settleTimeZone(page, {
    onConfirm: () => navigate("vantrel_parental_controls/editSchedule"),
    onPickTimeZone: () =>
      navigate("vantrel_router_admin/timeZoneSettings", { previousPage: "timeZonePopup", backButtonPath }),
  });
}

/** The user has left the time-zone screen without choosing one, and still wants the new range. */
export const isBackFromTimeZone = (): boolean => /timezonesettings/i.test(shown.last);
