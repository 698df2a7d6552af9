import { vrex } from "../../../corvex-lib/corvex-vrex";
import {
  type DnsFilter,
  dnsFilters,
  dnsModeOf,
  dnsModes,
  filterOf,
} from "../../../extensions/models/dnsMode";
import type { LanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import { findRouter } from "../../../extensions/saving/findRouter";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { services } from "../../../extensions/services";
import type { Parts } from "../../../runtime/machine";
import { hasFortinet } from "./fortinet";

export type Service = DnsFilter | "off";
export type SafeBrowsingEvent = "READY" | "UPDATE" | "SAVE" | "DONE" | "ERROR" | Uppercase<Service>;

export interface SafeBrowsingContext {
  /** The draft of the LAN settings that takes the choice. `READY` and `UPDATE` may bring another. */
  model: LanSettingsModel;
  hasFortinet: boolean;
  /** The choice in the draft */
  current: Service;
  /** The choice that the router holds */
  original: Service;
  /** The latest save */
  saving?: Promise<SaveResult>;
}

const savedServers = ({ model }: SafeBrowsingContext) => (model.source ?? model).attributes.dhcpSettings;

/** Going back to the router's choice restores its servers, which may be the user's own. */
const prepareToSave = (service: Service) => (context: SafeBrowsingContext) => {
  context.current = service;
  if (service === context.original) context.model.setDns(dnsModeOf(savedServers(context)));
  else if (service === "off") context.model.setDns(dnsModes.auto);
  else context.model.setDns(dnsModes.safeBrowsing, dnsFilters[service]);
};

export const parts = {
  actions: {
    setToDefault(context, draft?: LanSettingsModel) {
      context.model = draft ?? context.model;
      context.model.rebase();
      const { dnsMode, dhcpSettings } = context.model.attributes;
      context.current = (dnsMode === dnsModes.safeBrowsing && filterOf(dhcpSettings)) || "off";
      context.original = filterOf(savedServers(context)) ?? "off";
      context.hasFortinet = hasFortinet(vrex.cache.deviceInfo);
      console.log(`fortinet is ${context.hasFortinet ? "enabled" : "disabled"}`);
    },
    setToOff: prepareToSave("off"),
    setToOpenDNS: prepareToSave("openDNS"),
    setToOpenDNSHome: prepareToSave("openDNSHome"),
    setToFortinetDNS: prepareToSave("fortinet"),
    save(context, _, machine) {
      context.saving = runSave(context.model, { spinner: false, findRouter }).then((result) => {
        const { mintReport } = services();
        if (result.outcome === "saved") mintReport?.logEvent("SafeBrowsing: SAVED", {});
        else mintReport?.logEvent("SafeBrowsing: FAILED", { ...result.failure });
        machine.send(result.outcome === "saved" ? "DONE" : "ERROR");
        return result;
      });
    },
    revert({ model }, _, machine) {
      model.undo();
      machine.send("READY");
    },
  },
  guards: {
    isNotOriginal: ({ current, original }) => current !== original,
  },
} satisfies Parts<SafeBrowsingContext, SafeBrowsingEvent>;
