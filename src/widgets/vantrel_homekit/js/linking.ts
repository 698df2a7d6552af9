import { mintReport } from "../../../extensions/reports/mintReport";
import { appleHome } from "../../../plugins/apple-home";
import { messageOf } from "../../../runtime/failures";
import { sleep } from "../../../runtime/sleep";
import { removePairing, startIfp } from "../../../shared/homekit";
import { messages } from "./messages";
import type { Outcome } from "./readiness";

export const homesUnreadable = "Error getting list of homes";

/** Asks for the permission, finds the Home and pairs. Never rejects. */
export async function linkToHomekit(home?: string): Promise<Outcome | "chooseHome"> {
  mintReport.logEvent("HomeKit - Setup", { message: "Start IFP" });
  appleHome.enableLogging(console.log, console.error);
  try {
    if ((await appleHome.init()) !== "allowed") return { message: messages.permission };
    const homes = await appleHome.getListOfHomeManagerHomes().then(
      (list) => list ?? [],
      () => undefined,
    );
    if (!homes) return { message: messages.appleHome, error: homesUnreadable };
    if (homes.length === 0) return { message: messages.noHome };
    if (homes.length > 1 && home === undefined) {
      await sleep(1000);
      return "chooseHome";
    }
    const hasHub = await appleHome.supportsAddingNetworkRouter(home).then(
      () => true,
      () => false,
    );
    if (!hasHub) return { message: messages.homeHub };
    await startIfp(home);
    return { isLinked: true };
  } catch (failure) {
    const error = messageOf(failure);
    if (!error.includes("cancelError")) return { message: messages.appleHome, error };
    mintReport.logEvent("HomeKit - User Cancelled", { message: "n/a", source: "Apple Home App" });
    return {};
  } finally {
    appleHome.disableLogging().catch(() => {});
  }
}

/** Never rejects. */
export async function unlinkHome(): Promise<Outcome> {
  const isUnlinked = await removePairing().then(
    () => true,
    () => false,
  );
  if (!isUnlinked) return { isLinked: true, message: messages.unlinking };
  mintReport.logEvent("HomeKit - Info", { message: "User unpaired the router" });
  return {};
}
