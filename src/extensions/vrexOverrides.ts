import { type Answer, isFailure, vrex } from "../corvex-lib/corvex-vrex";
import type { Extension } from "../runtime/application";
import { forget, takeOver, writesOf } from "./vrex/keptAnswers";

/** Updates the router client's cache after every write. Clients made with `target` have none. */
export const vrexOverrides: Extension = {
  initialize() {
    vrex.layers.push(async (send, action, request, options, settings) => {
      const writes = writesOf(action, request);
      if (writes.length === 0 || !vrex.isHome(vrex.settingsOf({ ...options, ...settings }))) return send();
      try {
        const answer = (await send()) as Answer<unknown>;
        if (!answer.fromCache) writes.forEach(takeOver);
        return answer;
      } catch (error) {
        // The write was lost or applied in part, so the cached answers may be wrong.
        if (!isFailure(error) || error.kind !== "refused" || error.responses) writes.forEach(forget);
        throw error;
      }
    });
  },
};
