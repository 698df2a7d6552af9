import { vrex } from "../../corvex-lib/corvex-vrex";
import { navigate } from "../../runtime/navigate";
import { sleep } from "../../runtime/sleep";
import { local, session } from "../../runtime/store";
import { Failure, failureOf } from "../../vrex-js/failure";
import { requestTo } from "../discoveredRouters/requestTo";
import { associatedNetworks } from "../models/account";
import { radioCollection } from "../models/wireless/radioCollection";
import type { Authentication } from "./authentication";
import { named } from "./cloudFailures";
import { overConnection } from "./connectionCheck";
import { notYet, patiently } from "./finish";
import { isAboutToken } from "./freshToken";
import { leaveLostNetwork } from "./lostNetwork";

/** Milliseconds until the stored network is looked for in the account */
const lookAfter = 10_000;

/** A new network takes this long to show up in the account. */
const listingTime = 5000;

export async function checkNetworks(auth: Authentication): Promise<void> {
  const { nativeCommunicationsManager } = auth.sandbox;
  if ((await isUnowned(auth)) && (await cloudGetNetworkAssociation(auth))) {
    navigate("vantrel_login/confirmRouterAssociation");
    nativeCommunicationsManager.sendToNative("dismissNetworkSelect");
  } else await chooseNetwork(auth);
}

/** Whether the router at home could join the account. One that is not set up yet leads nowhere. */
async function isUnowned(auth: Authentication): Promise<boolean> {
  const { connectivity } = auth.sandbox;
  if (!connectivity.local?.service.isConfigured) return false;
  const isNew = auth.setup || session.get("restartFromSetup") !== null;
  const isOwned = await patiently(auth, connectivity.checkIfOwned).then(
    ({ output }) => output.isOwnedNetwork === true,
    // Only an answer makes a new router of the one at home.
    () => !isNew,
  );
  if (isOwned || session.get("shouldSkipAssociate") !== null) return false;
  const isReplaced = connectivity.local.info.serialNumber === local.get("replacedRouter");
  return isNew || !(isReplaced || (await isBesideOwn(auth)));
}

/**
 * Any device can answer first where the phone's gateway does not. It is not the home's beside a router of the account,
 * nor on a Wi-Fi that the account lists by its name, while the cloud reaches the router of that network.
 */
async function isBesideOwn({ sandbox }: Authentication): Promise<boolean> {
  const { connectivity, discoveredRouters } = sandbox;
  const { local } = connectivity;
  if (local === discoveredRouters.getGateway()) return false;
  await associatedNetworks.fetch({ isQuiet: true }).catch(() => {});
  const own = associatedNetworks.map((model) => model.get(networkPath));
  const others = discoveredRouters.getAdminable().filter((router) => router !== local);
  if (others.some(({ info }) => own.some((network) => network.routerSerialNumber === info.serialNumber)))
    return true;
  const ssid = await connectivity.getSSID();
  const here = own.filter(({ friendlyName }) => friendlyName && friendlyName === ssid);
  const answers = await Promise.all(here.map(({ networkId }) => connectivity.isNetworkOnline(networkId)));
  return answers.includes(true);
}

/** An account with one network has nothing to choose. */
async function chooseNetwork(auth: Authentication): Promise<void> {
  const { connectivity, nativeCommunicationsManager, uiInterface } = auth.sandbox;
  const { networkId } = connectivity.getCredentials();
  if (networkId && networkId !== "local") {
    // Beneath the dashboard, or whatever says that the home is offline. The iPhone's host looks itself.
    if (!nativeCommunicationsManager.getVersion())
      setTimeout(() => void leaveLostNetwork(auth.sandbox), lookAfter);
  } else {
    await associatedNetworks.fetch({ isQuiet: true }).catch(explain);
    const network =
      associatedNetworks.length === 1 ? associatedNetworks.at(0)?.getAt(networkPath) : undefined;
    const only = network as
      | { networkId?: string; routerSerialNumber?: string; friendlyName?: string }
      | undefined;
    if (!only?.networkId) {
      uiInterface.hideSpinner();
      navigate("vantrel_login/networkSelect");
      return;
    }
    const { networkId, routerSerialNumber: serialNumber, friendlyName: name } = only;
    void connectivity.setCredentials({ networkId, serialNumber, routerFriendlyName: name });
    await connectivity.checkIfBehindRouter();
    nativeCommunicationsManager.sendInfoToNative({ type: "networkInfo", network: networkId, name });
  }
  const finish = () =>
    auth.finish(true).catch((failure: unknown) => {
      const { result = "" } = failureOf(failure);
      // Before the router has answered, it is the cloud's word for a home that has just gone offline.
      const isGone = /ErrorUnexpected/.test(result) && !connectivity.isLocal && !vrex.cache.deviceInfo;
      explain(isGone ? new Failure("lost") : failure);
    });
  await overConnection(auth.sandbox, "cloud", finish);
}

function explain(failure: unknown): never {
  const cause = named(failure);
  throw isAboutToken(failure) ? notYet(cause) : cause;
}

const networkPath = "networkAccountAssociation.network";

/**
 * True: the router at home is to be offered to the account. After a setup through the router's own web pages nobody
 * need be asked: it joins at once.
 */
export async function cloudGetNetworkAssociation(auth: Authentication): Promise<boolean> {
  const { connectivity, mintReport } = auth.sandbox;
  if (session.get("restartFromSetup") !== null) auth.setup = true;
  session.remove("restartFromSetup");
  const { adminPassword, token = "", serialNumber } = connectivity.getCredentials();
  const router = connectivity.local?.info.serialNumber;
  // The account's token is only for the router that was set up.
  if (!adminPassword || !auth.setup || !router || router !== serialNumber) return true;

  const friendlyName = session.get("setupSsid");
  const request = { ownerSessionToken: token, ...(friendlyName && { friendlyName }) };
  try {
    const way = { ...requestTo(connectivity.local, adminPassword), noRetries: true };
    const { output } = await vrex.sendLocal("/ownednetwork/SetNetworkOwner", request, way);
    if (!output.ownedNetworkID) return true;
    void connectivity.setCredentials({ networkId: output.ownedNetworkID, serialNumber: router });
    await sleep(listingTime);
    await radioCollection.updateSSIDInCloud();
    return false;
  } catch (failure) {
    const { error } = failureOf(failure);
    if (error) {
      const rawResp = JSON.parse(JSON.stringify(failure));
      mintReport.logEvent("SetNetworkOwner failed", { rawResp, friendlyName });
    }
    return error !== undefined;
  } finally {
    session.remove("setupSsid");
  }
}
