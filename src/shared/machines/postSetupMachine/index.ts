import { Lazy } from "../../../runtime/lazy";
import { local } from "../../../runtime/store";
import { setupKeys } from "../setup/keys";
import type { WaitingChild } from "./record";

export interface PostSetupContext {
  /** Children that have joined in the last setup, and are not in the device list yet */
  waitingChildren: WaitingChild[];
  /** How many nodes the mesh has with them */
  expectedRouterCount?: number | undefined;
  /** Of the parent that they have joined */
  serialNumber?: string | undefined;
  /** Nobody waits for them any longer. */
  hasGracePeriodExpired: boolean;
  /** When the waiting ends */
  deadline: number;
}

declare module "../../../runtime/globalEvent" {
  interface GlobalEvents {
    postSetupStarted: [];
    postSetupFinished: [];
    /** `postSetupMachine.context` has changed. */
    postSetupWaitingForChildren: [];
  }
}

const context: PostSetupContext = { waitingChildren: [], hasGracePeriodExpired: false, deadline: 0 };
const machine = new Lazy(async () => (await import("./machine")).startPostSetupMachine(context));

/** Follows the new children after a setup until the router lists them. Its table loads only after a setup. */
export const postSetupMachine = {
  context,
  send(event: "START"): void {
    if (local.get(setupKeys.postSetup) !== null) machine.run((handle) => handle.send(event));
  },
};
