/*
 * Joins the permission table, parts and views into one sub-machine that reports on
 * `permissionTransition`.
 */
import { subMachine } from "../subMachine";
import { parts } from "./parts";
import { table } from "./table";
import { views } from "./views";

export const permissionsMachine = subMachine(table, { ...parts, context: {} }, views, "permissionTransition");
