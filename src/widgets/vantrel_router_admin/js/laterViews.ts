import type { ViewList } from "../../../runtime/screens";
import { Administration } from "./administration";
import { HelpInfo } from "./helpInfo";
import { LightGuide } from "./lights/lightGuide";
import { NodeLight } from "./lights/nodeLight";
import { NodeLightNew } from "./lights/nodeLightNew";
import { EditNodeName } from "./nodes/editNodeName";
import { MloDescription } from "./nodes/mloDescription";
import { NodeArrangement } from "./nodes/nodeArrangement";
import { NodeNames } from "./nodes/nodeNames";
import { NodeSettings } from "./nodes/nodeSettings";
import { NodeTree } from "./nodes/nodeTree";
import { RouterDetails } from "./nodes/routerDetails";
import { SignalStrengthOverview } from "./nodes/signalStrengthOverview";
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
  index: { View: Administration, viewType: "page" },
  helpInfo: { View: HelpInfo, ...page, screenId: "ADM_102" },
  nodes: { View: NodeTree, ...page },
  routerDetails: { View: RouterDetails, ...page, screenId: "routerDetails" },
  signalStrengthOverview: { View: SignalStrengthOverview, ...page },
  mloDescription: { View: MloDescription, ...page },
  nodeSettings: { View: NodeSettings, ...page },
  nodeNames: { View: NodeNames, ...page },
  editNodeName: { View: EditNodeName, ...page },
  nodeArrangement: { View: NodeArrangement, ...page },
  nodeLight: { View: NodeLight, ...page },
  nodeLightNew: { View: NodeLightNew, ...page },
  lightGuide: { View: LightGuide, ...page },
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
