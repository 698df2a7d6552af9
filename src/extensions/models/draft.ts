import type { Emitter } from "../../runtime/emitter";
import { type Container, isEqual, isRecord } from "../../runtime/paths";

/** A model or a collection, as the screens' base needs it. `draft()` gives a second one of the same class. */
export interface Draftable extends Emitter {
  /** Set on a draft: what it was made from. A sub-page's draft is made from its page's draft. */
  readonly source: Draftable | undefined;
  /** It has a read of its own. A member of a list has none. */
  readonly canFetch: boolean;
  /** There is something to show, perhaps from an earlier run. */
  readonly isKnown: boolean;
  readonly isRead: boolean;
  readonly hasEdits: boolean;
  draft(): this;
  fetch(): Promise<unknown>;
  /** Takes over what the source holds now, and keeps the edits. */
  rebase(): void;
  /** Drops the edits. */
  undo(): void;
  /** Hands the edits to the source without a request. */
  commit(): void;
  /** Writes the edits over the latest read. The source takes them once the router has accepted. */
  save(): Promise<unknown>;
  /** Asks the router, past the cache, whether it holds the edits. */
  readBack(): Promise<boolean>;
}

/** A three-way merge: `latest`, with what `edited` has changed since `base`. A list counts as one value. */
export function withEdits<T>(base: unknown, edited: T, latest: T): T {
  if (isEqual(base, edited)) return latest;
  if (!isRecord(edited) || !isRecord(latest)) return edited;
  const before: Container = isRecord(base) ? base : {};
  const merged: Container = {};
  for (const key of Object.keys({ ...latest, ...edited })) {
    const value = withEdits(before[key], edited[key], latest[key]);
    if (value !== undefined || (key in edited && key in latest)) merged[key] = value;
  }
  return merged as T;
}
