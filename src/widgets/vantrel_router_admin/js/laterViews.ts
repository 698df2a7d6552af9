import type { ViewList } from "../../../runtime/screens";
import { IpDetails } from "./settings/ipDetails";
import { PowerTableSettings } from "./settings/powerTableSettings";
import { RouterPassword } from "./settings/routerPassword";
import { ScheduledRestart } from "./settings/scheduledRestart";
import { TimeZoneSettings } from "./settings/timeZoneSettings";
import { ChooseRegion } from "./support/chooseRegion";
import { CloudError } from "./support/cloudError";
import { Diagnostics } from "./support/diagnostics";
import { ReportPage } from "./support/report";
import { ReportPreview, ReportPreviewHelp } from "./support/reportPreview";
import { ReportTopics } from "./support/reportTopics";
import { SelectedCountry } from "./support/selectedCountry";

const page = { viewType: "internalPage" } as const;
const whitePage = { ...page, colorStyle: "dark", cutoutBackground: "none" } as const;

/** The widget is preloaded at every start. These screens are seldom opened, and load with the first of them. */
const views: ViewList["views"] = {
  advanced: { View: IpDetails, ...page },
  routerPassword: { View: RouterPassword, ...page },
  scheduledRestart: { View: ScheduledRestart, ...page },
  diagnostics: { View: Diagnostics, ...page },
  report: { View: ReportPage, ...page },
  reportPreview: { View: ReportPreview, ...page },
  reportPreviewHelp: { View: ReportPreviewHelp, ...page },
  reportTopics: { View: ReportTopics, ...whitePage },
  cloudError: { View: CloudError, ...page },
  chooseRegion: { View: ChooseRegion, ...whitePage },
  selectedCountry: { View: SelectedCountry, ...whitePage },
  timeZoneSettings: { View: TimeZoneSettings, ...page, colorStyle: "dark" },
  powerTableSettings: { View: PowerTableSettings, ...page, screenId: "ADM_103" },
};

export default views;
