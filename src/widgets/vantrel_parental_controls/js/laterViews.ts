/*
 * Maps four screen names to their view classes and page options, and loads the style sheets for
 * filters and websites when it is imported. The two filter screens share one set of options and
 * the two website screens the other; the sets differ in the background of the cutout.
 */
import "../css/filter.css";
import "../css/websites.css";
import type { ViewList } from "../../../runtime/screens";
import { BastionFilterBlockingIntro } from "./filter/bastionFilterBlockingIntro";
import { SetBastionFilters } from "./filter/setBastionFilters";
import { EditWebsites } from "./websites/editWebsites";
import { SelectOtherDeviceRules } from "./websites/selectOtherDeviceRules";

const underCutout = { viewType: "internalPage", cutoutBackground: "none" } as const;
const purple = { viewType: "internalPage", cutoutBackground: "var(--parental)" } as const;

const views: ViewList["views"] = {
  setBastionFilters: { View: SetBastionFilters, ...underCutout },
  bastionFilterBlockingIntro: { View: BastionFilterBlockingIntro, ...underCutout },
  editWebsites: { View: EditWebsites, ...purple },
  selectOtherDeviceRules: { View: SelectOtherDeviceRules, ...purple },
};

export default views;
