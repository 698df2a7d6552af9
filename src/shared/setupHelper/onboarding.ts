import { vrex } from "../../corvex-lib/corvex-vrex";
import { getCurrentTraces } from "../../libs/log/traces";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { Failure, failureOf } from "../../vrex-js/failure";
import { codeOf } from "../machines/vrexBluetoothHelper";
import { classOf } from "./errors";
import { handedOn, type Join, type StepName } from "./join";
import { connect, n2n, pairs } from "./relay";
import { isOverBluetooth, logKey, retryPause, send, services } from "./transport";

const mostRetries = 3;
const retryDelay = 15_000;
/** About two minutes for the node's Wi-Fi to come up */
const mostClientTries = 24;

/** The repeated runs of all joins together. A success does not reset it. */
let retryCount = 0;

/** Prepares a child's join and starts it. A run that fails is repeated. */
export async function _startPlyvo(join: Join): Promise<void> {
  if (join.breakPromise) return handedOn();
  try {
    await runStages(join);
  } catch (error) {
    if (join.breakPromise) return handedOn();
    await recover(join, failureOf(error));
    await _startPlyvo(join);
  }
}

async function runStages(join: Join): Promise<void> {
  const reached = (step: StepName) => (join.breakPromise ? handedOn() : join.reach(step));
  const child = isOverBluetooth() ? {} : { macAddress: session.get("nthNodeMAC") ?? "" };
  const { deviceID } = (await send("/nodes/setup/GetDeviceID", child)).output;
  join.uuid = deviceID;
  session.set("nthNodeUUID", deviceID);
  await reached("got ID");

  const { setupAP } = (await send("/nodes/plyvo/GetSetupAP", {}, "vrex")).output;
  await reached("got AP");

  const asked = isOverBluetooth() ? send("/nodes/plyvo/GetPlyvoPIN", {}) : n2n(pairs.pin, {}).then(answered);
  const { pin } = (await asked).output;
  await reached("got PIN");

  const server = vrex.isServiceSupported("/nodes/plyvo/Plyvo3") ? { pin, deviceID } : { pin };
  await send("/nodes/plyvo/StartPlyvoServer", server, "vrex");
  await reached("started server");

  await (isOverBluetooth() ? pollForWifi(setupAP) : n2n(pairs.client, { setupAP }).then(answered));
  if (join.breakPromise) return handedOn();
  services().events.emit("slaveSetupStatus", "started client");
}

/** A pair that ended in a reconnection has not done its work. */
function answered<Answer>(answer: Answer | undefined): Answer {
  if (!answer) throw new Failure("lost", { error: "the link to the node was lost" });
  return answer;
}

async function pollForWifi(setupAP: string, tries = 1): Promise<void> {
  try {
    await send("/nodes/plyvo/StartPlyvoClient", { setupAP });
  } catch (failure) {
    if (!classOf(failure) || tries >= mostClientTries) throw failure;
    await sleep(retryPause);
    await pollForWifi(setupAP, tries + 1);
  }
}

/** Resolves when a new run may start. */
async function recover(join: Join, failure: Failure): Promise<void> {
  join.cancelTimeout();
  join.logger.report("_startPlyvo error caught", undefined, {
    error: failure,
    slaveSetupStatus: join.latestSlaveSetupState,
    traces: getCurrentTraces(logKey),
  });
  retryCount = retryCount < mostRetries ? retryCount + 1 : 0;
  if (retryCount === 0) throw join.failure("_startPlyvo failure", failure);

  if (["ErrorDeviceNotInMasterMode", "ErrorUnsupportedMode"].includes(codeOf(failure))) {
    await services()
      .connectivity.fixMasterMode("startPlyvo")
      .catch(() => Promise.reject(join.failure("_startPlyvo failure")));
  } else if (classOf(failure) !== "RESTART") return sleep(retryDelay);
  // The phone connects again with its next request. A node holds one link, so the parent must not take it.
  if (isOverBluetooth()) return sleep(retryPause);
  await connect().catch((error: unknown) => {
    if (failureOf(error).kind === "missing") throw error;
  });
}
