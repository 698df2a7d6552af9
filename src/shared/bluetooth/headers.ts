import { baseUrl } from "../../corvex-lib/corvex-vrex/actions";
import { settings } from "../../runtime/settings";

// The header lines of a request to an unconfigured node. None has a blank after its colon.
export const HOST = `Host:${new URL(settings.website).host}`;
/** The action's path follows it. */
export const BASE_ACTION = `X-VREX-Action:${baseUrl}`;
export const CONTENT_TYPE = "Content-Type:application/json; charset=utf-8";
/** Holds the factory password: never log it. */
export const AUTH = `X-VREX-Authorization:Basic ${btoa(`admin:${settings.factoryAdminPassword}`)}`;
