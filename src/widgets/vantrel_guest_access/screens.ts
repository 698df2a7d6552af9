import type { sharedSettings } from "../../extensions/models/guestNetwork";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_guest_access: screen(),
  "vantrel_guest_access/guestsOptions": screen<{ model: typeof sharedSettings }>(),
  "vantrel_guest_access/helpInfo": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
