import { shareModels } from "../registry";
import { ScheduleRangeModel, scheduleRangesCollection, templateRangesCollection } from "./ranges";
import { ParentalRuleModel } from "./rule";
import { disabledRuleCollection, ruleCollection } from "./rules";
import { parentalControlSettings } from "./settings";
import { WebsiteModel } from "./website";

const group = {
  parentalControlSettings,
  ParentalRuleModel,
  ruleCollection,
  disabledRuleCollection,
  WebsiteModel,
  ScheduleRangeModel,
  templateRangesCollection,
  scheduleRangesCollection,
};

declare module "../registry" {
  interface SharedModels {
    parentalControls: typeof group;
  }
}

shareModels("parentalControls", group);

export {
  disabledRuleCollection,
  ParentalRuleModel,
  parentalControlSettings,
  ruleCollection,
  ScheduleRangeModel,
  scheduleRangesCollection,
  templateRangesCollection,
  WebsiteModel,
};
