/*
 * Gathers the parental control settings, the rules and two model classes into one group, shares it
 * under the registry key `parentalControls`, and exports the members for direct import.
 */
import { shareModels } from "../registry";
import { ParentalRuleModel } from "./rule";
import { ruleCollection } from "./rules";
import { parentalControlSettings } from "./settings";
import { WebsiteModel } from "./website";

const group = {
  parentalControlSettings,
  ParentalRuleModel,
  ruleCollection,
  WebsiteModel,
};

declare module "../registry" {
  interface SharedModels {
    parentalControls: typeof group;
  }
}

shareModels("parentalControls", group);

export { ParentalRuleModel, parentalControlSettings, ruleCollection, WebsiteModel };
