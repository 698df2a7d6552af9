import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { DiscoveredRouter } from "../../../extensions/discoveredRouters/types";
import { globalEvent } from "../../../runtime/globalEvent";
import { pollUntil } from "../../../runtime/poll";
import { settings } from "../../../runtime/settings";
import { sleep } from "../../../runtime/sleep";
import { setupMachine } from "../setupMachine";
import type { SetupContext } from "./context";

/** Searches the phone's network anew, and decides the way to the router. */
export async function searchNetwork(): Promise<void> {
  const { connectivity, discoveredRouters } = setupMachine.sandbox;
  await discoveredRouters.clearAndSearch();
  await connectivity.checkForVrexRouter().catch(() => {});
}

/** Milliseconds that a phone may need to get onto the Wi-Fi that its user has just chosen */
const joiningTime = 6000;

/** The router with that serial number, else one that waits to be set up, on the Wi-Fi that the user was to join. */
export async function findOnWifi(serialNumber?: string): Promise<DiscoveredRouter | undefined> {
  const { discoveredRouters } = setupMachine.sandbox;
  const end = Date.now() + joiningTime;
  for (;;) {
    await searchNetwork();
    const [router] = serialNumber
      ? discoveredRouters.getRouterBySerialNumber(serialNumber)
      : [discoveredRouters.getUnconfigured()];
    if (router || Date.now() >= end) return router;
    await sleep(1000);
  }
}

/** Whether the router answers within `limit` milliseconds. With the client's own tries the limit would not hold. */
export function waitForRouter(limit: number): Promise<boolean> {
  const once = { noCaching: true, noRetries: true, timeout: 8000 };
  const isBack = async () => {
    try {
      await vrex.send("/core/GetDeviceInfo", {}, once);
    } catch {
      // The phone may have joined the Wi-Fi before the router could answer, and has no route to it.
      await searchNetwork();
      return false;
    }
    globalEvent.emit("CONNECTEDTOSETUPROUTER");
    return true;
  };
  return pollUntil(isBack, { pause: 1000, limit });
}

/** From now on requests go to the new node, on its own Wi-Fi. */
export async function turnToNode({ parent = {}, hasRouterPassword }: SetupContext): Promise<void> {
  const { connectivity, discoveredRouters } = setupMachine.sandbox;
  const { serialNumber = "", networkID } = parent;
  const password = hasRouterPassword ? {} : { adminPassword: settings.factoryAdminPassword };
  await connectivity.setCredentials({ serialNumber, networkId: networkID, ...password });
  // The cached answers are the old router's.
  vrex.cache.clear();
  await connectivity.checkIfBehindRouter();
  const [node] = discoveredRouters.getRouterBySerialNumber(serialNumber);
  if (node) connectivity.setVrexCache({ output: node.info });
}

/** Tells the popup "Router Disconnected" whether the phone is still with a parent that is reached on its own Wi-Fi. */
export function reportLocalRouter({ parent, resumeAt, isWifiSetup }: SetupContext): void {
  const { connectivity, discoveredRouters } = setupMachine.sandbox;
  const credentials = connectivity.getCredentials();
  // The sign-in to the account drops the node's password, but the node is linked to it over that Wi-Fi.
  const unlinked = isWifiSetup && !parent?.networkID ? parent : undefined;
  const { serialNumber } = credentials.adminPassword ? credentials : (unlinked ?? {});
  if (!serialNumber || discoveredRouters.matchSerial(serialNumber)) {
    globalEvent.emit("CONNECTEDTOSETUPROUTER");
    return;
  }
  // A name that was only typed is not on the air yet.
  const ssid = resumeAt === "provision" || resumeAt === "wifi" ? undefined : parent?.ssid;
  globalEvent.emit("RECONNECTTOSETUPROUTER", {
    context: { device: { serialNumber, ssid } },
    service: setupMachine,
  });
}
