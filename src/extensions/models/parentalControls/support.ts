import { vrex } from "../../../corvex-lib/corvex-vrex";

/** The router keeps the rules as profiles of its content filter. */
export const hasNetworkSecurity = (): boolean => vrex.isServiceSupported("/networksecurity/NetworkSecurity");

/** Parental controls and the two detections are switched one by one. */
export const hasNetworkSecurity3 = (): boolean =>
  vrex.isServiceSupported("/networksecurity/NetworkSecurity3");
