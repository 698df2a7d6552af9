/*
 * Wraps the storage's `set` to record credentials as they are saved, and in a replay hands the
 * recorded ones to `connectivity`.
 */
import type { Sandbox } from "../../runtime/sandbox";
import { conform } from "../../runtime/schema";
import { UserCredentials } from "../connectivity/credentials";
import type { MockData } from "./mockData";

const key = "usercredentials";

/** Records the newest sign-in. A replay takes it where the phone has none of its own. */
export async function followCredentials(recorder: MockData, sandbox: Sandbox): Promise<void> {
  const { storage, connectivity } = sandbox;
  // Bound before the exchange below, so that the new `set` can still call the old one.
  const set = storage.set.bind(storage);
  Object.assign(storage, {
    set(...args: Parameters<typeof set>) {
      if (args[0] === key) recorder.writeResponses(args[1], [key], { replaces: true });
      return set(...args);
    },
  });
  if (!recorder.shouldUseMock || (await connectivity.getExistingCredentials())?.loginType) return;
  // A recording that cannot be read counts as none, and the start goes on.
  const recorded = conform(UserCredentials, await recorder.readResponses([key]).catch(() => undefined));
  if (recorded) await connectivity.setCredentials(recorded);
}
