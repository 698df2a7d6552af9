/*
 * Answers the update settings, the search for new firmware, and the start and progress of an
 * update. Offers and progress live in the router's firmware state, with offers keyed by device id.
 */
import { type Family, Refusal } from "../call";
import { firmwareOf, nodesOf, startUpdate, updatableNodes } from "../firmware";

export const firmwareupdate: Family = {
  "/firmwareupdate/GetFirmwareUpdateSettings": ({ settings }) => settings.firmwareUpdate,
  "/firmwareupdate/SetFirmwareUpdateSettings": ({ settings }, request) => {
    settings.firmwareUpdate = request;
  },

  "/firmwareupdate/GetAvailableUpdate": (router, _request, call) => {
    if (!router.isOnline) throw new Refusal("ErrorNoInternetConnection");
    call.duration = router.timing.updateCheck;
    const { offers } = firmwareOf(router);
    const nodes = nodesOf(router).map(({ deviceID }) => {
      const firmwareVersion = offers[deviceID];
      // A node without an offer is still listed, but has no `availableUpdate` key.
      return { deviceUUID: deviceID, ...(firmwareVersion && { availableUpdate: { firmwareVersion } }) };
    });
    if (router.services.offers("/nodes/")) return { firmwareUpdateStatus: nodes };
    // A router without the nodes service answers for the first node only, with `false` if nothing
    // is offered.
    return { availableUpdate: nodes[0]?.availableUpdate ?? false };
  },
  "/firmwareupdate/StartUpdate": (router) => {
    const { progress, offers } = firmwareOf(router);
    // A failed update may be started again; in any other phase but "Idle" a start is refused.
    if (progress.phase !== "Idle" && progress.phase !== "Failed") throw new Refusal("ErrorUpdateInProgress");
    // One updatable node with an offer is enough.
    if (!updatableNodes(router).some(({ deviceID }) => offers[deviceID]))
      throw new Refusal("ErrorNoUpdateAvailable");
    startUpdate(router);
  },
  "/firmwareupdate/GetUpdateProgress": (router) => firmwareOf(router).progress,
};
