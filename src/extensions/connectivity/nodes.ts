import { type Answer, type RequestOptions, vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath } from "../../corvex-lib/corvex-vrex/actions";
import type { Port, PortId } from "../../corvex-lib/corvex-vrex/actions/nodes/setup";
import { navigate } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { Failure, failureOf } from "../../vrex-js/failure";
import { deviceMode } from "../models/coreModel";
import { nodesCollection } from "../models/devicelist/nodes";

/** How a setup sends requests to the node being set up. The default sends to the router in use. */
export type Send = (action: ActionPath, request: object, options?: RequestOptions) => Promise<Answer>;

const usual: Send = (action, request, options) => vrex.send(action, request as never, options);

const internetStatus = "/nodes/setup/GetInternetConnectionStatus";
const portStatus = "/nodes/setup/GetPortConnectionStatus";
const pollPause = 5000;
const repairTime = 120_000;

interface StatusOutput {
  connectionStatus?: string;
  portConnectionStatus?: Port[] | undefined;
  /** An older node names the one port that has a cable. */
  portId?: PortId | undefined;
}

/** Fails, with the node's `output`, when the node has no internet. */
export async function checkNodeInternet(send = usual, options?: RequestOptions): Promise<Answer> {
  const answer = await send(internetStatus, {}, options);
  const hasInternet = (answer.output as StatusOutput).connectionStatus === "InternetConnected";
  console.log(`nodeHasInternet: ${hasInternet}`);
  if (hasInternet) return answer;
  throw new Failure("refused", { output: answer.output });
}

/** Polls until the node has internet. At the timeout it rejects with the last answer. */
export async function pollCheckNodeInternet(
  seconds: number,
  send = usual,
  options?: RequestOptions,
): Promise<Answer> {
  const end = Date.now() + seconds * 1000;
  for (;;) {
    try {
      return await checkNodeInternet(send, options);
    } catch (failure) {
      if (Date.now() >= end) throw failure;
    }
    await sleep(pollPause);
  }
}

/** 0: no cable. 1: only the modem's. 2: more than one. Undefined: unknown or irrelevant, so the setup continues. */
export type CableCount = 0 | 1 | 2 | undefined;

/**
 * Finds the port with the modem's cable and, if wanted, tells the node that this one leads to the internet.
 * `supportedAction`: what a node that is reached over Bluetooth can be asked.
 */
export async function detectAndSetNodesWanPort(
  seconds: number,
  setsPort: boolean,
  send?: Send,
  options?: RequestOptions,
  supportedAction?: string,
): Promise<CableCount> {
  if (!send && !setsPort) return undefined;
  const ask = send ?? usual;
  const choosesPort = supportedAction
    ? supportedAction === portStatus
    : !vrex.isServiceSupported("/nodes/setup/Setup5") ||
      vrex.isServiceSupported("/nodes/setup/SelectableWAN");
  if (!choosesPort) {
    const { output } = (await ask(internetStatus, {}, options)) ?? {};
    return (output as StatusOutput | undefined)?.connectionStatus === "NoPortConnected" ? 0 : undefined;
  }

  const end = Date.now() + seconds * 1000;
  for (;;) {
    try {
      const { output } = (await ask(portStatus, {}, options)) ?? {};
      // Over Bluetooth a node returns no output for an action that it does not know.
      if (!output) return undefined;
      const ports = connectedPorts(output);
      if (ports.length > 1) return 2;
      const [port] = ports;
      if (port !== undefined) return setsPort ? await setPort(port, ask, options) : undefined;
      if (Date.now() >= end) {
        console.log(`no cable in any port after ${seconds} s`);
        return 0;
      }
    } catch (failure) {
      if (failureOf(failure).error === portNotSet || Date.now() >= end) throw failure;
    }
    await sleep(pollPause);
  }
}

/** The ports that have a cable, from either form of the answer */
export function connectedPorts({ portConnectionStatus, portId }: StatusOutput): PortId[] {
  if (!portConnectionStatus) return portId === undefined ? [] : [portId];
  return portConnectionStatus
    .filter(({ connectionState }) => connectionState === "Connected")
    .map((port) => port.portId);
}

const portNotSet = "the port to the internet could not be set";

/** The port that leads to the internet; undefined when the node does not tell. */
export async function readPort(send = usual, options?: RequestOptions): Promise<PortId | undefined> {
  const held = await send("/nodes/setup/GetWANPort", {}, options).catch(() => undefined);
  return (held?.output as StatusOutput | undefined)?.portId;
}

export async function setPort(portId: PortId, send = usual, options?: RequestOptions): Promise<1> {
  try {
    // Setting it takes the line down, and a router without a line refuses the account's token for the next write.
    const isSet = (await readPort(send, options)) === portId;
    if (!isSet) await send("/nodes/setup/SetWANPort", { portId }, options);
    return 1;
  } catch (cause) {
    throw new Failure(failureOf(cause).kind, { error: portNotSet });
  }
}

/**
 * A node that was set up in a browser may not be the parent of its mesh, and then refuses most requests. Resolves at
 * once where there is nothing to repair.
 */
export async function fixMasterMode(sandbox: Sandbox, location: string): Promise<void> {
  const { connectivity, globalEvent, mintReport, uiInterface } = sandbox;
  const mode = deviceMode.get("mode");
  // Other callers come here after the router has refused a request for this reason.
  const isNeeded = location !== "homescreen" || (mode !== "" && mode !== "Master");
  if (!connectivity.isNodesRouter || !isNeeded) return;

  const report = (what: string, data?: object) =>
    mintReport.logEvent(`fixMasterMode: ${what}`, { location, ...data });
  report("device not in master mode");
  const checking = t("There's a blip in your settings. Give us 30 seconds to see if we can fix it.");
  await uiInterface.during(checking, async (spinner) => {
    try {
      await deviceMode.save({ mode: "Master" }, { wait: true });
    } catch (failure) {
      // A request that was repeated because its answer got lost is refused like this.
      if (failureOf(failure).result !== "ErrorAlreadyMaster") {
        report("failed set to master", { failure });
        throw failure;
      }
      deviceMode.set("mode", "Master");
    }
    globalEvent.emit("uiInterruptionStarted");
    report("set to master");
    spinner.update(t("We can take care of this. It should take about 2 minutes to get you going again."));
    await sleep(repairTime);
  });
  globalEvent.emit("uiInterruptionFinished");
}

interface NodeNews {
  networkDevice?: Record<string, unknown>;
}

/** A push message about a node, as the push plugin hands it over or as it came */
export interface NodeNotification extends NodeNews {
  additionalData?: NodeNews;
}

const helpScreen = "vantrel_nodes_child_troubleshooting";
/** A push message is outside input: only these fields reach the screen. */
const helpFields = ["friendlyName", "ssid", "modelNumber", "hardwareVersion", "model", "hwVers"];

const nodeListTimeout = 30_000;

/** A node of the signed-in mesh. A tap that has started the app waits for the first read of the device list. */
export async function findChildNode({ connectivity }: Sandbox, serialNumber: unknown) {
  if (nodesCollection.length === 0) {
    const isRead = new Promise((resolve) => nodesCollection.once("collectionSync", resolve));
    await Promise.race([isRead, sleep(nodeListTimeout)]);
  }
  return connectivity.isNodesRouter
    ? nodesCollection.getSlaveBySerialNumber(String(serialNumber))
    : undefined;
}

/** The Wi-Fi of the mesh, wherever the phone is */
export const homeWifiName = ({ connectivity }: Sandbox): string =>
  connectivity.getCurrentRadio()?.settings.ssid || connectivity.lastGood.ssid || "";

/** Whether a message is about a home of the account that is not the one signed in to */
export function isOfOtherHome({ connectivity }: Sandbox, device: NodeNews["networkDevice"]): boolean {
  const { loginType, networkId } = connectivity.getCredentials();
  return loginType === "cloud" && Boolean(device?.["networkId"]) && device?.["networkId"] !== networkId;
}

/** "Let's Fix It" of the message that a node is offline */
export async function openChildNode(sandbox: Sandbox, notification: NodeNotification): Promise<void> {
  const { networkDevice } = notification.additionalData ?? notification;
  const node = await findChildNode(sandbox, networkDevice?.["serialNumber"]);
  if (!node) {
    if (isOfOtherHome(sandbox, networkDevice)) navigate("vantrel_login/networkSelectPage");
    return;
  }
  sandbox.globalEvent.emit("notifications.childOfflineFromAction");
  const read = helpFields.flatMap((name) => (networkDevice?.[name] ? [[name, networkDevice[name]]] : []));
  // Without a name the screen would go on with the node of an earlier message.
  const names = { friendlyName: node.get("deviceName"), ssid: homeWifiName(sandbox) };
  // The message's own id could name any device, and the screen may delete it.
  const ids = { uuid: node.get("deviceID"), serialNumber: node.get("unit.serialNumber") };
  navigate(helpScreen, { networkDevice: { ...names, ...Object.fromEntries(read), ...ids } });
}
