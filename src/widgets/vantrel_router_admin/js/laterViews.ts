import type { ViewList } from "../../../runtime/screens";
import { PowerTableSettings } from "./settings/powerTableSettings";
import { TimeZoneSettings } from "./settings/timeZoneSettings";
import { ChooseRegion } from "./support/chooseRegion";
import { SelectedCountry } from "./support/selectedCountry";

const page = { viewType: "internalPage" } as const;
const whitePage = { ...page, colorStyle: "dark", cutoutBackground: "none" } as const;

/** The widget is preloaded at every start. These screens are seldom opened, and load with the first of them. */
const views: ViewList["views"] = {
  chooseRegion: { View: ChooseRegion, ...whitePage },
  selectedCountry: { View: SelectedCountry, ...whitePage },
  timeZoneSettings: { View: TimeZoneSettings, ...page, colorStyle: "dark" },
  powerTableSettings: { View: PowerTableSettings, ...page, screenId: "ADM_103" },
};

export default views;
