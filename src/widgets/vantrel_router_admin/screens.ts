/*
 * Lists the paths of this widget's screens together with the options that each accepts. The object
 * is exported for use at run time, while its type is merged into the app's Screens interface, so
 * one entry here serves both and the two can't drift apart.
 */
import type { DeviceModel } from "../../extensions/models/devicelist/deviceModel";
import type { NodeModel } from "../../extensions/models/devicelist/nodes";
import type { PageMachine } from "../../extensions/views/pageLife";
import { screen } from "../../runtime/screenPaths";
import type { SupportContext } from "../../shared/machines/contactSupportMachine/table";

const screens = {
  vantrel_router_admin: screen<{ isComingFromMotionManageDevices?: boolean }>(),
  "vantrel_router_admin/helpInfo": screen(),
  "vantrel_router_admin/nodes": screen(),
  "vantrel_router_admin/routerDetails": screen<{
    /**
     * The details screen has to cope with either model, while editNodeName takes a NodeModel only.
     */
    model: NodeModel | DeviceModel;
    isComingFromMotionManageDevices?: boolean;
  }>(),
  "vantrel_router_admin/signalStrengthOverview": screen(),
  "vantrel_router_admin/mloDescription": screen(),
  "vantrel_router_admin/nodeSettings": screen(),
  "vantrel_router_admin/nodeNames": screen(),
  "vantrel_router_admin/editNodeName": screen<{ model: NodeModel }>(),
  "vantrel_router_admin/nodeArrangement": screen(),
  "vantrel_router_admin/nodeLight": screen(),
  "vantrel_router_admin/nodeLightNew": screen(),
  "vantrel_router_admin/lightGuide": screen(),
  "vantrel_router_admin/advanced": screen(),
  "vantrel_router_admin/routerPassword": screen(),
  "vantrel_router_admin/scheduledRestart": screen(),
  "vantrel_router_admin/diagnostics": screen(),
  "vantrel_router_admin/reportPreview": screen(),
  "vantrel_router_admin/reportPreviewHelp": screen(),
  "vantrel_router_admin/cloudError": screen(),
  "vantrel_router_admin/report": screen<{ issueType?: string; requestId?: string }>(),
  "vantrel_router_admin/reportTopics": screen<{
    title: string;
    message?: string;
    requestId: string;
    /**
     * The value is the text to tap, such as "Hardware Issues", and optVal the key behind it, such
     * as "hardware".
     */
    selections: readonly { optVal: string; value: string }[];
  }>(),
  "vantrel_router_admin/chooseRegion": screen<{ machine?: PageMachine }>(),
  "vantrel_router_admin/selectedCountry": screen<{
    /**
     * Any string is accepted, so the page itself has to deal with a key that is no region.
     */
    selectedCountry?: string;
    /**
     * The page reads the country from the machine's context, so a bare PageMachine would not do
     * here.
     */
    machine?: PageMachine & { context: SupportContext };
  }>(),
  "vantrel_router_admin/timeZoneSettings": screen<{ previousPage?: "timeZonePopup" }>(),
  "vantrel_router_admin/powerTableSettings": screen<{ machine?: PageMachine }>(),
};

/**
 * An interface can't extend a typeof expression directly, so the type needs a name first.
 */
type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
