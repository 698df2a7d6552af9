import type { MachineTransition } from "../../runtime/machine";
import { screen } from "../../runtime/screenPaths";

/** A machine opens these. The first script holds this file, so their common prefix is written once. */
const driven = [
  // line
  "connectModem",
] as const;

type Driven = Record<`vantrel_nodes_setup/${(typeof driven)[number]}`, { machine?: MachineTransition }>;

const screens = {
  ...(Object.fromEntries(driven.map((key) => [`vantrel_nodes_setup/${key}`, screen()])) as Driven),
};

type Declared = typeof screens;
declare module "../../runtime/screenPaths" {
  interface Screens extends Declared {}
}

export default screens;
