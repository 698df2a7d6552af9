import type { MachineHandle } from "../src/runtime/machine";
import type { SetupContext } from "../src/shared/machines/setup/context";
import type { App } from "./startApp";

/** Starts a sub-machine of setup as its parent would. `context` is the parent's, and holds the result afterwards. */
export async function runMachine<Event extends string>(
  app: App,
  machine: MachineHandle<object, Event | "START">,
  fields: Partial<SetupContext> = {},
) {
  const { freshSetupContext } = await import("../src/shared/machines/setup/context");
  const { subMachineGenerator } = await import("../src/shared/machines/subMachineGenerator");
  const context = { ...freshSetupContext(), ...fields };
  const startedAt = Date.now();
  const result = new Promise<string>((send) => subMachineGenerator(machine, { send }, context));
  return {
    context,
    /** Lets time pass until the run is over, and gives the event that the parent gets. */
    end: () => app.finish(result, 900),
    reaches: (state: string) => app.until(() => machine.currentState === state, 900),
    seconds: () => Math.round((Date.now() - startedAt) / 1000),
  };
}

/** What the router or node was sent with each request of an action, secrets masked. */
export const requestsOf = ({ world }: App, action: string): unknown[] =>
  world.log.entries.filter(({ what }) => what === action).map(({ detail }) => detail ?? {});

/** The usage reports of setup, by the end of their names. */
export const funnelOf = ({ world }: App): string[] =>
  world.log.entries.flatMap(
    ({ to, what }) => (to === "reports" && what.match(/^Nimbra Setup: \w+: (.*)/)?.[1]) || [],
  );
