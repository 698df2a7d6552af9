/*
 * Runs lists of good and bad values through failuresOf, with rule sets taken from ruleSet or built
 * by ruleSetInterop. Rules that depend on other settings read them from the attributes in a row's
 * last column. A separate test pins the wording of a failure and that only the first one is told.
 */
import { expect, it } from "vitest";
import { failuresOf, type RuleSet, ruleSet, ruleSetInterop } from ".";

const network = {
  ipAddress: "192.168.1.1",
  subnetMask: "255.255.255.0",
  minAllowedDHCPLeaseMinutes: 1,
  maxAllowedDHCPLeaseMinutes: 525_600,
  dhcpSettings: { maxUsersLimit: 245 },
};
const interop = (name: keyof typeof ruleSetInterop) => ruleSetInterop[name]("computeValue");

// Rows probe both sides of a limit, such as 1500 and 1501. Among the new passwords, one lacks a
// capital, one a symbol and one a digit; the last has 4 + 61 = 65 characters.
it.each<[string, RuleSet, string[], string[], object?]>([
  [
    "an address",
    ruleSet.ipAddress,
    ["", "192.168.1.20"],
    ["0.0.0.0", "127.0.0.1", "224.0.0.1", "1.2.3", "1.2.3.256", "1.2.3.040"],
  ],
  ["a required address", ruleSet.ipAddressRequired, ["8.8.8.8"], [""]],
  [
    "a mask",
    ruleSet.subnetMask,
    ["255.255.255.0", "255.255.252.0"],
    ["255.0.255.0", "0.0.0.0", "255.255.255"],
  ],
  [
    "a MAC address",
    { macAddress: true },
    ["70:B3:D5:30:01:10", "70B3D5300110"],
    ["01:00:5E:00:00:01", "70:B3", "00:00:00:00:00:00"],
  ],
  ["a VLAN", ruleSet.vlanID, ["", "1", "4094"], ["0", "4095", "12a"]],
  ["seconds to redial", ruleSet.reconnectAfterSeconds, ["20", "180"], ["", "19", "181"]],
  ["an MTU", interop("mtu"), ["0", "576", "1500"], ["575", "1501"], { wanType: "DHCP" }],
  ["an MTU over PPPoE", interop("mtu"), ["1492"], ["1493"], { wanType: "PPPoE" }],
  [
    "the router's address",
    interop("lanSettingsIpAddress"),
    ["192.168.1.1", "10.0.0.1"],
    ["8.8.8.8", "192.168.1.0", "192.168.1.255"],
    network,
  ],
  [
    "a client's address",
    interop("ipAddressLocal"),
    ["192.168.1.10"],
    ["192.168.2.10", "192.168.1.1"],
    network,
  ],
  ["a number of clients", interop("maxUsers"), ["1", "245"], ["0", "246", ""], network],
  ["a lease", interop("leaseTime"), ["1", "525600"], ["0", "525601"], network],
  [
    "a new password",
    interop("adminPassword"),
    ["Sail-away-26"],
    ["", "sail-away-26", "Sailaway2026", "Sail-away", `Aa1-${"x".repeat(61)}`],
  ],
  ["a password in use", ruleSet.adminPassword, ["admin"], [""]],
])("%s", (_what, rules, good, bad, attributes = {}) => {
  const refused = (value: string) => failuresOf(rules, value, "", attributes).length > 0;
  // Filtering leaves just the misjudged values, so a failing run names them.
  expect(good.filter(refused)).toEqual([]);
  expect(bad.filter((value) => !refused(value))).toEqual([]);
});

it("tells the first failure, with its limits", () => {
  // PPPoE takes 8 bytes of each 1500-byte packet, so the message must say 1492.
  expect(failuresOf(interop("mtu"), "9000", "mtu", { wanType: "PPPoE" })).toEqual([
    "Enter a number from 576 to 1492.",
  ]);
  expect(failuresOf(interop("adminPassword"), "short", "", {})).toHaveLength(1);
});
