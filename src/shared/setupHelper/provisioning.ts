import { navigate } from "../../runtime/navigate";
import { getActiveView } from "../../runtime/screens";
import { sleep } from "../../runtime/sleep";
import { session } from "../../runtime/store";
import { Failure } from "../../vrex-js/failure";
import { ble } from "../bluetooth";
import { createProvision, provisionStatus, readProvision } from "../machines/provisionMachine/provisions";
import { classOf } from "./errors";
import { adminAuthorization, send, services } from "./transport";

const mostRestarts = 5;
const mostReads = 12;
/** Milliseconds after the first read of a pending provision, and after each later one */
const pause = { first: 12_000, later: 4000 };

/** The starts that the node has refused */
let cpCount = 0;

const ended = (status: "failure" | "retry" | "retryTmpWiFi") => Object.assign(new Error(status), { status });

/** Links the new parent, named by the session's `masterSerial`, to the account. Rejects with a `status`. */
export async function startCloudProvisioning(): Promise<{ status: "success" }> {
  for (let restarts = 0; restarts <= mostRestarts; restarts++) {
    const provisionId = await start().catch((failure: unknown) => {
      (getActiveView()?.view as { handleResponse?(failure: unknown): void } | undefined)?.handleResponse?.(
        failure,
      );
      throw ended("failure");
    });
    const status = await outcomeOf(provisionId);
    if (status === provisionStatus.complete) return { status: "success" };
    if (status === provisionStatus.pending) return askToStartOver();
    if (status !== provisionStatus.expired) break;
  }
  throw ended("failure");
}

async function start(): Promise<string> {
  const serialNumber = session.get("masterSerial") ?? "";
  const provisionId = await createProvision(serialNumber, { retry: 3 });
  services().events.emit("setSerialNumberAndProvisionId", { serialNumber, provisionId });
  try {
    await send("/nodes/setup/StartCloudProvisioning", { provisionId }, undefined, adminAuthorization());
    return provisionId;
  } catch (failure) {
    if (!classOf(failure)) throw failure;
    cpCount = cpCount < mostRestarts ? cpCount + 1 : 0;
    if (cpCount === 0) throw new Failure("refused", { error: "provisioning failed" });
    return start();
  }
}

/** The provision's status once it is no longer pending, or at the last read. Nothing when it cannot be read. */
async function outcomeOf(provisionId: string): Promise<number | undefined> {
  for (let reads = 1; ; reads++) {
    const status = (await readProvision(provisionId).catch(() => undefined))?.status;
    if (status !== provisionStatus.pending || reads === mostReads) return status;
    await sleep(reads === 1 ? pause.first : pause.later);
  }
}

async function askToStartOver(): Promise<never> {
  await new Promise<void>((next) => navigate("vantrel_nodes_setup/startOver", { next }));
  const status = ble.get("declinedBT") ? "retryTmpWiFi" : "retry";
  await ble.reset();
  throw ended(status);
}
