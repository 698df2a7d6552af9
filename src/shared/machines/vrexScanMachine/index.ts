import { freshSetupContext } from "../setup/context";
import { subMachine } from "../subMachine";
import { parts } from "./parts";
import { table } from "./table";
import { views } from "./views";

/** Finds unconfigured nodes with the parent's Bluetooth radio. */
export const vrexScanMachine = subMachine(table, { ...parts, context: freshSetupContext() }, views);
