import type { MachineTransition } from "../../runtime/machine";
import { screen } from "../../runtime/screenPaths";
import type { IceMachineContext, IceMachineEvent } from "../../shared/machines/iceMachine/context";

interface Options {
  machine: MachineTransition<IceMachineContext, IceMachineEvent>;
}

const screens = {
  "vantrel_connectivity/deviceOffline": screen<Options>(),
  "vantrel_connectivity/errorNoData": screen<Options>(),
  "vantrel_connectivity/localNotBehindRouter": screen<Options>(),
  "vantrel_connectivity/offline": screen<Options>(),
  "vantrel_connectivity/offlineTroubleshooting": screen<Options>(),
  "vantrel_connectivity/retryConnection": screen(),
  "vantrel_connectivity/routerRestart": screen<Options>(),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
