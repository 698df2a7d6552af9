import { getActiveView, getLastView, shown } from "../../runtime/screens";

/** A wizard has told the user to unplug the router: the lost connection that follows is no news. */
export const areAlertsHeld = (): boolean => {
  // The user comes back from the contact page to the wizard.
  const isCovered = shown.path === "vantrel_router_admin/chooseRegion";
  return (isCovered ? getLastView() : getActiveView())?.holds === "alerts";
};

export const areNotificationsHeld = (): boolean => getActiveView()?.holds !== undefined;
