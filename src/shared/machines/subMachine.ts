/*
 * Registers a machine's views under its table's id, creates its handle and passes the transitions
 * it follows on to `globalEvent`. `NoInfer` lets the table alone settle the context, state and
 * event types, so a view for a state the table lacks is a type error instead of widening `State`.
 */
import { globalEvent } from "../../runtime/globalEvent";
import {
  type MachineHandle,
  type MachineParts,
  type MachineTable,
  machineHandle,
} from "../../runtime/machine";
import { addViews, type TransitionChannel, type Views } from "./machineViewManager";

/** Starts a machine of setup, which announces its transitions on `channel` and is shown by its `views`. */
export function subMachine<
  Context extends object,
  State extends string,
  Event extends string,
  Action extends string,
  Guard extends string,
  Request extends string,
>(
  table: MachineTable<Context, State, Event, Action, Guard, Request>,
  parts: MachineParts<NoInfer<Context>, NoInfer<Event>, Action, Guard, Request>,
  views: Views<NoInfer<Context>, NoInfer<State>>,
  channel: TransitionChannel = "setupTransition",
): MachineHandle<Context, Event> {
  addViews(table.id, views);
  const machine = machineHandle(table, parts);
  machine.follow((transition) => globalEvent.emit(channel, transition));
  return machine;
}
