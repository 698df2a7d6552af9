import { vrex } from "../../../corvex-lib/corvex-vrex";
import { networkInformation } from "../../../plugins/network-information";
import { testCloudApi, testCloudOnline } from "./cloudTests";
import type { IceMachineContext } from "./context";
import { flags } from "./flags";
import { checkPause } from "./guards";

type Request = (context: IceMachineContext) => Promise<unknown>;

const pause = (time: number) => new Promise((resolve) => setTimeout(resolve, time));

const internetStatus = "/nodes/setup/GetInternetConnectionStatus";

export const requests = {
  askConnection: () => networkInformation.getInfo(),

  readDeviceInfo: () => vrex.send("/core/GetDeviceInfo", {}, { noCaching: true }),

  readWanStatus: () => {
    vrex.cache.clear("/router/GetWANStatus");
    const rejectResponse = { wanStatus: "Disconnected" };
    return vrex.send("/router/GetWANStatus", {}, {}, { maxRetries: 1, auth: "admin", rejectResponse });
  },

  /** A router that cannot tell is taken to have internet where it has a line: the cloud is asked next. */
  readInternetStatus: async () => {
    if (!vrex.isServiceSupported("/nodes/setup/Setup")) {
      return { result: "OK", output: { connectionStatus: "InternetConnected" } };
    }
    vrex.cache.clear(internetStatus);
    return vrex.send(
      internetStatus,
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

  testCloudOnline,
  testCloudApi,

  waitForTurn: async ({ checkedAt }) => {
    await pause(checkedAt + checkPause - Date.now());
    while (flags.isInterrupted) await pause(1000);
  },
} satisfies Record<string, Request>;
