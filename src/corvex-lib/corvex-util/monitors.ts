import { pollUntil } from "../../runtime/poll";
import { vrex } from "../corvex-vrex";
import { hasLine } from "../corvex-vrex/line";

export const connectivityMonitor = {
  // The last reports; each is true until one says otherwise.
  isRouterOnline: true,
  isCloudOnline: true,
  isNetworkOnline: true,

  /** Whether the router answers now and has its internet line. Never rejects. */
  testRouterOnline: (): Promise<boolean> =>
    vrex.send("/router/GetWANStatus", {}, { noCaching: true, disablePause: true, timeout: 5000 }).then(
      ({ output }) => hasLine(output),
      () => false,
    ),

  /** After a restart the internet line comes up later than the Wi-Fi, where it comes up at all. Never rejects. */
  waitForLine: (): Promise<boolean> =>
    pollUntil(connectivityMonitor.testRouterOnline, { pause: 3000, limit: 90_000 }),
};
