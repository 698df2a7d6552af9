/*
 * Simulates the automatic choice of channels across the mesh. A start marks the scan as running
 * and sets a timer whose length depends on the number of nodes online; when it fires, one node's 5
 * GHz radio counts as moved. The channels are not stored but computed for each answer from the
 * radio settings and that moved node. Tests can make a scan endless or have the router hide it.
 */
import type { NodeChannels } from "../../../../src/corvex-lib/corvex-vrex/actions/nodes/setup";
import { featureState } from "../../../featureState";
import { type Family, Refusal } from "../../call";
import type { Router } from "../../router";

/**
 * In milliseconds: three nodes online take 150,000, or 210,000 when the scan is hidden.
 */
const timePerNode = 50_000;

export const channelScanOf = featureState("channelScan", (_: Router) => ({
  isRunning: false,
  /** The node whose 5 GHz radio the first scan has moved */
  movedNode: undefined as string | undefined,
  neverEnds: false,
  /** The router denies a running scan, and lists one node too few or none. */
  hides: undefined as "short" | "missing" | undefined,
}));

/**
 * The first node counts as online even without a connection.
 */
const onlineNodes = ({ devices }: Router) =>
  devices.nodes.filter(({ connections }, index) => index === 0 || connections.length > 0);

const channelsOf = (router: Router): NodeChannels[] =>
  onlineNodes(router).map(({ deviceID }) => ({
    deviceID,
    channels: router.settings.radios.radios.map(({ radioID, band, settings }) => {
      // Only the 5 GHz radio of the moved node differs: it reports 100 with DFS enabled and 149
      // without.
      const isMoved = radioID === "RADIO_5GHz" && deviceID === channelScanOf(router).movedNode;
      const better = router.settings.dfs.isDFSEnabled ? 100 : 149;
      // A channel of 0 is falsy and gives way to the usual one of the band, for instance 6 on 2.4
      // GHz.
      const usual = settings.channel || { "2.4GHz": 6, "5GHz": 36, "6GHz": 37 }[band];
      return { radioID, band, channel: isMoved ? better : usual };
    }),
  }));

export const channels: Family = {
  "/nodes/setup/StartAutoChannelSelection": (router, _, call) => {
    const scan = channelScanOf(router);
    if (scan.isRunning) throw new Refusal("ErrorAutoChannelSelectionAlreadyInProgress");
    scan.isRunning = true;
    call.interrupts("WirelessInterruption");
    // `isRunning` then stays true, so every later start is refused until something else resets it.
    if (scan.neverEnds) return;
    // One that hides its scan also takes longer than the app expects.
    const duration = onlineNodes(router).length * timePerNode + (scan.hides ? 60_000 : 0);
    router.world.clock.after(duration, () => {
      scan.isRunning = false;
      // Only the first finished scan picks a node, the last one online at that time; `??=` keeps
      // it through later scans.
      scan.movedNode ??= onlineNodes(router).at(-1)?.deviceID;
    });
  },
  "/nodes/setup/GetSelectedChannels": (router) => {
    const { isRunning, hides } = channelScanOf(router);
    const selectedChannels = channelsOf(router);
    // While a hidden scan runs, "short" drops the last node from the list and "missing" leaves out
    // the list altogether.
    if (!isRunning || !hides) return { isRunning, selectedChannels };
    return {
      isRunning: false,
      ...(hides === "short" && { selectedChannels: selectedChannels.slice(0, -1) }),
    };
  },
};
