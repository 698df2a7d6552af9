import type { AnyModel } from "../../extensions/models/vantrelCollection";
import { screen } from "../../runtime/screenPaths";

interface List {
  /** The rule that the editor has just saved, by its values, and the line to show under it */
  saved?: { key: string; message: string };
}

interface Editor {
  /** A copy of the rule, or a new one. Neither is in the list. */
  model: AnyModel;
  isNewModel: boolean;
}

const screens = {
  vantrel_port_settings: screen(),
  "vantrel_port_settings/singlePortForwardingView": screen<List>(),
  "vantrel_port_settings/portRangeForwardingView": screen<List>(),
  "vantrel_port_settings/portRangeTriggeringView": screen<List>(),
  "vantrel_port_settings/singlePortForwardingRuleView": screen<Editor>(),
  "vantrel_port_settings/portRangeForwardingRuleView": screen<Editor>(),
  "vantrel_port_settings/portRangeTriggeringRuleView": screen<Editor>(),
  "vantrel_port_settings/protocolView": screen<{ model: AnyModel }>(),
  "vantrel_port_settings/deviceListView": screen<{ model: AnyModel }>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
