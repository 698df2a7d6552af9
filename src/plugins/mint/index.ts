import { device, host } from "../../runtime/device";
import { callPlugin, hasPlugin } from "../shell";
import type { MintPlugin } from "./definitions";

export type * from "./definitions";

const service = "MintPlugin";

export type Send = <Action extends keyof MintPlugin>(
  action: Action,
  ...args: Parameters<MintPlugin[Action]>
) => void;

/** On an iPhone the host has the kit. A plain browser has none. */
export function findMint(): Send | undefined {
  const bridge = device.os === "ios" ? host() : undefined;
  if (bridge)
    return (action, ...args) => bridge.receiveWebViewData({ type: "mint", key: action, data: args });
  if (!hasPlugin(service)) return undefined;
  return (action, ...args) => void callPlugin(service, action, ...args).catch(() => {});
}
