import type { DeviceEntry } from "../../src/corvex-lib/corvex-vrex/actions/devicelist";
import type { UpdatePhase, UpdateProgress } from "../../src/corvex-lib/corvex-vrex/actions/firmwareupdate";
import { featureState } from "../featureState";
import type { Router } from "./router";

export interface FirmwareState {
  /** The version on offer, by device id */
  offers: Record<string, string>;
  /** How the next run ends */
  ending: "succeeds" | "fails" | "staysAway";
  /** Seconds for which the router says "Idle" before it begins */
  hesitation?: number;
  /** Seconds after the parent until the child nodes run their new version */
  childDelay?: number;
  /** A service that the new firmware brings */
  newService?: string | undefined;
  progress: UpdateProgress;
}

export const firmwareOf = featureState(
  "firmware",
  (_: Router): FirmwareState => ({ offers: {}, ending: "succeeds", progress: { phase: "Idle", percent: 0 } }),
);

/** The percentage at which each phase begins */
const phases: [number, UpdatePhase][] = [
  [80, "Rebooting"],
  [55, "Installing"],
  [25, "Downloading"],
  [10, "Checking"],
  [0, "StartingDownload"],
];
const step = 5;

/** Also those that are off. A single router is its only one. */
export const nodesOf = ({ devices }: Router): DeviceEntry[] =>
  devices.entries.filter(({ isAuthority, nodeType }) => isAuthority || nodeType);

export const updatableNodes = (router: Router): DeviceEntry[] =>
  nodesOf(router).filter(({ connections }) => connections.length > 0);

export function startUpdate(router: Router): void {
  const { hesitation = 0 } = firmwareOf(router);
  if (hesitation > 0) router.world.clock.after(hesitation * 1000, () => runUpdate(router));
  else runUpdate(router);
}

function runUpdate(router: Router, percent = 0): void {
  const firmware = firmwareOf(router);
  const phase = phases.find(([start]) => percent >= start)?.[1] ?? "Idle";
  const hasFailed = phase === "Installing" ? firmware.ending === "fails" : percent < 55 && !router.isOnline;
  firmware.progress = { phase: hasFailed ? "Failed" : phase, percent };
  if (hasFailed) return;
  if (percent >= 100) finish(router);
  else router.world.clock.after((router.timing.update * step) / 100, () => runUpdate(router, percent + step));
}

function finish(router: Router): void {
  const firmware = firmwareOf(router);
  const nodes = updatableNodes(router);
  const { childDelay = 0 } = firmware;
  if (childDelay > 0) router.world.clock.after(childDelay * 1000, () => install(router, nodes));
  install(router, childDelay > 0 ? nodes.filter(({ isAuthority }) => isAuthority) : nodes);
  if (firmware.newService) router.services.add(firmware.newService);
  firmware.progress = { phase: "Idle", percent: 0 };
  router.restart(firmware.ending === "staysAway" ? Number.POSITIVE_INFINITY : undefined);
}

function install(router: Router, nodes: readonly DeviceEntry[]): void {
  const { offers } = firmwareOf(router);
  for (const node of nodes) {
    const firmwareVersion = offers[node.deviceID];
    if (!firmwareVersion) continue;
    node.unit = { ...node.unit, firmwareVersion };
    router.devices.touch(node);
    delete offers[node.deviceID];
  }
}
