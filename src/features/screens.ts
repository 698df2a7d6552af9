import { withTools } from "./widgets";

/**
 * Every view path that exists. A row, tile, link or button whose screen is not here is not shown;
 * adding a screen adds a line.
 */
const screens = ["vantrel_login"];

/** Screens for developers. */
const tools = ["vantrel_home_devices", "vantrel_home_devices/device", "vantrel_parts"];

const known: ReadonlySet<string> = new Set([...screens, ...(withTools ? tools : [])]);

export const screenExists = (path: string): boolean => known.has(path);
