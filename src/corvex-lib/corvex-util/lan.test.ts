/*
 * Checks, on literal addresses and without asking a router, how many clients fit from a start
 * address and how a changed address and mask turn into a request.
 */
import { expect, it } from "vitest";
import { completeLANSettings, getMaxUsersLimit, lanSettingsRequest } from "./lan";

const mask = "255.255.255.0";

// 245 is .10 to .254, since the count stops short of .255; 90 is .10 to .99.
it.each([
  ["192.168.1.1", "192.168.1.10", 245],
  // The router's own address ends the range.
  ["192.168.1.100", "192.168.1.10", 90],
  ["192.168.1.1", "192.168.2.10", 0],
])("behind %s, %s clients fit from %s on", (router, first, limit) => {
  expect(getMaxUsersLimit(router, first, mask)).toBe(limit);
});

it("reserved addresses move with the router, others stay", () => {
  const reservation = (ipAddress: string) => ({
    macAddress: "70:B3:D5:00:00:01",
    ipAddress,
    description: "TV",
  });
  const settings = completeLANSettings({
    ipAddress: "192.168.1.1",
    networkPrefixLength: 24,
    minNetworkPrefixLength: 16,
    maxNetworkPrefixLength: 30,
    hostName: "Home",
    minAllowedDHCPLeaseMinutes: 1,
    maxAllowedDHCPLeaseMinutes: 9999,
    maxDHCPReservationDescriptionLength: 63,
    isDHCPEnabled: true,
    dhcpSettings: {
      leaseMinutes: 1440,
      firstClientIPAddress: "192.168.1.10",
      lastClientIPAddress: "192.168.1.254",
      reservations: [reservation("192.168.1.20"), reservation("172.16.0.9")],
    },
  });
  // The spread still carries prefix length 24, so the 16 expected below can only come from the new
  // mask.
  const { dhcpSettings, networkPrefixLength } = lanSettingsRequest(settings, {
    ...settings,
    ipAddress: "10.0.0.1",
    subnetMask: "255.255.0.0",
  });
  // The first keeps its offset of 20 in the new network; the second lay outside the old one.
  expect(dhcpSettings?.reservations.map(({ ipAddress }) => ipAddress)).toEqual(["10.0.0.20", "172.16.0.9"]);
  expect(networkPrefixLength).toBe(16);
});
