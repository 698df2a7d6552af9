import { globalEvent } from "../../runtime/globalEvent";
import type { SetupContext, SetupDevice } from "../machines/setup/context";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A scan has left at least one child to join. */
    FOUNDCHILD: [];
  }
}

/** A node as a scan reports it. It holds no secret yet, so it may be logged. */
type Entry = Pick<SetupDevice, "address" | "macAddress" | "modeLimitation"> & {
  modeLimit?: string | undefined;
};

export const isParentOnly = ({ modeLimitation, modeLimit }: Entry) =>
  modeLimitation === 8 || modeLimit === "MasterOnly";

/** Decides which nodes of a scan setup may take. A node that was refused once stays so until `reset`. */
export class FoundNodes {
  /** The reason for each refused address */
  readonly #refused = new Map<string | undefined, string>();

  /** Completes the entry's pair of addresses. `refusal` is the caller's own reason against it. */
  accepts(entry: Entry, isChildSetup: boolean, refusal?: string): boolean {
    entry.address ??= entry.macAddress;
    entry.macAddress ??= entry.address;
    if (refusal) this.#refused.set(entry.address, refusal);
    if (isChildSetup && isParentOnly(entry)) {
      this.#refused.set(entry.address, "master during nth node setup");
      console.warn("DEVICE FOUND IN CHILD SETUP:", JSON.stringify(entry));
    }
    const rejectlistReason = this.#refused.get(entry.address);
    if (rejectlistReason)
      console.warn("DEVICE FOUND AND REJECTED:", JSON.stringify({ ...entry, rejectlistReason }));
    else console.log("DEVICE FOUND AND ACCEPTED:", JSON.stringify(entry));
    return !rejectlistReason;
  }

  reset(): void {
    this.#refused.clear();
  }
}

export function countChildren(context: SetupContext): void {
  context.childCount = context.children.length;
  if (context.childCount > 0) globalEvent.emit("FOUNDCHILD");
}
