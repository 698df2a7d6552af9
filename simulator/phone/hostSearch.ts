import type { DiscoveredRouter, RouterInfo } from "../../src/extensions/discoveredRouters/types";
import type { ReachedRouter } from "./phone";

/** What the iPhone's host finds out about the routers on a Wi-Fi network, by address. */
export async function findRouters(
  routers: readonly ReachedRouter[],
): Promise<Record<string, DiscoveredRouter>> {
  const awake = routers.filter(({ hostName }) => hostName !== undefined);
  // A router whose answer is lost is not found.
  const looks = await Promise.allSettled(
    awake.map(async (router) => [router.address, await look(router)] as const),
  );
  return Object.fromEntries(looks.flatMap((one) => (one.status === "fulfilled" ? [one.value] : [])));
}

async function look(router: ReachedRouter): Promise<DiscoveredRouter> {
  const { address, hostName = "", scheme } = router;
  const read = async (action: string) =>
    (await router.answer(action, {}, false)).output as Partial<RouterInfo>;
  const info = (await read("/core/GetDeviceInfo")) as RouterInfo;
  const isNodes = info.services.join().includes("/nodes/");
  const setup = isNodes
    ? [await read("/core/IsAdminPasswordDefault"), await read("/nodes/setup/IsAdminPasswordSetByUser")]
    : [await read("/core/GetUnsecuredWiFiWarning")];
  Object.assign(info, { isNodes, isAvailable: true }, ...setup);
  const isNew = isNodes ? info.isAdminPasswordDefault && !info.isAdminPasswordSetByUser : info.enabled;
  // A node in its box is not a parent yet, but it can be set up.
  info.isAdminable = hostName === "master" || (isNodes && isNew === true);
  const service = { name: hostName, type: "_omsg._tcp.", ip: address, ipv4Addresses: [address] };
  return {
    service: { ...service, isConfigured: !isNew, isAdminable: info.isAdminable, communicationScheme: scheme },
    info,
  };
}
