/**
 * How the values of settings read, in US English, translated when they are drawn. Import the one file that is
 * needed where size matters.
 */
export * from "./contentFilter";
export * from "./firewall";
export * from "./internet";
export * from "./wireless";
export * from "./wps";
