import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";

type OnlineFlags = Partial<Record<"isRouterOnline" | "isCloudOnline" | "isNetworkOnline", boolean>>;

/** Records what a request has shown about the connection. Flags that are not given keep their value. */
export function sendSuccessConnectivityChange(flags: OnlineFlags): void {
  Object.assign(connectivityMonitor, flags);
}
