import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import { Failure, isFailure } from "../../vrex-js/failure";
import { cacheRouter } from "./cache";
import type { DiscoveredRouters } from "./discoveredRouters";
import { applyDeviceList, applySetup, askAllAt, askAt, setupReads } from "./inspect";
import type { DiscoveredRouter, RouterInfo } from "./types";

/** Whether a router that was found before still answers at its address. */
export async function isStillThere(router: DiscoveredRouter): Promise<boolean> {
  const { service, info } = router;
  info.isAvailable = false;
  // A sign-in to the account asks it next. It need not wait for one answer after the other.
  if (info.services.join().includes(newOwnership)) askOwnership(router).catch(() => {});
  try {
    const reads = ["/core/GetDeviceInfo", ...setupReads(info.isNodes)] as const;
    const options = { noRetries: true, timeout: 8000 };
    const answers = askAllAt<[DeviceInfo, ...Partial<RouterInfo>[]]>(service, reads, options);
    const [answer, ...setup] = await answers;
    if (answer.serialNumber === info.serialNumber) {
      // New firmware may have brought new services.
      Object.assign(info, answer);
      applySetup(router, setup);
      info.isAvailable = true;
    }
  } catch {
    // The address no longer answers.
  }
  cacheRouter(router);
  return info.isAvailable;
}

const updated = new Set<string>();

export async function updateCachedDevice(routers: DiscoveredRouters, { service, info }: DiscoveredRouter) {
  if (updated.has(info.serialNumber)) return;
  const [answer, { devices }] = await Promise.all([
    askAt(service, "/core/GetDeviceInfo"),
    askAt(service, "/devicelist/GetDevices"),
  ]);
  const router = routers.verified.get(service.ip);
  if (answer.serialNumber !== router?.info.serialNumber) {
    throw new Failure("lost", { error: "another router is there now" });
  }
  Object.assign(router.info, answer);
  applyDeviceList(router, devices);
  cacheRouter(router);
  updated.add(answer.serialNumber);
}

const newOwnership = "/ownednetwork/OwnedNetwork2";

export async function checkIfOwned(routers: DiscoveredRouters): Promise<DiscoveredRouter> {
  const router = routers.getLocal();
  if (!router) throw new Failure("lost", { error: "there is no router on this network" });
  if (routers.isServiceSupported(newOwnership)) return askOwnership(router);
  router.info.isOwnedNetwork = false;
  try {
    const { ownedNetworkID } = await askAt(router.service, "/ownednetwork/GetOwnedNetworkID");
    if (ownedNetworkID) Object.assign(router.info, { ownedNetworkID, isOwnedNetwork: true });
    return router;
  } catch (error) {
    // Newer firmware keeps the id to itself, and offers the other question.
    if (!isFailure(error) || error.result !== "_ErrorUnauthorized") throw error;
    await routers.clearAndSearch();
    if (!routers.isServiceSupported(newOwnership)) throw error;
    return askOwnership(routers.getLocal() ?? router);
  }
}

const asked = new WeakMap<DiscoveredRouter, Promise<DiscoveredRouter>>();

/** At a start several want to know at once: whoever asks within two seconds gets the same answer. */
function askOwnership(router: DiscoveredRouter): Promise<DiscoveredRouter> {
  const known = asked.get(router);
  if (known) return known;
  const answer = askAt(router.service, "/ownednetwork/IsOwnedNetwork").then((output) => {
    Object.assign(router.info, output);
    return router;
  });
  asked.set(router, answer);
  setTimeout(() => asked.delete(router), 2000);
  return answer;
}
