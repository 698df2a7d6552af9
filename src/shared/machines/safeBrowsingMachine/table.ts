import type { TableOf } from "../../../runtime/machine";
import type { parts, SafeBrowsingContext, SafeBrowsingEvent } from "./parts";

type State =
  | "idle"
  | "ready"
  | "off"
  | "openDNS"
  | "openDNSHome"
  | "fortinetDNS"
  | "save"
  | "finishSave"
  | "failSave"
  | "revert";

/** Also in `ready`: a draft keeps its unsaved choice over an `UPDATE`. */
const choosing = {
  OFF: { target: "off" },
  OPENDNS: { target: "openDNS" },
  OPENDNSHOME: { target: "openDNSHome" },
  FORTINET: { target: "fortinetDNS" },
  SAVE: { guard: "isNotOriginal", target: "save" },
} as const;

/** Safe browsing hands the DNS servers of a content filter to the router's clients. */
export const table: TableOf<SafeBrowsingContext, State, SafeBrowsingEvent, typeof parts> = {
  id: "SafeBrowsing",
  initial: "idle",
  on: { UPDATE: { target: "ready" } },
  states: {
    idle: { on: { READY: { target: "ready" } } },
    ready: { entry: ["setToDefault"], on: choosing },
    off: { entry: ["setToOff"], on: choosing },
    openDNS: { entry: ["setToOpenDNS"], on: choosing },
    openDNSHome: { entry: ["setToOpenDNSHome"], on: choosing },
    fortinetDNS: { entry: ["setToFortinetDNS"], on: choosing },
    save: { entry: ["save"], on: { DONE: { target: "finishSave" }, ERROR: { target: "failSave" } } },
    finishSave: { after: { 500: { target: "ready" } } },
    failSave: { after: { 500: { target: "revert" } } },
    revert: { entry: ["revert"], on: { READY: { target: "ready" } } },
  },
};
