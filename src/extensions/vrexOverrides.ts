import { type Answer, isFailure, vrex } from "../corvex-lib/corvex-vrex";
import { type TransactionMember, transactionPath } from "../corvex-lib/corvex-vrex/actions";
import type { Extension } from "../runtime/application";
import type { Write } from "./vrex/keptAnswers";

const keptAnswers = () => import("./vrex/keptAnswers");

/** Updates the router client's cache after every write. Clients made with `target` have none. */
export const vrexOverrides: Extension = {
  initialize() {
    vrex.layers.push(async (send, action, request, options, settings) => {
      const writes = writesOf(action, request);
      if (writes.length === 0 || !vrex.isHome(vrex.settingsOf({ ...options, ...settings }))) return send();
      try {
        const answer = (await send()) as Answer<unknown>;
        if (!answer.fromCache) writes.forEach((await keptAnswers()).takeOver);
        return answer;
      } catch (error) {
        // The write was lost or applied in part, so the cached answers may be wrong.
        if (!isFailure(error) || error.kind !== "refused" || error.responses)
          writes.forEach((await keptAnswers()).forget);
        throw error;
      }
    });
  },
};

/** The settings that a request writes. */
function writesOf(action: string, request: unknown): Write[] {
  const { baseUrl } = vrex.getOptions();
  const members =
    action === transactionPath
      ? (request as TransactionMember[]).map((member) => ({
          ...member,
          action: member.action.replace(baseUrl, ""),
        }))
      : [{ action, request }];
  return members
    .filter((member) => member.action.includes("/Set"))
    .map((member) => ({ action: member.action, fields: (member.request ?? {}) as Write["fields"] }));
}
