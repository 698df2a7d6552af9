import { reportFailure } from "../../runtime/failures";
import { sleep } from "../../runtime/sleep";
import type { SideEffect } from "./actions";
import type { ClientOptions, InterruptionHooks, RequestOptions } from "./contract";

/** The time limits of an interruption, in milliseconds. */
interface Patience {
  /** Delay before the first poll: right after its answer the router is still reachable. */
  firstLook: number;
  /** If the router is still reachable after this time, no interruption is coming. */
  begins: number;
  /** Timeout for the whole interruption */
  longest: number;
  /** The usual duration, from which the progress is estimated */
  usual: number;
}

const restart: Patience = { firstLook: 4000, begins: 60_000, longest: 300_000, usual: 120_000 };
const pause = 1500;
/** What takes longer is a phone that was asleep: it has not watched, and needs a moment to get back to the Wi-Fi. */
const longestLook = 20_000;

const isOnly = (expected: SideEffect, sideEffects: readonly SideEffect[]): boolean =>
  sideEffects.every((sideEffect) => sideEffect === expected);

export const isWanOnly = (sideEffects: readonly SideEffect[]): boolean =>
  isOnly("WANInterruption", sideEffects);

/** A Wi-Fi restart does not affect a remote phone, and a WAN restart does not affect a local one. */
function patienceFor(
  sideEffects: readonly SideEffect[],
  options: ClientOptions,
  way: RequestOptions,
  isRemote: boolean,
): Patience {
  if (sideEffects.includes("DeviceRestart")) return restart;
  const firstLook = way.timeoutDelayWirelessCheck ?? 2000;
  const usual = 60_000;
  if (isWanOnly(sideEffects)) {
    const begins = options.timeoutDelayWANCheck;
    return { firstLook, begins, longest: begins + (isRemote ? 60_000 : 15_000), usual };
  }
  // A DHCP restart seldom disconnects the phone from the Wi-Fi.
  const isAddressesOnly = isOnly("DHCPRestart", sideEffects);
  const begins = isAddressesOnly ? 3000 : isRemote ? 5000 : options.timeoutDelayWirelessCheck;
  return { firstLook, begins, longest: Math.max(begins, firstLook) + 60_000, usual };
}

/**
 * Announces an interruption and polls until it is over: the router went away and came back, or never went away.
 * Returns false if it did not come back.
 */
export async function waitOut(
  sideEffects: readonly SideEffect[],
  options: ClientOptions,
  way: RequestOptions,
  isRemote: boolean,
  isBack: (probe: RequestOptions) => Promise<boolean>,
): Promise<boolean> {
  const { firstLook, begins, longest, usual } = patienceFor(sideEffects, options, way, isRemote);
  const start = Date.now();
  let watched = 0;
  let wentAway = false;
  announce(way, options, "uiInterruptionStarted", sideEffects);
  try {
    for (let next = firstLook; ; next = pause) {
      const before = Date.now();
      // In short steps: a timer stands still while the phone sleeps.
      while (Date.now() < before + next) await sleep(Math.min(before + next - Date.now(), pause));
      // A silent gateway must not hold up the first polls. The later ones wait for a slow router.
      const back = await isBack({ timeout: Date.now() - start < begins ? 3000 : 8000 });
      const elapsed = Date.now() - start;
      watched += Math.min(Date.now() - before, next + longestLook);
      const isOver = back && (wentAway || elapsed >= begins);
      way.uiRebootProgress?.(isOver ? 100 : Math.min(99, (elapsed / usual) * 100));
      if (isOver || watched >= longest) return isOver;
      wentAway ||= !back;
    }
  } finally {
    announce(way, options, "uiInterruptionFinished");
  }
}

/** A hook that fails must not turn a finished save into a failed one. */
function announce(
  way: InterruptionHooks,
  options: InterruptionHooks,
  hook: keyof InterruptionHooks,
  sideEffects: readonly SideEffect[] = [],
): void {
  try {
    (way[hook] ?? options[hook])?.(sideEffects);
  } catch (error) {
    reportFailure(`${hook} failed`, error);
  }
}
