/*
 * Builds the update machine from its table, parts and views, and starts it with a fresh setup
 * context.
 */
import { freshSetupContext } from "../setup/context";
import { subMachine } from "../subMachine";
import { parts } from "./parts";
import { table } from "./table";
import { views } from "./views";

export const firmwareUpdateMachine = subMachine(
  table,
  { ...parts, context: freshSetupContext() },
  views,
  "firmwareUpdateTransition",
);
