import * as v from "valibot";
import type { Sandbox } from "../../runtime/sandbox";
import type { Infer } from "../../runtime/schema";
import { local } from "../../runtime/store";

/** The iPhone's host shares the record through the storage mirror, so it is read anew at every use. */
const key = "userRating";

const Stored = v.partial(
  v.object({
    sessions: v.number(),
    saves: v.number(),
    /** Somebody is signed in with an account. */
    isEnabled: v.boolean(),
    /** The user has rated the app, or does not want to be asked again. */
    isFinished: v.boolean(),
  }),
);
type UserRating = Required<Infer<typeof Stored>>;

export const noCounts = { sessions: 0, saves: 0 };

export const userRating = (): UserRating => ({
  ...noCounts,
  isEnabled: false,
  isFinished: false,
  ...local.read(key, Stored),
});

export const changeRating = (changes: Partial<UserRating>): void =>
  local.set(key, { ...userRating(), ...changes });

export function logEvent({ connectivity, mintReport }: Sandbox, step: string): void {
  const { modelNumber = "", hardwareVersion = "" } = connectivity.getCachedDeviceInfo()?.output ?? {};
  mintReport.logEvent(`Ratings: ${step}`, { ratings: userRating(), model: modelNumber, hardwareVersion });
}
