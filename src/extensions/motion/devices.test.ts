/*
 * Checks the order of the motion device list and its wireless field against the devices of a
 * started app.
 */
import { expect, test } from "vitest";
import { startApp } from "../../../testing/startApp";

test("nodes come before clients: by name, or as given when the wireless check is skipped", async () => {
  await startApp({ signedIn: "local" });
  const { deviceManager } = await import("../../corvex-lib/device-manager");
  const { byName, getOrganizedBotList } = await import("./devices");
  const nodes = [...deviceManager.nodes.getAll()].sort(byName).map(({ deviceID }) => deviceID);
  const client = deviceManager.devices.find(({ nodeType }) => !nodeType)?.deviceID ?? "";
  // The client goes in first and the nodes in reverse name order, so neither expected list equals
  // the input.
  const list = (skipWirelessBotCheck: boolean) =>
    getOrganizedBotList({ deviceIDs: [client, ...nodes.toReversed()], skipWirelessBotCheck }).devices;

  // With a single node both orders would be equal.
  expect(nodes.length).toBeGreaterThan(1);
  expect(list(false).map(({ id }) => id)).toEqual([...nodes, client]);
  expect(list(true).map(({ id }) => id)).toEqual([...nodes.toReversed(), client]);
  expect([list(false)[0]?.hasWirelessBots, list(true)[0]?.hasWirelessBots]).toEqual([false, undefined]);
});
