import {
  portRangeForwardingModel,
  portRangeForwardingRules,
  portRangeTriggeringModel,
  portRangeTriggeringRules,
  singlePortForwardingModel,
  singlePortForwardingRules,
} from "../../../extensions/models/firewall";
import type { AnyModel, VantrelCollection } from "../../../extensions/models/vantrelCollection";
import { text } from "../../../runtime/text/translate";

/** Any of the three lists. The screens address its rules by the field names of their kind. */
export type Rules = VantrelCollection<AnyModel, { maxRules: number; maxDescriptionLength: number }>;

/** What differs between the three kinds of port rule */
export interface Kind {
  name: "singlePortForwarding" | "portRangeForwarding" | "portRangeTriggering";
  title: string;
  emptyMessage: string;
  rules: Rules;
  Rule: { prototype: AnyModel };
  /** The port fields, two side by side */
  ports: readonly { heading?: string; fields: readonly [string, string] }[];
  /** The rule names a device and a protocol. */
  isForwarding: boolean;
}

export const singleForwarding: Kind = {
  name: "singlePortForwarding",
  title: text("Single Port Forwarding"),
  emptyMessage: text(
    "Add a rule if you would like to send traffic that comes into the router on a specific port to a specific port on a connected device.",
  ),
  rules: singlePortForwardingRules as unknown as Rules,
  Rule: singlePortForwardingModel,
  ports: [{ fields: ["externalPort", "internalPort"] }],
  isForwarding: true,
};

export const rangeForwarding: Kind = {
  name: "portRangeForwarding",
  title: text("Port Range Forwarding"),
  emptyMessage: text(
    "Add a rule if you would like to send traffic from a range of ports to a specific connected device.",
  ),
  rules: portRangeForwardingRules as unknown as Rules,
  Rule: portRangeForwardingModel,
  ports: [{ fields: ["firstExternalPort", "lastExternalPort"] }],
  isForwarding: true,
};

export const rangeTriggering: Kind = {
  name: "portRangeTriggering",
  title: text("Port Range Triggering"),
  emptyMessage: text(
    "Add a rule if you would like the router to remember the port a specific device uses when sending data to the internet. Data that returns through that port will be routed back to that device.",
  ),
  rules: portRangeTriggeringRules as unknown as Rules,
  Rule: portRangeTriggeringModel,
  ports: [
    { heading: text("Triggered Range"), fields: ["firstTriggerPort", "lastTriggerPort"] },
    { heading: text("Forwarded Range"), fields: ["firstForwardedPort", "lastForwardedPort"] },
  ],
  isForwarding: false,
};

export const listPath = ({ name }: Kind) => `vantrel_port_settings/${name}View` as const;
export const editorPath = ({ name }: Kind) => `vantrel_port_settings/${name}RuleView` as const;
