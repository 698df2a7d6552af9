/*
 * Gives the permission states their screens. Three of them share `grantPermissions`, so it stays
 * open while the request runs; the checking states have no row and leave the last screen standing.
 */
import type { Views } from "../machineViewManager";
import type { PermissionsContext } from "./parts";
import type { State } from "./table";

export const views: Views<PermissionsContext, State> = {
  requestLocationMessage: { screen: "grantPermissions" },
  requestLocation: { screen: "grantPermissions" },
  showLocationDisable: { screen: "grantPermissions" },
  waitForUser: { screen: "permissionsWaitForUser" },
  privacyPledge: { screen: "privacyPledgeWelcome" },
};
