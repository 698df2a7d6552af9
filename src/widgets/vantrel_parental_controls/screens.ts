/*
 * Declares the widget's screen paths once, as a value, and adds their types to the app's shared
 * list of screens.
 */
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import { screen } from "../../runtime/screenPaths";

/** The screens from which a device's rule is opened */
export type ParentPath = "vantrel_parental_controls" | "vantrel_homescreen" | "vantrel_devicelist/detail";

/**
 * Only deviceHandle names a type of its own; both of its properties are optional, so neither a
 * device nor a parent is required.
 */
const screens = {
  vantrel_parental_controls: screen(),
  "vantrel_parental_controls/deviceList": screen(),
  "vantrel_parental_controls/scheduledPause": screen(),
  "vantrel_parental_controls/editSchedule": screen(),
  "vantrel_parental_controls/previousSchedules": screen(),
  "vantrel_parental_controls/adjacentSchedules": screen(),
  "vantrel_parental_controls/deviceHandle": screen<{ model?: DeviceModel; parentPath?: ParentPath }>(),
  "vantrel_parental_controls/editWebsites": screen(),
  "vantrel_parental_controls/selectOtherDeviceRules": screen(),
  "vantrel_parental_controls/setBastionFilters": screen(),
  "vantrel_parental_controls/bastionFilterBlockingIntro": screen(),
};

/**
 * An interface can extend a named type but not a `typeof` expression, hence this alias.
 */
type Declared = typeof screens;
/**
 * Merges with the interface in that module, so a path added to `screens` is known there without a
 * second entry.
 */
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
