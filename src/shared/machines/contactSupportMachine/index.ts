/*
 * Joins the table, an empty context and the screens into one machine.
 */
import { subMachine } from "../subMachine";
import { table } from "./table";
import { views } from "./views";

export const contactSupportMachine = subMachine(table, { context: {} }, views);
