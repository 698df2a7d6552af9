import { isFailure, vrex } from "../../../corvex-lib/corvex-vrex";
import { networkInformation } from "../../../plugins/network-information";
import type { Sandbox } from "../../../runtime/sandbox";
import { sleep } from "../../../runtime/sleep";
import { testCloudApi, testCloudOnline } from "./cloudTests";
import type { IceMachineContext } from "./context";
import { flags } from "./flags";
import { checkPause } from "./guards";

type Request = (context: IceMachineContext) => Promise<unknown>;

export const createRequests = ({ connectivity, discoveredRouters }: Sandbox) =>
  ({
    askConnection: () => networkInformation.getInfo(),

    /** A router that was still starting when the app looked for it may be there by now. */
    readDeviceInfo: async () => {
      const read = () => vrex.send("/core/GetDeviceInfo", {}, { noCaching: true });
      try {
        return await read();
      } catch (failure) {
        const isLost = isFailure(failure) && failure.kind === "lost";
        if (!isLost || connectivity.isBehindRouter) throw failure;
        await discoveredRouters.search();
        if (!connectivity.isBehindRouter) throw failure;
        return read();
      }
    },

    /** The status that is kept stays meanwhile: others tell by it whether the router is in bridge mode. */
    readWanStatus: () => {
      const rejectResponse = { wanStatus: "Disconnected" };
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

    testCloudOnline,
    testCloudApi,

    waitForTurn: async ({ checkedAt }) => {
      await sleep(checkedAt + checkPause - Date.now());
      while (flags.isInterrupted) await sleep(1000);
    },
  }) satisfies Record<string, Request>;
