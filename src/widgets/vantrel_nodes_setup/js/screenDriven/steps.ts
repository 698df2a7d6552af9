import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate, navigateUnchecked } from "../../../../runtime/navigate";
import type { Sandbox } from "../../../../runtime/sandbox";
import { local, session } from "../../../../runtime/store";
import { t } from "../../../../runtime/text/translate";
import { readAccountNetworks } from "../../../../shared/machines/setup/accountNetworks";
import { freshSetupContext } from "../../../../shared/machines/setup/context";
import { turnToNode } from "../../../../shared/machines/setup/reach";
import { setupWifiMachine } from "../../../../shared/machines/setupWifiMachine";
import { subMachineGenerator } from "../../../../shared/machines/subMachineGenerator";
import { setupHelper } from "../../../../shared/setupHelper";
import { setupState } from "../../../../shared/setupState";
import { drive } from "./drive";

/** Ends a setup that no setup machine runs, by a restart of the app. */
export function endSetup({ connectivity, discoveredRouters, nativeCommunicationsManager }: Sandbox): void {
  const serialNumber = connectivity.getRouterSerialNumber();
  const text = t("Logging in...");
  connectivity.dropOriginalCredentials();
  document.getElementById("rootSpinnerText")?.replaceChildren(text);
  local.set("rootSpinnerText", text);
  setupState.reset();
  nativeCommunicationsManager.sendStatusToNative("setupCompleted");
  connectivity.deleteRouterCache(serialNumber);
  discoveredRouters.clearCache(serialNumber);
  globalEvent.emit("restartApp");
}

/** Opens a view path. The steps from the account to the Wi-Fi get what their screens expect of a machine. */
export function openStep(sandbox: Sandbox, path: string): void {
  const steps: Record<string, () => unknown> = {
    signUp: () => drive("signUp", { LOGIN: to("login"), ADDPHONE: to("addPhoneNumber"), DONE: provision }),
    login: () =>
      drive("login", {
        BACK: to("signUp"),
        CREATEACCOUNT: to("signUp"),
        FORGOTPASSWORD: to("forgotPassword"),
        ADMINLOGIN: to("routerPassword"),
        DONE: provision,
      }),
    forgotPassword: () => drive("forgotPassword", { BACK: to("login"), signUp: to("signUp") }),
    addPhoneNumber: () => drive("addPhoneNumber", { DONE: provision }),
    cloudProvisioning: provision,
    routerPassword: () =>
      drive("routerPassword", {}, { parent: parentOf(sandbox) }).once(
        "setRouterPassword",
        to("wifiSettings"),
      ),
    wifiSettings: () => makeWifi(sandbox),
  };
  const to = (view: string) => () => openStep(sandbox, `vantrel_nodes_setup/${view}`);

  async function provision(): Promise<void> {
    const serialNumber = sandbox.connectivity.getRouterSerialNumber() ?? "";
    session.set("masterSerial", serialNumber);
    const screen = drive("cloudProvisioning", {});
    const status = await link(sandbox, serialNumber).then(
      () => "success",
      ({ status }: { status?: unknown }) => status,
    );
    screen.emit(status === "success" ? "finished" : "error");
    if (status === "success") to("wifiSettings")();
    // The helper has shown the start-over screen, and the user has answered it.
    else if (status === "retry" || status === "retryTmpWiFi") await provision();
    else navigate("vantrel_nodes_setup/startOver", { next: provision });
  }

  // The widget has no default screen.
  const view = path === "vantrel_nodes_setup" ? "wifiSettings" : path.replace("vantrel_nodes_setup/", "");
  const step = steps[view];
  if (step) step();
  else navigateUnchecked(path);
}

/** Links the node to the account. The sign-in to that has dropped the node from the credentials. */
async function link({ connectivity }: Sandbox, serialNumber: string): Promise<void> {
  await setupHelper.startCloudProvisioning();
  const networkID = (await readAccountNetworks()).findLast(
    (network) => network.routerSerialNumber === serialNumber,
  )?.networkId;
  if (!networkID) throw new Error("the account does not list the new network");
  connectivity.setOwnedNetworkId(networkID);
  await turnToNode({ ...freshSetupContext(), parent: { serialNumber, networkID } });
}

const parentOf = ({ connectivity }: Sandbox) => ({
  serialNumber: connectivity.getRouterSerialNumber(),
  services: vrex.cache.deviceInfo?.services,
});

/** The Wi-Fi machine asks for name and password, and makes the node the parent. */
function makeWifi(sandbox: Sandbox): void {
  // The node may have a new password since the route was decided.
  void sandbox.connectivity.checkIfBehindRouter();
  const parent = parentOf(sandbox);
  const fields = {
    parent,
    device: parent,
    isWifiSetup: true,
    isWithoutInternet: true,
    hasEnteredWifiSettings: false,
  };
  const send = (result: string) => {
    if (result !== "FINISHED")
      return navigate("vantrel_nodes_setup/startOver", { next: () => makeWifi(sandbox) });
    // An account needs the factory password no longer.
    const { connectivity } = sandbox;
    if (connectivity.getCredentials().loginType === "cloud") connectivity.deleteCredential("adminPassword");
    endSetup(sandbox);
  };
  subMachineGenerator(setupWifiMachine, { send }, { ...freshSetupContext(), ...fields });
}
