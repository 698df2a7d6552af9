import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { sleep } from "../../../../runtime/sleep";

const pollInterval = 3000;
const longestWait = 180_000;

/** Whether the mesh has taken the arrangement that was just written. Its nodes restart, so answers may get lost. */
export async function awaitArrangement(): Promise<boolean> {
  const deadline = Date.now() + longestWait;
  while (Date.now() < deadline) {
    await sleep(pollInterval);
    const answer = await vrex
      .send("/nodes/ardentmesh/GetTopologyConfigurationStatus", {}, { noRetries: true, disablePause: true })
      .catch(() => undefined);
    if (!answer) continue;
    const { topologyConfigurationStatus: status, configurationTimeRemaining } = answer.output;
    if (status === "Success") return true;
    if (status === "Failed" || configurationTimeRemaining === 0) return false;
  }
  return false;
}
