import { connectivityMonitor } from "../../../../corvex-lib/corvex-util/monitors";
import { navigate } from "../../../../runtime/navigate";
import { pollUntil } from "../../../../runtime/poll";
import type { Sandbox } from "../../../../runtime/sandbox";
import { drive } from "./drive";
import { sharedFunctions } from "./sharedFunctions";

declare module "../../../../runtime/sandbox" {
  interface Sandbox {
    /** On the setup widget's sandbox: the kind of provider's settings that the user has entered */
    customInternetSettings?: "static" | "pppoe" | false;
    showStaticIPError?: boolean;
  }
}

export const goOnToWifi = () => sharedFunctions.configMasterNode("vantrel_nodes_setup/wifiSettings");

/** Waits for the node's internet line, and goes on. */
export async function checkLine(): Promise<void> {
  drive("checkConnection", {});
  if (await pollUntil(connectivityMonitor.testRouterOnline, { pause: 5000, limit: 60_000 }))
    await goOnToWifi();
  else navigate("vantrel_nodes_setup/wanNotDetected");
}

export function openIspForm(sandbox: Sandbox, view: "staticIP" | "pppoeDetected"): void {
  const again = () => openIspForm(sandbox, view);
  const routes = {
    NEXT: checkLine,
    WITHOUTINTERNET: goOnToWifi,
    UNPLUGGED: () => navigate("vantrel_nodes_setup/wanNotDetected"),
    EXTRACABLE: () => navigate("vantrel_nodes_setup/extraCable"),
    WHATISIPADDRESS: () => drive("ipAddressModal", { BACK: again }),
    VLAN: () => drive(view, routes, { pppoeHasVLAN: true }),
    NOVLAN: again,
    BACK() {
      sandbox.customInternetSettings = false;
      navigate("vantrel_nodes_setup/wanBehindRouter");
    },
  };
  drive(view, routes, { hasTriedSettings: view === "staticIP" && sandbox.showStaticIPError });
  sandbox.showStaticIPError = false;
}
