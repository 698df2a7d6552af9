import { t } from "../../runtime/text/translate";
import { isUnanswered, refuseSave } from "../models/requests";
import type { Saveable } from "./runSave";

/**
 * For a write that restarts nothing, so that one read settles a lost answer. It rejects as `refused` if the change
 * has not arrived, and as `lost` only if the read fails too.
 */
export async function checkedWrite(target: Saveable): Promise<void> {
  try {
    await target.save();
  } catch (failure) {
    if (!isUnanswered(failure)) throw failure;
    const hasArrived = await target.readBack().catch(() => Promise.reject(failure));
    if (!hasArrived) refuseSave(failure);
  }
}

export const cannotTell = (): string =>
  t("We can't tell whether your changes were saved. Check them when you are back online.");

/** What to tell the user of a failure of `checkedWrite`, translated */
export const failedWriteMessage = (failure: unknown): string =>
  isUnanswered(failure) ? cannotTell() : t("Your data has not been saved. Please try again.");
