import * as v from "valibot";
import { type Infer, oneOf } from "../../../../runtime/schema";
import { type ActionsOf, read, takes, write } from "../../family";
import { started } from "./bluetooth";

export const SlaveSetupStatus = v.object({
  slaveSetupState: oneOf<"Idle" | "Onboarding" | "ConnectivityOptimization" | "BackhaulPerformance">(),
  slaveSetupProgress: oneOf<"NotStarted" | "Running" | "Success" | "Failed">(),
  /** After a failure of the setup access point */
  slaveSetupLastError: v.optional(v.string()),
});
export type SlaveSetupStatus = Infer<typeof SlaveSetupStatus>;

type Result = { requestId?: string | undefined };

/** The join of a child: the parent runs the server, the new node the client. */
export const actions = {
  /** `setupAP` is a secret: it lets a node onto the parent's setup access point. */
  "/nodes/plyvo/GetSetupAP": read({ setupAP: v.string() }),
  /** `deviceID` with the service `Plyvo3` */
  "/nodes/plyvo/StartPlyvoServer": write<{ pin: string; deviceID?: string }>(),

  "/nodes/plyvo/GetPlyvoPIN": read({ pin: v.string() }),
  "/nodes/plyvo/StartPlyvoClient": write<{ setupAP: string }>(),
  /** The node itself is asked without `deviceID`, its parent with it. */
  "/nodes/plyvo/GetSlaveSetupStatus": takes<{ deviceID?: string }>().gives(SlaveSetupStatus),

  "/nodes/plyvo/BTRequestGetPlyvoPIN": read(started),
  "/nodes/plyvo/BTGetPlyvoPINResult": takes<Result>().gives({ pin: v.string() }),
  "/nodes/plyvo/BTRequestStartPlyvoClient": takes<{ setupAP: string }>().gives(started),
  "/nodes/plyvo/BTGetStartPlyvoClientResult": write<Result>(),
};

declare module "../../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
