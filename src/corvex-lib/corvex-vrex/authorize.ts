import { cloudHeaders, cloudUrl, networkHeader } from "../../vrex-js/cloud-rest/auth";
import type { Authorize, AuthValue, RequestSettings, Route } from "./contract";
import { isOnHttps } from "./knownOnHttps";

const as = (credentials: string): Record<string, string> => ({ "X-VREX-Authorization": credentials });

export const routerUrl = ({ address, scheme = "https" }: Route): string => `${scheme}://${address}/VREX/`;

const basic = (password: string): string =>
  `Basic ${btoa(String.fromCharCode(...new TextEncoder().encode(`admin:${password}`)))}`;

/**
 * Sets a request's URL and credentials. A password goes only to the local router; a network id routes through the
 * cloud; a token without one goes to the owner's local router.
 */
export const authorizeAs =
  (value: AuthValue): Authorize =>
  ({ url }) => {
    if (!value) return { headers: {} };
    if (typeof value === "string") return { headers: as(basic(value)) };
    if (value.networkId || !url) return { url: `${cloudUrl()}/VREX/`, headers: cloudHeaders(value) };
    return { headers: value.token ? as(`Token ${value.token}`) : {} };
  };

export const hasCredentials = ({ headers }: RequestSettings): boolean => Object.keys(headers).length > 0;

export const isRelayed = ({ url }: RequestSettings): boolean => url.startsWith(cloudUrl());

/** Identifies the router that a request goes to, whatever its credentials. */
export const destination = ({ url, headers }: RequestSettings): string =>
  `${url} ${headers[networkHeader] ?? ""}`;

/** Upgrades a request with credentials to HTTPS if its router has ever answered on HTTPS. */
export function keepOnHttps(settings: RequestSettings, serialNumber: string | undefined): RequestSettings {
  const isOpen = settings.url.startsWith("http:") && hasCredentials(settings);
  return isOpen && isOnHttps(serialNumber)
    ? { ...settings, url: settings.url.replace("http:", "https:") }
    : settings;
}
