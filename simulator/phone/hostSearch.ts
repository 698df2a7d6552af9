import type { DiscoveredRouter, RouterInfo } from "../../src/extensions/discoveredRouters/types";
import type { ReachedRouter } from "./phone";

/** What the iPhone's host finds out about the routers on a Wi-Fi network, by address. Who answers first comes first. */
export async function findRouters(
  routers: readonly ReachedRouter[],
): Promise<Record<string, DiscoveredRouter>> {
  const found: Record<string, DiscoveredRouter> = {};
  const awake = routers.filter(({ hostName }) => hostName !== undefined);
  // A router whose answer is lost is not found.
  await Promise.allSettled(
    awake.map(async (router) => {
      const answer = await look(router);
      found[router.address] = answer;
    }),
  );
  return found;
}

async function look(router: ReachedRouter): Promise<DiscoveredRouter> {
  const { address, hostName = "", scheme } = router;
  const read = async (action: string) =>
    (await router.answer(action, {}, false)).output as Partial<RouterInfo & { mode: string }>;
  const info = (await read("/core/GetDeviceInfo")) as RouterInfo;
  const isNodes = info.services.join().includes("/nodes/");
  const setup = isNodes
    ? [await read("/core/IsAdminPasswordDefault"), await read("/nodes/setup/IsAdminPasswordSetByUser")]
    : [await read("/core/GetUnsecuredWiFiWarning")];
  Object.assign(info, { isNodes, isAvailable: true }, ...setup);
  const isNew = isNodes ? info.isAdminPasswordDefault && !info.isAdminPasswordSetByUser : info.enabled;
  // Every node but a child: one that is being set up has its password before it is a parent.
  const { mode } = (isNodes && (await read("/nodes/smartmode/GetDeviceMode"))) || {};
  info.isAdminable = mode !== "Slave";
  const service = { name: hostName, type: "_omsg._tcp.", ip: address, ipv4Addresses: [address] };
  return {
    service: { ...service, isConfigured: !isNew, isAdminable: info.isAdminable, communicationScheme: scheme },
    info,
  };
}
