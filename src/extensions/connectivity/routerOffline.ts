/*
 * Handles a push message about an offline router, provided that the network is the user's own or
 * belongs to the cloud account. Normally the internet-connection machine takes over with its
 * troubleshooting. If it cannot be loaded, the offline notice is shown at once and, for cloud
 * sign-ins, the network is then asked whether it is really down. The user's own router also
 * changes the flags of `connectivityMonitor`, while another router of the account gets only its
 * own notices.
 */
import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { associatedNetworks } from "../models/account/networks";
import { sendSuccessConnectivityChange } from "./onlineFlags";
import type { OfflineRouter } from "./overlays/dashboardHeralds";
import type { ConnectivityState } from "./state";

const log = (what: string) => console.log(`routerOfflineFromNotification ${what}`);

/** A push message says that a single router has gone offline. */
export async function routerOfflineFromNotification(
  state: ConnectivityState,
  push: OfflineRouter,
): Promise<void> {
  const { connectivity } = state.sandbox;
  const { networkId, friendlyName = "", model = "" } = push.networkDevice;
  // Without the check for undefined, a push that names no network would equal an own id that is
  // unknown too.
  const isOwn = networkId !== undefined && networkId === (await ownNetworkId(state));
  // The own network is tested first, which spares fetching the account's list.
  if (!networkId || !(isOwn || (await isOfAccount(state, networkId)))) return log("unknown network id");

  const machine = await connectivity.loadIceMachine().catch(() => undefined);
  if (!machine) return reactWithoutMachine(state, push, isOwn);
  const { isScreenUp, isOffline } = machine.context;
  // This comes before the credentials are changed, so a further push leaves open screens
  // undisturbed.
  if (isScreenUp || isOffline) return log("the offline screens are open already");
  if (isOwn) await connectivity.setCredentials({ networkId });
  machine.troubleshoot(networkId, { routerName: friendlyName, modelNumber: model });
}

/** The credentials of a local sign-in name no network: the router knows it. */
async function ownNetworkId(state: ConnectivityState): Promise<string | undefined> {
  const { networkId } = state.credentials.record;
  // A failed check is ignored: the id then stays undefined and the push does not count as the
  // user's own.
  if (!networkId && !state.ownedNetworkId) await state.sandbox.connectivity.checkIfOwned().catch(() => {});
  return networkId || state.ownedNetworkId;
}

async function isOfAccount({ credentials }: ConnectivityState, networkId: string): Promise<boolean> {
  if (credentials.record.loginType !== "cloud") return false;
  // If the fetch fails, the search below goes through whatever the list holds already.
  await associatedNetworks.fetch({ isQuiet: true }).catch(() => {});
  return associatedNetworks.models.some(({ id }) => id === networkId);
}

/** Heralds and overlays stand in when the internet-connection machine could not be loaded. */
async function reactWithoutMachine(
  state: ConnectivityState,
  push: OfflineRouter,
  isOwn: boolean,
): Promise<void> {
  const { connectivity } = state.sandbox;
  const showOffline = () => {
    log("fail case");
    if (!isOwn) return connectivity.failRouterOffline(push);
    vrex.setOptions({ supportedForCaching: { "/router/GetWANStatus": false } });
    onConnectivityChange(state);
  };
  // The notice does not wait for the network's answer. A local sign-in stops after it; a cloud
  // sign-in repeats it if the router is still offline, or takes it back.
  showOffline();
  if (state.credentials.record.loginType !== "cloud") return;
  log("getting router status");
  if (!(await connectivity.isNetworkOnline(push.networkDevice.networkId ?? ""))) return showOffline();
  log("router is back online");
  if (!isOwn) return connectivity.successRouterOnline(push);
  sendSuccessConnectivityChange({ isRouterOnline: true, isCloudOnline: true });
  connectivity.clearAlerts();
}

/** The signed-in router is offline. */
function onConnectivityChange(state: ConnectivityState): void {
  const { connectivity, uiInterface } = state.sandbox;
  // Both flags are set before the return below, so they are up to date even during a setup or an
  // interruption, when no notice is shown.
  connectivityMonitor.isRouterOnline = false;
  connectivityMonitor.isNetworkOnline = !connectivity.getConnection().none;
  const { isCloudOnline, isNetworkOnline } = connectivityMonitor;
  console.log(
    `CONNECTIVITY CHANGE:routerOnline=false:cloudOnline=${isCloudOnline}:networkOnline=${isNetworkOnline}`,
  );
  if (state.isSetup) console.log("setupConn onConnectivityChange");
  if (state.isSetup || state.isInterrupted) return;

  const { isBehindRouter } = connectivity;
  if (state.credentials.record.loginType === "cloud") {
    // Away from the router, with cloud and network online, this is false || false || false, so the
    // cloud stays open. At home it is blocked.
    connectivity.blockCloud = isBehindRouter || !isCloudOnline || !isNetworkOnline;
    if (isNetworkOnline || isBehindRouter) connectivity.failWanConnection();
    else console.error("NETWORK NOT ONLINE");
  } else if (isBehindRouter) {
    if (state.failedOnSideEffect) connectivity.clearAlertUI();
    state.failedOnSideEffect = false;
    connectivity.failWanConnectionDashboard();
  } else connectivity.failNetworkChanged();
  if (connectivity.local || connectivity.loggedIn === "cloud") connectivity.startConnectivityListener();
  uiInterface.hideSpinner();
}
