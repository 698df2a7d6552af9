import * as v from "valibot";
import { type Infer, oneOf } from "../../../runtime/schema";
import { type ActionsOf, read, write } from "../family";

export const SetMacFilterRequest = v.object({
  macFilterMode: oneOf<"Disabled" | "Allow" | "Deny">(),
  macAddresses: v.array(v.string()),
});
export type SetMacFilterRequest = Infer<typeof SetMacFilterRequest>;

export const MacFilterSettings = v.object({
  ...SetMacFilterRequest.entries,
  maxMACAddresses: v.optional(v.number()),
});
export type MacFilterSettings = Infer<typeof MacFilterSettings>;

export const actions = {
  /** In a transaction always the first member: elsewhere the router deadlocks. */
  "/macfilter/GetMACFilterSettings": read(MacFilterSettings),
  "/macfilter/SetMACFilterSettings": write<SetMacFilterRequest>(),
};

declare module "../actions" {
  interface VrexActions extends ActionsOf<typeof actions> {}
}
