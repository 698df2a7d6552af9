import { addBackButtonCommand } from "../../../../runtime/backButton";
import { Emitter } from "../../../../runtime/emitter";
import type { MachineTransition } from "../../../../runtime/machine";
import { navigateUnchecked } from "../../../../runtime/navigate";
import { shown } from "../../../../runtime/screens";
import { freshSetupContext } from "../../../../shared/machines/setup/context";

/**
 * Opens a screen that expects a machine, with a record that answers its events from `routes`. Gives the emitter that
 * the screen shares with its machine.
 */
export function drive(view: string, routes: Record<string, () => unknown>, fields: object = {}): Emitter {
  const path = `vantrel_nodes_setup/${view}`;
  const state = { currentState: view, context: { ...freshSetupContext(), ...fields }, event: new Emitter() };
  const machine: MachineTransition = {
    ...state,
    id: "screenDriven",
    isEntered: true,
    service: {
      ...state,
      send: (event) => void routes[event]?.(),
      can: (event) => event in routes,
      guard: () => false,
      follow: () => () => {},
      stop() {},
    },
  };
  navigateUnchecked(path, { machine });
  addBackButtonCommand(
    "screenDriven",
    () => machine.service.send("BACK"),
    () => shown.path === path,
  );
  return state.event;
}
