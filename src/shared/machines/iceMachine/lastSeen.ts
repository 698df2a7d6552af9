import * as v from "valibot";
import { oneOf } from "../../../runtime/schema";
import { local } from "../../../runtime/store";
import type { Device } from "./context";

const StoredDevice = v.partial(
  v.object({
    routerName: v.string(),
    modelNumber: v.string(),
    hardwareVersion: v.string(),
    serialNumber: v.string(),
    wanStatus: oneOf<NonNullable<Device["wanStatus"]>>(),
    connectionStatus: v.string(),
  }),
);

/** The router as the connection's state machine stored it last. Reading it does not load the machine. */
export const lastSeenRouter = (): Device | undefined => local.read("iceMachineConnectivity", StoredDevice);
