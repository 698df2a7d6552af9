import type { CounterSummaryModel } from "../../extensions/models/networkSecurity";
import { screen } from "../../runtime/screenPaths";

const screens = {
  vantrel_network_security: screen(),
  "vantrel_network_security/networkSecuritySettings": screen(),
  "vantrel_network_security/networkThreatsDetails": screen<{ counter?: CounterSummaryModel }>(),
  "vantrel_network_security/maliciousWebsitesDetails": screen<{ counter?: CounterSummaryModel }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
