import { vrex } from "../corvex-vrex";

export const connectivityMonitor = {
  /** Whether the router answers now and has its internet line. Never rejects. */
  testRouterOnline: (): Promise<boolean> =>
    vrex.send("/router/GetWANStatus", {}, { noCaching: true, disablePause: true, timeout: 5000 }).then(
      ({ output }) => output.wanStatus === "Connected",
      () => false,
    ),
};
