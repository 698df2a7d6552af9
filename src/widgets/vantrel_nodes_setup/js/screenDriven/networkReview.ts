import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { requestTo } from "../../../../extensions/discoveredRouters/requestTo";
import type { Sandbox } from "../../../../runtime/sandbox";
import { sleep } from "../../../../runtime/sleep";
import { local, session } from "../../../../runtime/store";
import { codeOf } from "../../../../shared/machines/vrexBluetoothHelper";
import { adminAuthorization } from "../../../../shared/setupHelper/transport";

const searchAgain = { showSpinner: false, useCache: false };

const mostRefreshRetries = 3;
/** The mode limitation of a node that cannot be a parent */
const onlyChild = 4;

export const succeeds = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  );

/** Looks for the router on the phone's Wi-Fi. Gives the code of what went wrong. */
export async function refreshRouter({ connectivity, setupConnectivity }: Sandbox) {
  for (let retries = 0; ; retries++) {
    if (!(await connectivity.isLocalCallOnlyAvailable())) return "no_wifi_connection";
    if (await succeeds(connectivity.refreshIP({ addToVrexCache: true }))) return undefined;
    if (retries === mostRefreshRetries) return "refresh_ip";
    await sleep(2000);
    await setupConnectivity.checkForNetworkChange();
  }
}

/** Resolves when the node on the phone's network still has its factory password. */
export async function checkIfUnconfiguredAdminPassword({ discoveredRouters }: Sandbox): Promise<void> {
  const options = { ...requestTo(discoveredRouters.getLocal()), disablePause: true };
  const [factory, user] = await Promise.all([
    vrex.send("/core/IsAdminPasswordDefault", {}, options),
    vrex.send("/nodes/setup/IsAdminPasswordSetByUser", {}, options),
  ]);
  if (!factory.output.isAdminPasswordDefault || user.output.isAdminPasswordSetByUser)
    throw new Error("the node is configured");
}

/** Gives the reason for which the router on the phone's network cannot become a new parent. */
export async function reviewNode(sandbox: Sandbox) {
  const { discoveredRouters } = sandbox;
  if (!(await succeeds(checkIfUnconfiguredAdminPassword(sandbox)))) {
    await discoveredRouters.search(searchAgain);
    return discoveredRouters.isBehindConfiguredDevice() ? "is_configured" : "partially_configured";
  }
  try {
    const { output } = await vrex.send(
      "/nodes/smartmode/GetModeLimitation",
      {},
      requestTo(discoveredRouters.getLocal()),
    );
    if (output.modeLimitation !== onlyChild) return undefined;
    console.error("MODE LIMITATION: SLAVE");
    return "only_slave_node";
  } catch (failure) {
    return codeOf(failure) === "_ErrorUnknownAction" ? undefined : "fail_checking_ml";
  }
}

/** Resolves when the phone is behind its router. Either way it gives the name of the Wi-Fi that is expected. */
export async function connectedToNewNetwork({ connectivity, discoveredRouters }: Sandbox): Promise<string> {
  const current = connectivity.isNode() ? connectivity.getCurrentRadio()?.settings.ssid : undefined;
  const name = session.get("newNetworkName") ?? local.get("mainWiFiSsid") ?? current ?? "";
  await discoveredRouters.clearAndSearch(searchAgain);
  return connectivity.isBehindRouter ? name : Promise.reject(name);
}

/** A node that warns of its unsecured Wi-Fi lets no request through to the cloud. Never rejects. */
export async function turnWarningOff({ connectivity, discoveredRouters }: Sandbox): Promise<void> {
  const node = discoveredRouters.getLocal();
  const { serialNumber, adminPassword } = connectivity.getCredentials();
  const isSignedIn = adminPassword && serialNumber === node?.info.serialNumber;
  const asAdmin = isSignedIn ? requestTo(node, adminPassword) : adminAuthorization();
  try {
    const { output } = await vrex.sendLocal("/core/GetUnsecuredWiFiWarning", {}, { noCaching: true });
    if (output.enabled) await vrex.sendLocal("/core/SetUnsecuredWiFiWarning", { enabled: false }, asAdmin);
  } catch {
    // The test of the cloud decides how setup goes on.
  }
}
