import { isFailure, vrex } from "../corvex-lib/corvex-vrex";
import type { ActionPath } from "../corvex-lib/corvex-vrex/actions";
import type { RequestOptions, SendSettings } from "../corvex-lib/corvex-vrex/contract";
import type { Extension } from "../runtime/application";
import { forget, takeOver, writesOf } from "./vrex/keptAnswers";

/**
 * Stands between every sender of the app and the router's client, and keeps the client's kept answers true after
 * every write. Clients made with `target` keep no answers, and their own `send`.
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
        // Cut off on its way, or carried out in part: nobody knows what was written.
        if (!isFailure(error) || error.kind !== "refused" || error.responses) writes.forEach(forget);
        throw error;
      }
    };
    vrex.send = followed as typeof vrex.send;
    if (window.DEBUG) void import("./vrex/mockData").then(({ followSends }) => followSends());
  },
};
