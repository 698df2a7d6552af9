import type { MachineHandle } from "../../../runtime/machine";
import { subMachineGenerator } from "../subMachineGenerator";
import { noRetries, type SetupContext } from "./context";
import type { SetupEvent } from "./events";

export type SetupHandle = MachineHandle<SetupContext, SetupEvent>;

interface Run<Event> {
  /** What this run needs in the context */
  fields?: Partial<SetupContext>;
  start?: Event | "START";
  /** Runs when the context has come back, before the setup machine decides on the result. */
  afterwards?(): void;
}

/** Whether a sub-machine's run has failed in this way */
export const hasEndedIn =
  (state: string) =>
  ({ error }: SetupContext): boolean =>
    typeof error === "object" && error !== null && "state" in error && error.state === state;

/** Runs a sub-machine. Their contexts live on, so what an earlier run has left is overwritten first. */
export function run<Event extends string>(
  machine: SetupHandle,
  child: MachineHandle<object, Event | "START">,
  { fields, start, afterwards }: Run<NoInfer<Event>> = {},
): void {
  const { context } = machine;
  const leftovers = {
    error: undefined,
    commType: undefined,
    resumePoint: undefined,
    managedDevice: undefined,
  };
  Object.assign(context, noRetries, leftovers, fields);
  const send = (result: SetupEvent) => {
    afterwards?.();
    machine.send(result);
  };
  subMachineGenerator(child, { send }, context, start);
}
