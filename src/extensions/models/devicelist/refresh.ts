import { vrex } from "../../../corvex-lib/corvex-vrex";
import { soundAnswers } from "../../../corvex-lib/corvex-vrex/check";
import { StoredAnswers } from "../../../corvex-lib/corvex-vrex/secrets";
import { device as phone } from "../../../runtime/device";
import { reportFailure } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { parseJson } from "../../../runtime/schema";
import { services } from "../../services";
import { startUp } from "../coreTransactions";
import { guestNetworksCollection } from "../guestNetwork";
import { currentRouter } from "../requests";
import { WanSettings } from "../WANSettingsModel";
import { radioCollection } from "../wireless/radioCollection";
import { deviceCollection } from "./deviceCollection";
import { oneAtATime } from "./oneAtATime";
import { isFormEdited, startPolling, stopPolling } from "./polling";

/** A change that the iPhone's native host pushes: fields of its document event */
interface HostChange {
  key?: string | null;
  value?: string | null;
}

const readAll = oneAtATime(async (): Promise<void> => {
  // The host keeps the answers current: they are as good as the router's own.
  const isFromHost = phone.os === "ios";
  if (isFromHost) vrex.cache.clear("/nodes/diagnostics/GetBackhaulInfo");
  vrex.setOptions({ appCaching: isFromHost ? "forceCache" : "refreshCache" });
  stopPolling();
  const reads = [
    WanSettings.fetch(),
    radioCollection.fetch(),
    guestNetworksCollection.init(),
    startUp.fetch(),
    deviceCollection.init("updateCache"),
  ];
  await Promise.allSettled(reads);
  if (isFormEdited()) stopPolling();
  else startPolling();
  vrex.setOptions({ appCaching: false });
  await Promise.all(reads);
});

/** Reads the devices and the router's main settings anew. Nothing happens where nothing was ever read. */
export function refreshCache({ value }: HostChange = {}): Promise<void> | undefined {
  if (Object.keys(vrex.cache.data).length === 0) return undefined;
  const refresh =
    value && phone.os === "ios"
      ? vrex.cache.takeFromHost(() => takeHostAnswers(value).then(readAll))
      : readAll();
  // Each read tells the user of its own failure.
  refresh.catch(() => {});
  return refresh;
}

/** The host sends the answers of every router that it knows. */
async function takeHostAnswers(value: string): Promise<void> {
  const routers = parseJson(StoredAnswers, value);
  if (!routers) return reportFailure("the host sent kept answers that cannot be read", "");
  const router = currentRouter();
  const answers = await soundAnswers(routers[router] ?? {});
  if (router !== currentRouter()) return;
  for (const [action, answer] of Object.entries(answers)) vrex.cache.keep(action, answer);
}

let waiting: HostChange | undefined;

/** What comes before the sign-in is over waits for it; only the newest counts. */
export function updateFromNative(change: HostChange): void {
  if (change.key !== "dataCache") return;
  if (services().connectivity?.loggedIn) void refreshCache(change);
  else {
    waiting = change;
    globalEvent.once("login", takeWaiting);
  }
}

function takeWaiting(): void {
  if (waiting) void refreshCache(waiting);
  waiting = undefined;
}
