import type { Views } from "../machineViewManager";
import type { SetupContext } from "../setup/context";
import type { State } from "./table";

export const views: Views<SetupContext, State> = {
  requestLocationMessage: { screen: "grantPermissions" },
  requestLocation: { screen: "grantPermissions" },
  showLocationDisable: { screen: "grantPermissions" },
  waitForUser: { screen: "permissionsWaitForUser" },
  privacyPledge: { screen: "privacyPledgeWelcome" },
};
