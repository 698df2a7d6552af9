/*
 * Decides from two WAN status fields whether either reports a connection.
 */
import type { WanStatus } from "./actions/router";

type Line = Partial<Pick<WanStatus, "wanStatus" | "wanIPv6Status">>;

/** Some providers give IPv6 alone. */
export const hasLine = ({ wanStatus, wanIPv6Status }: Line): boolean =>
  wanStatus === "Connected" || wanIPv6Status === "Connected";
