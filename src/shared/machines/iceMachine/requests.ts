import { isFailure, vrex } from "../../../corvex-lib/corvex-vrex";
import { networkInformation } from "../../../plugins/network-information";
import type { Sandbox } from "../../../runtime/sandbox";
import { sleep } from "../../../runtime/sleep";
import { testCloudApi, testCloudAvailability, testCloudOnline } from "./cloudTests";
import { hasIPv6Alone, type IceMachineContext, isLocalLogin, isWanConnected } from "./context";
import { flags } from "./flags";
import { checkPause } from "./guards";

const secondSearch = 60_000;
/** A router whose web server starts anew, as after a save, refuses connections for some seconds. */
const longestRefusal = 10_000;

type Request = (context: IceMachineContext) => Promise<unknown>;

export function createRequests({ connectivity, discoveredRouters }: Sandbox) {
  const requests = {
    askConnection: () => networkInformation.getInfo(),

    /**
     * A lost request proves nothing: who is silent is asked once more. Meanwhile the search may have found a router that
     * was still starting, or the way through the cloud, which a VPN leaves open.
     */
    readDeviceInfo: async ({ credentials: { loginType, networkId }, isScreenUp }) => {
      const read = (options = {}) =>
        vrex.send("/core/GetDeviceInfo", {}, { noCaching: true, auth: "admin", ...options });
      const patience = sleep(longestRefusal);
      try {
        return await read();
      } catch (failure) {
        if (!isFailure(failure) || failure.kind !== "lost") throw failure;
        const wasAtHome = connectivity.isBehindRouter;
        const isElsewhere =
          !wasAtHome ||
          (loginType === "cloud" && networkId && (await connectivity.isNetworkOnline(networkId)));
        if (isElsewhere) await discoveredRouters.search();
        else if (!isScreenUp) await patience;
        // A router that was silent for a while must not count as away for good.
        if (wasAtHome && !connectivity.isBehindRouter) setTimeout(connectivity.lookAgain, secondSearch);
        return read({ noRetries: true });
      }
    },

    /** The status that is kept stays meanwhile: others tell by it whether the router is in bridge mode. */
    readWanStatus: () => {
      const rejectResponse = { wanStatus: "Disconnected", wanIPv6Status: "Disconnected" };
      return vrex.send("/router/GetWANStatus", {}, {}, { maxRetries: 1, auth: "admin", rejectResponse });
    },

    /** A router that cannot tell is taken to have internet where it has a line: the cloud is asked next. */
    readInternetStatus: async () => {
      if (!vrex.isServiceSupported("/nodes/setup/Setup")) {
        return { result: "OK", output: { connectionStatus: "InternetConnected" } };
      }
      return vrex.send(
        "/nodes/setup/GetInternetConnectionStatus",
        {},
        {},
        {
          maxRetries: 3,
          retryDelay: 3000,
          auth: "admin",
          requiredResponse: { connectionStatus: "InternetConnected" },
        },
      );
    },

    checkOtherNetwork: async ({ otherNetwork }) =>
      otherNetwork !== undefined && connectivity.isNetworkOnline(otherNetwork.networkId),

    /** Changes nothing, so that the user can go on choosing meanwhile. */
    lookForInternet: async (context): Promise<boolean> => {
      await sleep(checkPause);
      if (context.currentState !== "offlineTroubleshooting") return false;
      if (context.otherNetwork) return requests.checkOtherNetwork(context);
      // The sign-in waits too, and without its token the router does not tell.
      if (!isLocalLogin(context) && !context.credentials.token) return testCloudAvailability();
      await requests.readDeviceInfo(context);
      const { output } = await requests.readWanStatus();
      if (hasIPv6Alone(output)) return true;
      await requests.readInternetStatus();
      return isWanConnected(output);
    },

    testCloudOnline,
    testCloudApi,

    waitForTurn: async ({ checkedAt }) => {
      // The phone's clock may have been set back.
      await sleep(Math.min(checkedAt + checkPause - Date.now(), checkPause));
      while (flags.isInterrupted) await sleep(1000);
    },
  } satisfies Record<string, Request>;
  return requests;
}
