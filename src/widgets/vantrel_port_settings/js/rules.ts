import { keyOf } from "../../../extensions/models/draftList";
import { refuseSave } from "../../../extensions/models/requests";
import type { AnyModel } from "../../../extensions/models/vantrelCollection";
import type { Rules } from "./kinds";

export const findRule = (rules: Rules, key: string): AnyModel | undefined =>
  rules.models.find((rule) => keyOf(rule) === key);

/** A write replaces the router's whole list, so the change is made to what the router holds now. */
export async function writeRules(draft: Rules, change: () => void): Promise<void> {
  await draft.source?.reread().catch(refuseSave);
  draft.undo();
  change();
  await draft.save();
}

export const deleteRules = (draft: Rules, keys: ReadonlySet<string>): Promise<void> =>
  writeRules(draft, () => draft.reset(draft.models.filter((rule) => !keys.has(keyOf(rule)))));
