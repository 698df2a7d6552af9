import { reportFailure } from "../../runtime/failures";
import type { SideEffect } from "./actions";
import type { ClientOptions, InterruptionHooks, RequestOptions } from "./contract";

/** How long the phone may be cut off, in milliseconds. */
interface Patience {
  /** Until the first look: right after its answer the router is still there. */
  firstLook: number;
  /** A router that never went away by then will not go any more. */
  begins: number;
  /** When to give it up */
  longest: number;
  /** How long it usually takes: the measure of its progress */
  usual: number;
}

const restart: Patience = { firstLook: 4000, begins: 60_000, longest: 300_000, usual: 120_000 };
const pause = 1500;

const isOnly = (expected: SideEffect, sideEffects: readonly SideEffect[]): boolean =>
  sideEffects.every((sideEffect) => sideEffect === expected);

export const isWanOnly = (sideEffects: readonly SideEffect[]): boolean =>
  isOnly("WANInterruption", sideEffects);

/** From afar the phone does not notice the router's Wi-Fi, nor at home its internet connection. */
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
  // New addresses for the devices seldom cost the phone its Wi-Fi.
  const isAddressesOnly = isOnly("DHCPRestart", sideEffects);
  const begins = isAddressesOnly ? 3000 : isRemote ? 5000 : options.timeoutDelayWirelessCheck;
  return { firstLook, begins, longest: Math.max(begins, firstLook) + 60_000, usual };
}

/**
 * Announces what an answer did to the connection and waits until it is over: the router went away and came back, or
 * never went. False: it did not come back.
 */
export async function waitOut(
  sideEffects: readonly SideEffect[],
  options: ClientOptions,
  way: RequestOptions,
  isRemote: boolean,
  isBack: () => Promise<boolean>,
): Promise<boolean> {
  const { firstLook, begins, longest, usual } = patienceFor(sideEffects, options, way, isRemote);
  const start = Date.now();
  let wentAway = false;
  announce(way, options, "uiInterruptionStarted", sideEffects);
  try {
    for (let next = firstLook; ; next = pause) {
      await new Promise((resolve) => setTimeout(resolve, next));
      const back = await isBack();
      const elapsed = Date.now() - start;
      const isOver = back && (wentAway || elapsed >= begins);
      way.uiRebootProgress?.(isOver ? 100 : Math.min(99, (elapsed / usual) * 100));
      if (isOver || elapsed >= longest) return isOver;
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
