import { getActiveView } from "../../runtime/screens";

/** A wizard has told the user to unplug the router: the lost connection that follows is no news. */
export const areAlertsHeld = (): boolean => getActiveView()?.holds === "alerts";

export const areNotificationsHeld = (): boolean => getActiveView()?.holds !== undefined;
