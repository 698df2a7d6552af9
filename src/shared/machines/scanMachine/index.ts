import { freshSetupContext } from "../setup/context";
import { subMachine } from "../subMachine";
import { parts } from "./parts";
import { table } from "./table";
import { views } from "./views";

/** Finds unconfigured nodes with the phone's own Bluetooth, and chooses the parent among them. */
export const scanMachine = subMachine(table, { ...parts, context: freshSetupContext() }, views);
