import { vrex } from "../../../corvex-lib/corvex-vrex";
import type { OutputOf } from "../../../corvex-lib/corvex-vrex/actions";
import type { DiscoveredNode } from "../../../corvex-lib/corvex-vrex/actions/nodes/bluetooth";
import type { Parts } from "../../../runtime/machine";
import { countChildren, FoundNodes } from "../../bluetooth/foundNodes";
import { contactSupportMachine } from "../contactSupportMachine";
import type { SetupContext, SetupDevice } from "../setup/context";
import { splunkMachineLogging } from "../splunkMachineLogging";
import { subMachineGenerator } from "../subMachineGenerator";
import { codeOf, giveUp, radioParts, resultQuery } from "../vrexBluetoothHelper";
import type { Event } from "./table";

type VersionInfo = OutputOf<"/nodes/btplyvo/BTGetVersionInfoResult">;

const scanSeconds = 10;
const mostVersionReads = 15;
/** A request whose answer was lost keeps the radio busy, and the next one is refused meanwhile. */
const patiently = { maxRetries: 3 };

/** Lasts until a run ends with a node. */
const found = new FoundNodes();

const log = (sendResult: string) => (context: SetupContext) =>
  splunkMachineLogging.logScan(context, { sendResult });

/** New nodes are appended to `children`; the first of them becomes `device`. */
function takeNodes(context: SetupContext, discovery: readonly DiscoveredNode[]): void {
  const { children } = context;
  const known = children.length;
  for (const entry of discovery) {
    const node: SetupDevice = { macAddress: entry.address, ...entry, isChild: true };
    const isKnown = children.some(({ macAddress }) => macAddress === node.macAddress);
    const refusal = isKnown ? "already in context.children" : undefined;
    if (node.macAddress && found.accepts(node, context.isChild === true, refusal)) children.push(node);
  }
  context.device = children[known] ?? {};
  countChildren(context);
}

export const parts = {
  actions: {
    ...radioParts.actions,
    logStart: log("START"),
    logNotFound: log("NOT FOUND"),
    logConfirm: log("CONFIRM"),
    logReject: log("REJECT"),

    keepScanId(context, { requestId }: { requestId?: string }) {
      context.scanId = requestId;
    },
    takeScanResult(context, { discovery = [] }: { discovery?: DiscoveredNode[] }, machine) {
      takeNodes(context, discovery);
      if (context.simpleSetup && discovery.length > 0) machine.send("FINISHED");
      else machine.send(context.device.macAddress ? "CONNECT" : "NOTFOUND");
    },
    takeVersionInfo: ({ device }, info: VersionInfo) => void Object.assign(device, info),
    contactSupport: (context, _data, machine) => subMachineGenerator(contactSupportMachine, machine, context),
    forgetRefusals({ device }) {
      if (device.macAddress) found.reset();
    },
  },

  guards: {
    ...radioParts.guards,
    hasChosenChild: ({ device }) => Boolean(device.macAddress && device.isChild),
    hasVersion: (_context, { isRunning }: VersionInfo) => !isRunning,
    isUnknownAction: (_context, failure: unknown) => codeOf(failure) === "_ErrorUnknownAction",
    hasReadEnough: ({ versionReads = 0 }) => versionReads >= mostVersionReads,
  },

  requests: {
    ...radioParts.requests,
    giveUp,
    async requestScan() {
      const action = "/nodes/bluetooth/BTRequestScanUnconfigured";
      return (await vrex.send(action, { duration: scanSeconds }, {}, patiently)).output;
    },
    async getScanResult(context) {
      const query = resultQuery(context, context.scanId);
      return (await vrex.send("/nodes/bluetooth/BTGetScanResult", query, {}, patiently)).output;
    },
    requestVersionInfo: () => vrex.send("/nodes/btplyvo/BTRequestGetVersionInfo"),
    async getVersionInfo(context) {
      context.versionReads = (context.versionReads ?? 0) + 1;
      context.device.address ??= context.device.macAddress;
      return (await vrex.send("/nodes/btplyvo/BTGetVersionInfoResult")).output;
    },
  },
} satisfies Parts<SetupContext, Event>;
