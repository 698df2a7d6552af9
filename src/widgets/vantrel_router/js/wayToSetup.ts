import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { shown } from "../../../runtime/screens";
import { setupMachine } from "../../../shared/machines/setupMachine";

/** At home the sign-in opens by itself, and on a new node's Wi-Fi its setup, unless the user has begun something meanwhile. */
export async function leadToRouter({ discoveredRouters }: Sandbox, isInUse: () => boolean): Promise<void> {
  await discoveredRouters.search();
  if (shown.path !== "vantrel_login" || isInUse()) return;
  if (setupMachine.guard("isBehindConfiguredDevice")) {
    navigate("vantrel_login/login2", { isAutoForwarded: true });
  } else if (discoveredRouters.getUnconfigured()?.info.isNodes) {
    setupMachine.send("START");
  }
}

/** The phone was taken to the Wi-Fi of a new node, which replaces the router of the sign-in. */
export async function leadToNewNode(
  { connectivity, discoveredRouters }: Sandbox,
  isInUse: () => boolean,
): Promise<void> {
  await discoveredRouters.search();
  const found = discoveredRouters.getAdminable();
  const isAlone =
    found.length > 0 && found.every(({ info, service }) => info.isNodes && !service.isConfigured);
  // An account may work from here too. The password of a router that is elsewhere does not.
  const isFree = !isInUse() || connectivity.getCredentials().loginType === "local";
  if (isAlone && isFree) setupMachine.begin("START");
}
