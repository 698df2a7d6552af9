import { freshSetupContext } from "../setup/context";
import { subMachine } from "../subMachine";
import { parts, stopResuming } from "./parts";
import { table } from "./table";
import { views } from "./views";

/** Joins one node to the mesh as a child. Its emitter tells each `childSetupStatus` (state, progress). */
export const setupChildMachine = subMachine(table, { ...parts, context: freshSetupContext() }, views);

setupChildMachine.event.on("isInsideSetup", stopResuming);
