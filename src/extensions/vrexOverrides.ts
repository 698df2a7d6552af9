import { isFailure, vrex } from "../corvex-lib/corvex-vrex";
import type { ActionPath } from "../corvex-lib/corvex-vrex/actions";
import type { RequestOptions, SendSettings } from "../corvex-lib/corvex-vrex/contract";
import type { Extension } from "../runtime/application";
import { forget, takeOver, writesOf } from "./vrex/keptAnswers";

/**
 * Wraps the router client's `send`, and updates the cache after every write. Clients made with `target` have no
 * cache and are not wrapped.
 */
export const vrexOverrides: Extension = {
  initialize() {
    const send = vrex.send.bind(vrex);
    const followed = async (
      action: ActionPath,
      request?: never,
      options: RequestOptions = {},
      settings: SendSettings = {},
    ) => {
      const isHome = () => vrex.isHome(vrex.settingsOf({ ...options, ...settings }));
      const writes = writesOf(action, request);
      if (writes.length === 0 || !isHome()) return send(action, request, options, settings);
      try {
        const answer = await send(action, request, options, settings);
        if (!answer.fromCache) writes.forEach(takeOver);
        return answer;
      } catch (error) {
        // The write was lost or applied in part, so the cached answers may be wrong.
        if (!isFailure(error) || error.kind !== "refused" || error.responses) writes.forEach(forget);
        throw error;
      }
    };
    vrex.send = followed as typeof vrex.send;
  },
};
