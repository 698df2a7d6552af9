import type { SetQosRequest } from "../../corvex-lib/corvex-vrex/actions/qos";
import { screen } from "../../runtime/screenPaths";

export type RuleLists = Pick<SetQosRequest, "deviceRules" | "applicationRules">;

const screens = {
  vantrel_prioritization: screen<{ isComingFromDeviceList?: boolean }>(),
  "vantrel_prioritization/index": screen(),
  "vantrel_prioritization/videoCalls": screen(),
  "vantrel_prioritization/prioritizeDevices": screen<{
    /** Saves the rules, which it asks for once the router's present ones are known. Gives the failure's message. */
    parentView: { saveDevices(rules: () => RuleLists): Promise<string> };
  }>(),
  "vantrel_prioritization/helpInfo": screen(),
  "vantrel_prioritization/manualSpeedTest": screen(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
