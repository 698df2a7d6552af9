import { getLocalTime } from "../../extensions/models/localeModel";
import { timeZoneModel } from "../../extensions/models/routerAdminModel";
import type { PageBaseView } from "../../extensions/views/pageBaseView";
import { type ConflictCallbacks, updateTimeZonePopup } from "./conflictPopup";
import { checkRouterTimeOffset } from "./routerTime";

/**
 * Schedules run on the router's clock. If it and the phone's disagree, the user is asked about the zone first. The
 * clock is read anew, because the one in the model stands still. One that cannot be read is no obstacle.
 */
export async function settleTimeZone(
  page: Pick<PageBaseView, "sandbox" | "isOpen">,
  callbacks: ConflictCallbacks,
): Promise<void> {
  // On a journey the phone has another zone than the home.
  if (!page.sandbox.connectivity.isBehindRouter) return callbacks.onConfirm(false);
  const isRead = await page.sandbox.uiInterface.during("", () =>
    getLocalTime.reread().then(
      () => true,
      () => false,
    ),
  );
  if (!page.isOpen) return;
  if (isRead && checkRouterTimeOffset(getLocalTime.get("currentTime"), timeZoneModel.get("timeZoneID"))) {
    updateTimeZonePopup(callbacks);
  } else callbacks.onConfirm(false);
}
