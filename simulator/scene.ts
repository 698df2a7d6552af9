import type { Staged } from "./staging";
import type { World } from "./world";

/** Brings a world into a known state. `times`: how often the answers that fail in it do so */
export type Scene = (world: World, times: Staged["times"]) => void;

/** A scene in which an answer fails: once, or each time. */
export const fails =
  (action: string, staged: Staged): Scene =>
  ({ staging }, times) =>
    staging.add(action, { times, ...staged });

/** A scene in which the router offers other services. */
export const services =
  (changes: Record<string, boolean>): Scene =>
  ({ router }) => {
    for (const [service, on] of Object.entries(changes)) router.services.switch(service, on);
  };
