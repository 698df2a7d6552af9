import { connectivityMonitor } from "../../../../corvex-lib/corvex-util/monitors";
import { navigate } from "../../../../runtime/navigate";
import { pollUntil } from "../../../../runtime/poll";
import { drive } from "./drive";
import { sharedFunctions } from "./sharedFunctions";

export const goOnToWifi = () => sharedFunctions.configMasterNode("vantrel_nodes_setup/wifiSettings");

/** Waits for the node's internet line, and goes on. */
export async function checkLine(): Promise<void> {
  drive("checkConnection", {});
  if (await pollUntil(connectivityMonitor.testRouterOnline, { pause: 5000, limit: 60_000 }))
    await goOnToWifi();
  else navigate("vantrel_nodes_setup/wanNotDetected");
}

export function openIspForm(view: "staticIP" | "pppoeDetected", hasTriedSettings = false): void {
  const again = () => openIspForm(view);
  const routes = {
    NEXT: checkLine,
    WITHOUTINTERNET: goOnToWifi,
    UNPLUGGED: () => navigate("vantrel_nodes_setup/wanNotDetected"),
    EXTRACABLE: () => navigate("vantrel_nodes_setup/extraCable"),
    WHATISIPADDRESS: () => drive("ipAddressModal", { BACK: again }),
    VLAN: () => drive(view, routes, { pppoeHasVLAN: true }),
    NOVLAN: again,
    BACK: () => navigate("vantrel_nodes_setup/wanBehindRouter"),
  };
  drive(view, routes, { hasTriedSettings });
}
