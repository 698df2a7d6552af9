import { isEqual } from "../../runtime/paths";
import type { AnyModel } from "./vantrelCollection";

/** A member as it travels. */
export const recordOf = (model: AnyModel): object => model.fixDataType(model.toJSON() as object, "integer");

/** By a model's attributes, which are never changed in place */
const keys = new WeakMap<object, string>();

/** Port rules have no id, and their position changes: they are recognised by their values. */
export function keyOf(member: AnyModel): string {
  const key =
    member.id ?? keys.get(member.attributes) ?? JSON.stringify(Object.entries(recordOf(member)).sort());
  keys.set(member.attributes, key);
  return key;
}

/** The members of a collection's draft: one draft for each member of the source. */
export class DraftList<M extends AnyModel> {
  #entries: { key: string; draft: M }[] = [];

  /** The drafts of the source's members, removed ones included */
  get drafts(): M[] {
    return this.#entries.map(({ draft }) => draft);
  }

  /** The `latest` members of the source, with what was added, changed and removed in `edited`. */
  rebase(edited: readonly M[], latest: readonly M[]): M[] {
    const before = this.drafts;
    const unmatched = [...this.#entries];
    this.#entries = latest.map((member) => {
      const key = keyOf(member);
      const index = unmatched.findIndex((entry) => entry.key === key);
      const draft = (index < 0 ? undefined : unmatched.splice(index, 1)[0]?.draft) ?? member.draft();
      draft.source = member;
      draft.rebase();
      return { key, draft };
    });
    const { drafts } = this;
    const arrived = drafts.filter((draft) => !before.includes(draft));
    const kept = drafts.filter((draft) => edited.includes(draft) || arrived.includes(draft));
    // A write whose answer was lost may have added the member already.
    const added = edited.filter(
      (member) =>
        !drafts.includes(member) &&
        (!member.source || member.hasEdits) &&
        !arrived.some((other) => isEqual(recordOf(other), recordOf(member))),
    );
    return [...kept, ...added];
  }
}
