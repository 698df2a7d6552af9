/*
 * Reads and replaces the router's three lists of port rules. A write brings the whole list, which
 * is stored only after its checks have passed, so a refusal leaves the old one in force. The
 * different kinds of rule are first reduced to a protocol and a span of ports, so that one overlap
 * test serves them all.
 */
import type {
  PortProtocol,
  PortRangeForwardingRule,
  PortRangeTriggeringRule,
  SinglePortForwardingRule,
} from "../../../src/corvex-lib/corvex-vrex/actions/firewall";
import { isEqual } from "../../../src/runtime/paths";
import { isInSubnet } from "../addresses";
import { type Family, Refusal } from "../call";
import type { Router } from "../router";

/**
 * Both ends belong to the span; a single port 80 has 80 as first and last.
 */
interface Ports {
  protocol: PortProtocol;
  first: number;
  last: number;
}

const single = ({ protocol, externalPort }: SinglePortForwardingRule): Ports => ({
  protocol,
  first: externalPort,
  last: externalPort,
});
const range = ({ protocol, firstExternalPort, lastExternalPort }: PortRangeForwardingRule): Ports => ({
  protocol,
  first: firstExternalPort,
  last: lastExternalPort,
});
/**
 * Counted as both protocols, so two triggering rules clash by their ports alone.
 */
const trigger = ({ firstTriggerPort, lastTriggerPort }: PortRangeTriggeringRule): Ports => ({
  protocol: "Both",
  first: firstTriggerPort,
  last: lastTriggerPort,
});

/**
 * Two spans meet when each begins no later than the other ends: 80–90 and 90–100 share port 90,
 * while 80–89 and 90–100 share none.
 */
const share = (one: Ports, other: Ports): boolean =>
  (one.protocol === "Both" || other.protocol === "Both" || one.protocol === other.protocol) &&
  one.first <= other.last &&
  other.first <= one.last;

/** A port leads to one place only, also across the two lists of forwarded ports. */
function check(ports: Ports[], others: Ports[] = []): void {
  // Each rule is compared with those after it, which skips itself and pairs already seen, and then
  // with the whole other list. The other list is not tested within itself here.
  const overlaps = ports.some((one, index) =>
    [...ports.slice(index + 1), ...others].some((other) => share(one, other)),
  );
  if (overlaps) throw new Refusal("ErrorRulesOverlap");
}

function checkCount(rules: unknown[], { maxRules }: { maxRules: number }): void {
  if (rules.length > maxRules) throw new Refusal("ErrorTooManyRules");
}

/** Only new and changed rules count: after a move of the LAN the old ones are repaired one by one. */
function checkServers<Rule extends { internalServerIPAddress: string }>(
  { settings: { lan } }: Router,
  rules: Rule[],
  held: Rule[],
): void {
  // A rule is looked for anywhere in the old list, so a mere change of order makes none of them
  // count as new.
  const changed = rules.filter((rule) => !held.some((old) => isEqual(old, rule)));
  const isHere = (address: string) => isInSubnet(address, lan.ipAddress, lan.networkPrefixLength);
  if (changed.some((rule) => !isHere(rule.internalServerIPAddress))) {
    throw new Refusal("ErrorInvalidInternalServerIPAddress");
  }
}

export const firewall: Family = {
  "/firewall/GetSinglePortForwardingRules": ({ settings }) => settings.singlePorts,
  "/firewall/SetSinglePortForwardingRules": (router, { rules }) => {
    checkCount(rules, router.settings.singlePorts);
    checkServers(router, rules, router.settings.singlePorts.rules);
    // The new list is held against the stored ranges, but not against the single ports it is about
    // to replace.
    check(rules.map(single), router.settings.portRanges.rules.map(range));
    router.settings.singlePorts.rules = rules;
  },
  "/firewall/GetPortRangeForwardingRules": ({ settings }) => settings.portRanges,
  "/firewall/SetPortRangeForwardingRules": (router, { rules }) => {
    checkCount(rules, router.settings.portRanges);
    checkServers(router, rules, router.settings.portRanges.rules);
    check(rules.map(range), router.settings.singlePorts.rules.map(single));
    router.settings.portRanges.rules = rules;
  },
  "/firewall/GetPortRangeTriggeringRules": ({ settings }) => settings.portTriggers,
  "/firewall/SetPortRangeTriggeringRules": ({ settings }, { rules }) => {
    checkCount(rules, settings.portTriggers);
    // Triggers are compared only with each other; they may use ports that are also forwarded.
    check(rules.map(trigger));
    settings.portTriggers.rules = rules;
  },
};
