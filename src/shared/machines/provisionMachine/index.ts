import { subMachine } from "../subMachine";
import { parts } from "./parts";
import { table } from "./table";

/** It has no screens: the user sees the one of the state that runs it. */
export const provisionMachine = subMachine(
  table,
  { ...parts, context: { device: {}, retries: 0, provisionRetries: 0, polledFor: 0 } },
  {},
);
