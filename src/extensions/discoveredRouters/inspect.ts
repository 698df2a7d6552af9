import { type RequestOptions, type SendSettings, vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf } from "../../corvex-lib/corvex-vrex/actions";
import type { DeviceInfo } from "../../corvex-lib/corvex-vrex/actions/core";
import type { DeviceEntry } from "../../corvex-lib/corvex-vrex/actions/devicelist";
import { isOnHttps } from "../../corvex-lib/corvex-vrex/knownOnHttps";
import type { AnnouncedService } from "../../plugins/service-discovery";
import { inTime } from "../../runtime/inTime";
import { unsecuredWiFiWarning } from "../models/coreModel";
import type { DiscoveredRouter, RouterInfo, RouterService } from "./types";

type Scheme = RouterService["communicationScheme"];

/** Asking a router for its identity needs no password, and leaves the client's route unchanged. */
const way = { disablePause: true, noCaching: true, timeout: 4000 };

/** A client for the router at one address, whichever the app talks to otherwise. */
const clientAt = (address: string, scheme: Scheme) => vrex.target({ route: { address, scheme } });

export async function askAt<Path extends ActionPath>(
  { ip, communicationScheme }: Pick<RouterService, "ip" | "communicationScheme">,
  action: Path,
): Promise<OutputOf<Path>> {
  const { output } = await clientAt(ip, communicationScheme).send(action, undefined, way);
  return output;
}

/** Reads several things at once; the outputs come in the order of the actions. */
export async function askAllAt<Output>(
  { ip, communicationScheme }: Pick<RouterService, "ip" | "communicationScheme">,
  actions: readonly ActionPath[],
  options: SendSettings & RequestOptions = {},
): Promise<Output> {
  const transaction = clientAt(ip, communicationScheme).transaction();
  for (const action of actions) transaction.add(action);
  const { responses } = await transaction.send({ ...way, ...options });
  return responses.map(({ output }) => output) as Output;
}

/** What says whether a router has been set up. */
export const setupReads = (isNodes: boolean | undefined): readonly ActionPath[] =>
  isNodes
    ? ["/core/IsAdminPasswordDefault", "/nodes/setup/IsAdminPasswordSetByUser"]
    : ["/core/GetUnsecuredWiFiWarning"];

/** Takes the answers of `setupReads`. A mesh that has no password of its own yet waits to be set up. */
export function applySetup(
  { service, info }: DiscoveredRouter,
  outputs: readonly Partial<RouterInfo>[],
): void {
  Object.assign(info, ...outputs);
  service.isConfigured = info.isNodes
    ? !info.isAdminPasswordDefault || info.isAdminPasswordSetByUser === true
    : info.enabled !== true;
  if (info.isNodes && !service.isConfigured) setAdminable({ service, info }, true);
  if (!info.isNodes) showWarning(outputs[0]);
}

/** The screens of a single router read its warning from the model. */
function showWarning({ enabled }: Partial<RouterInfo> = {}): void {
  unsecuredWiFiWarning.set({ enabled: enabled === true });
}

export function setAdminable({ service, info }: DiscoveredRouter, isAdminable: boolean): void {
  service.isAdminable = isAdminable;
  info.isAdminable = isAdminable;
}

/** Takes what the router's own entry in its device list says of it. */
export function applyDeviceList(router: DiscoveredRouter, devices: readonly DeviceEntry[]): void {
  const { service, info } = router;
  info.nodeList = {};
  for (const device of devices) {
    const { friendlyName, nodeType, unit, model } = device;
    if (!device.isAuthority || device.connections[0]?.ipAddress !== service.ip) continue;
    if (friendlyName !== undefined) info.friendlyName = friendlyName;
    if (unit.serialNumber && (nodeType || model.modelNumber === "QX30001")) {
      info.nodeList[unit.serialNumber] = device;
    }
    if (!info.isNodes || nodeType === "Master") setAdminable(router, true);
    else if (nodeType === "Slave") setAdminable(router, false);
    else if (service.isConfigured) setAdminable(router, true);
  }
}

/** Child nodes answer like routers, but only their parent can be talked to. */
const childAddresses = (devices: readonly DeviceEntry[]): string[] =>
  devices
    .filter(({ nodeType }) => nodeType === "Slave")
    .flatMap(({ connections }) => connections.flatMap(({ ipAddress = [] }) => ipAddress));

/**
 * Who answers, and how. Only a router that was never seen on HTTPS may speak HTTP: an old one knows nothing else,
 * but anybody could pose as one. One that is slow on HTTPS may still answer there meanwhile.
 */
async function identify(address: string): Promise<{ scheme: Scheme; info: DeviceInfo }> {
  const ask = async (scheme: Scheme, timeout = way.timeout) => {
    const options = { ...way, noRetries: true, timeout };
    const { output } = await clientAt(address, scheme).send("/core/GetDeviceInfo", {}, options);
    return { scheme, info: output };
  };
  const secure = ask("https");
  try {
    return await inTime(secure, 2000);
  } catch {
    const answer = await Promise.any([secure, ask("http", 2000)]);
    return answer.scheme === "http" && isOnHttps(answer.info.serialNumber) ? ask("https") : answer;
  }
}

export interface Finding {
  router?: DiscoveredRouter;
  /** It knows its role itself. */
  isParent?: boolean;
  /** Addresses of child nodes */
  children: readonly string[];
}

/** Identifies the router at an announced address. Fails when none of the maker's answers there. */
export async function inspect(announced: AnnouncedService & { ip: string }): Promise<Finding> {
  const { ip } = announced;
  const { scheme: communicationScheme, info } = await identify(ip);
  const isNodes = info.services.join().includes("/nodes/");
  const isMaster = announced.name.includes("master");
  const isAdminable = isMaster || !isNodes;
  const service = {
    ...announced,
    // In bridge mode a node announces its host name.
    name: isNodes && !isMaster ? "master" : announced.name,
    communicationScheme,
    isConfigured: false,
    isAdminable,
  };
  const router: DiscoveredRouter = {
    service,
    info: { ...info, ...(isNodes && { isNodes }), isAvailable: true, isAdminable },
  };

  let isParent = false;
  let children: readonly string[] = [];
  const setup = askAllAt<Partial<RouterInfo>[]>(service, setupReads(isNodes));
  setup.catch(() => {});
  if (isNodes) {
    const mode = await askAt(service, "/nodes/smartmode/GetDeviceMode").catch(() => undefined);
    if (mode?.mode === "Slave") children = [ip];
    else if (mode) {
      isParent = true;
      setAdminable(router, true);
    } else {
      // Older firmware knows its role only from the device list.
      const { devices } = await askAt(service, "/devicelist/GetDevices").catch(() => ({ devices: [] }));
      children = childAddresses(devices);
      applyDeviceList(router, devices);
    }
  }
  if (children.includes(ip)) return { children };
  applySetup(router, await setup);
  return { router, isParent, children };
}
