import { type Answer, vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf } from "../../corvex-lib/corvex-vrex/actions";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { Failure, failureOf } from "../../vrex-js/failure";
import { ble } from "../bluetooth";
import { setupState, usualModel } from "../setupState";
import { classOf } from "./errors";
import { nimbraList } from "./nimbraList";
import { log, retryPause, send, services } from "./transport";

const pair = <First extends ActionPath, Second extends ActionPath>(
  name: string,
  first: First,
  second: Second,
  startAfter: number,
) => ({ name, first, second, startAfter });

/** What the parent does with its own radio: a request, and after some milliseconds the query of its result */
export const pairs = {
  scan: pair(
    "BT Scan",
    "/nodes/bluetooth/BTRequestScanUnconfigured",
    "/nodes/bluetooth/BTGetScanResult",
    25_000,
  ),
  connect: pair(
    "BT Connect",
    "/nodes/bluetooth/BTRequestConnect",
    "/nodes/bluetooth/BTGetConnectResult",
    10_000,
  ),
  version: pair("", "/nodes/btplyvo/BTRequestGetVersionInfo", "/nodes/btplyvo/BTGetVersionInfoResult", 5000),
  disconnect: pair(
    "BT Disconnect",
    "/nodes/bluetooth/BTRequestDisconnect",
    "/nodes/bluetooth/BTGetDisconnectResult",
    5000,
  ),
  pin: pair("BT PIN", "/nodes/plyvo/BTRequestGetPlyvoPIN", "/nodes/plyvo/BTGetPlyvoPINResult", 25_000),
  client: pair(
    "BT Start Client",
    "/nodes/plyvo/BTRequestStartPlyvoClient",
    "/nodes/plyvo/BTGetStartPlyvoClientResult",
    30_000,
  ),
};

const mostErrors = 5;
const mostReconnections = 5;
const BT_NTH_NODE_MAX_SCAN_TIME = 20;

/** The errors of all pairs together. A success does not reset it. */
let n2nCount = 0;
/** The reconnections under way, each caused by the one before */
let reconnections = 0;

/**
 * Runs a pair. Gives nothing when the node had to be connected again instead. While the child restarts, a failed
 * query leaves the promise open: the reboot handling carries the flow on.
 */
export async function n2n<First extends ActionPath, Second extends ActionPath>(
  relayed: ReturnType<typeof pair<First, Second>>,
  payload: RequestOf<First>,
): Promise<Answer<OutputOf<Second>> | undefined> {
  const { name, first, second, startAfter } = relayed;
  log("info", `N2N: ${name}`, Object.keys(payload as object), startAfter);
  let query: object | undefined;
  for (;;) {
    try {
      if (!query) {
        const { output } = await send(first, payload, "vrex");
        const { requestId } = (output ?? {}) as { requestId?: string };
        query = requestId === undefined ? {} : { requestId };
        await sleep(startAfter);
      }
      return await send(second, query as RequestOf<Second>, "vrex");
    } catch (failure) {
      if (query && first === pairs.disconnect.first) return undefined;
      if (query && ble.get("isChildNodeRestarting")) return new Promise(() => {});
      const reaction = judge(failure);
      await sleep(retryPause);
      if (reaction === "RETRY") query = undefined;
      if (reaction === "RESTART") return reconnect(failure);
    }
  }
}

/** Counts a failure, and throws when it ends its pair. */
function judge(failure: unknown): "POLL" | "RETRY" | "RESTART" {
  n2nCount = n2nCount < mostErrors ? n2nCount + 1 : 0;
  if (n2nCount === 0) throw new Failure("lost", { result: "BT failure" });
  const reaction = classOf(failure);
  if (reaction === "IGNORE")
    throw Object.assign(new Failure("refused", { error: "unsupported" }), { unsupported: true });
  if (reaction === "QUIT" || !reaction) throw failure;
  return reaction;
}

async function reconnect(cause: unknown): Promise<undefined> {
  if (reconnections >= mostReconnections) throw cause;
  n2nCount = 0;
  reconnections++;
  await connect().finally(() => reconnections--);
}

/** Rejects with false when the parent finds no node. `duration` in seconds. */
export async function scan(duration = ble.get("nth") ? BT_NTH_NODE_MAX_SCAN_TIME : 10): Promise<true> {
  nimbraList.refreshBlacklist();
  ble.updateBleConnectionTracking({ requestedScanMethod: "N2N", isScanning: true });
  const answer = await n2n(pairs.scan, { duration }).catch(() => undefined);
  ble.updateBleConnectionTracking({ isScanning: false });
  const { discovery = [] } = answer?.output ?? {};
  if (discovery.length === 0) return Promise.reject(false);
  nimbraList.set(discovery);
  return true;
}

/** Has the parent connect to the list's current node or, if that is out of reach, to the first one after it that answers. */
export async function connect(): Promise<void> {
  for (let tried = 1; !(await connectToCurrent()); tried++) {
    nimbraList.next();
    if (tried >= nimbraList.length) throw new Failure("lost", { error: "no node answers" });
  }
  await readVersion();
}

async function connectToCurrent(): Promise<boolean> {
  const node = nimbraList.current();
  if (!node) throw new Failure("missing", { error: "no device address" });
  const { macAddress: address, rssi } = node;
  const details = { rssi, btConnectionType: "N2N" } as const;
  session.set("nthNodeMAC", address);
  const answer = await n2n(pairs.connect, { macAddress: address }).catch((failure: unknown) => {
    throw Object.assign(failureOf(failure), details);
  });
  // A reconnection has done the work.
  if (!answer) return true;

  const { mintReport } = services();
  const message = { ...answer, ...details };
  const isconnected = answer.output.status === "Connected";
  ble.updateBleConnectionTracking({ btConnectionType: "N2N", isconnected, ...(isconnected && { address }) });
  if (isconnected) {
    mintReport.logEvent("NS: BL - able to connect to node", { message });
    setupState.set({ address }, { silent: true });
  } else {
    nimbraList.blacklist(address);
    mintReport.logEvent("NS: BL - unable to connect to node", {
      message: { ...message, from: "connect, no result info" },
    });
  }
  return isconnected;
}

async function readVersion(): Promise<void> {
  const answer = await n2n(pairs.version, {}).catch((failure: unknown) => {
    if ("unsupported" in failureOf(failure))
      log("warn", "The child or the parent does not support the version request");
  });
  const { modelNumber, hardwareVersion = "1" } = answer?.output ?? {};
  session.set("modelNumber", modelNumber ?? usualModel);
  if (!modelNumber) return;
  session.set("hardwareVersion", hardwareVersion);
  setupState.set({ modelNumber });
  services().productConfig.init(modelNumber, hardwareVersion);
}

/** A parent without `Bluetooth2` has to be told which node is meant. */
export function dropLink(): Promise<unknown> {
  const knowsNode = vrex.isServiceSupported("/nodes/bluetooth/Bluetooth2");
  return n2n(pairs.disconnect, knowsNode ? {} : { macAddress: session.get("nthNodeMAC") ?? "" });
}

export function disconnect(): Promise<unknown> {
  ble.updateBleConnectionTracking({ isconnected: false });
  setupState.unset("address", { silent: true });
  return dropLink();
}
