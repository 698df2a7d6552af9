/*
 * Runs WPS sessions, one at a time per router. Starting one sets a timeout, and it ends by
 * success, cancellation or that timeout, each through endSession. Whether it runs and how the last
 * one ended stand in the router's settings; the awaited PIN and the timer are kept apart.
 */
import { featureState } from "../../featureState";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

const sessionTime = 120_000;

/** Of the running session: the PIN that it waits for, if any */
const sessionOf = featureState("wpsSession", (_: Router) => ({
  clientPIN: undefined as string | undefined,
  // Does nothing until a session starts, so it can be called at any time.
  cancelTimeout: () => {},
}));

/**
 * "1234-5670" becomes "12345670"; undefined stays undefined and stands for the button.
 */
const digitsOf = (pin: string | undefined) => pin?.replace(/[- ]/g, "");

function endSession(router: Router, lastResult: string): void {
  // Otherwise the timer could later overwrite the result with "TimedOut".
  sessionOf(router).cancelTimeout();
  Object.assign(router.settings.wpsSession, { isWPSSessionInProgress: false, lastResult });
}

/** A device tries WPS, by its button or with its PIN. True when the router was waiting for just that. */
export function admitByWps(router: Router, pin?: string): boolean {
  // With the button both sides are undefined and match; a device with a PIN does not match a
  // button session.
  const isAwaited =
    router.settings.wpsSession.isWPSSessionInProgress && sessionOf(router).clientPIN === digitsOf(pin);
  if (isAwaited) endSession(router, "Succeeded");
  return isAwaited;
}

export const wps: Family = {
  "/wirelessap/StartWPSServerSession": (router, request) => {
    const clientPIN = digitsOf(request.clientPIN);
    if (!router.settings.wps.enabled) throw new Refusal("ErrorWPSServerNotEnabled");
    if (clientPIN !== undefined && !/^(\d{4}|\d{8})$/.test(clientPIN))
      throw new Refusal("ErrorInvalidClientPIN");
    const session = sessionOf(router);
    // A new start replaces a running session. Its old timer would end the new one too early.
    session.cancelTimeout();
    session.clientPIN = clientPIN;
    session.cancelTimeout = router.world.clock.after(sessionTime, () => endSession(router, "TimedOut"));
    router.settings.wpsSession.isWPSSessionInProgress = true;
  },
  "/wirelessap/GetWPSServerSessionStatus": ({ settings }) => settings.wpsSession,
  "/wirelessap/StopWPSServerSession": (router) => {
    if (!router.settings.wpsSession.isWPSSessionInProgress) throw new Refusal("ErrorWPSSessionNotInProgress");
    endSession(router, "Canceled");
  },
};
