/*
 * Answers the HomeKit actions from the router's settings and from a pairing state looked up by
 * router. A proof token is made in two steps: the generate action only starts a timer on the
 * world's clock, and the get action has to be polled until the timer has stored a token.
 */
import { featureState } from "../../featureState";
import type { Family } from "../call";
import type { Router } from "../router";

const tokenTime = 2000;

/** What the router hands out for a pairing with Apple Home */
export const pairingOf = featureState("pairing", (router: Router) => ({
  setupPayload: `X-HM://${router.node.serialNumber}`,
  /** The payload is empty until the router has restarted this often. */
  restartsNeeded: 0,
  makesTokens: true,
  proofCount: 0,
  token: undefined as string | undefined,
}));

export const homekit: Family = {
  "/homekit/GetHomeKitSettings": ({ settings }) => settings.homekit,
  "/homekit/SetHomeKitSettings": ({ settings }, { isEnabled }) => {
    settings.homekit.isEnabled = isEnabled;
  },
  "/homekit/GetSetupPayload": (router) => {
    const { setupPayload, restartsNeeded } = pairingOf(router);
    // With `restartsNeeded` at 1, a router that has not restarted yet answers "", and after one
    // restart the real payload.
    return { setupPayload: router.restartCount < restartsNeeded ? "" : setupPayload };
  },
  "/homekit/GenerateProofOfOwnershipToken": (router) => {
    const pairing = pairingOf(router);
    // Cleared before the check below, so a refused or pending request also drops the earlier token
    // and a poll gets `{}`.
    pairing.token = undefined;
    if (!pairing.makesTokens || !router.settings.homekit.isEnabled) return;
    router.world.clock.after(tokenTime, () => {
      // The counter makes each token of a router differ: the first ends in -1, the next in -2.
      pairing.token = `proof-${router.node.serialNumber}-${++pairing.proofCount}`;
    });
  },
  "/homekit/GetProofOfOwnershipToken": (router) => {
    const { token } = pairingOf(router);
    return token ? { proofOfOwnershipToken: token } : {};
  },
  "/homekit/UnpairHomeKitRouter": ({ settings }) => {
    settings.homekit.isPaired = false;
  },
};
