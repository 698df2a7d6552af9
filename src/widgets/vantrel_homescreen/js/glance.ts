import { keptDevices, routerName } from "../../../extensions/ui/menu/routerName";
import type { Sandbox } from "../../../runtime/sandbox";
import { t } from "../../../runtime/text/translate";
import { lastSeenRouter } from "../../../shared/machines/iceMachine/lastSeen";

/** The home at a glance. What nobody knows yet is missing. */
export interface Glance {
  routerName: string | undefined;
  /** Devices online, without the router and its nodes */
  devices: number | undefined;
  isInBridgeMode: boolean;
}

export const glance = ({ connectivity }: Sandbox): Glance => ({
  routerName: routerName() ?? lastSeenRouter()?.routerName,
  devices: keptDevices()?.filter(
    ({ isOnline, isAuthority, nodeType }) => isOnline && !isAuthority && !nodeType,
  ).length,
  isInBridgeMode: connectivity.isInBridgeMode(),
});

export const nameless = () => t("Your router");
