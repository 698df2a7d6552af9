import { vrex } from "../../corvex-lib/corvex-vrex";
import { sleep } from "../../runtime/sleep";
import { generateUUID } from "../utils/shared";

const statusRetries = 10;
const statusPause = 1500;
/** A Diagnostics4 router takes 17 to 18 seconds to answer. */
const slowUpload = 20_000;

/** How support finds the router's upload that belongs to a report */
export type UploadReference = { uploadRequestUUID: string } | { uploadId: string };

/** A failed request never stops a report. */
const outputOf = async <Output>(request: Promise<{ output: Output }>): Promise<Output | undefined> =>
  (await request.catch(() => undefined))?.output;

/**
 * Has the router upload its system information, by whichever service it has. Without an id from the router the
 * report gets a made-up one. The actions go through the client: a model restarts the app on an unknown action.
 */
export async function uploadSysinfo(): Promise<UploadReference> {
  if (vrex.isServiceSupported("/nodes/diagnostics/Diagnostics")) {
    const upload = await outputOf(vrex.send("/nodes/diagnostics/UploadSysinfoData"));
    return { uploadRequestUUID: upload?.uploadRequestUUID || generateUUID() };
  }
  const upload = vrex.isServiceSupported("/diagnostics/Diagnostics5")
    ? await collectAndUpload()
    : vrex.isServiceSupported("/diagnostics/Diagnostics4")
      ? await outputOf(vrex.send("/diagnostics/UploadSysinfoData", {}, { timeout: slowUpload }))
      : undefined;
  return { uploadId: upload?.uploadId || generateUUID() };
}

async function collectAndUpload(): Promise<{ uploadId?: string | undefined } | undefined> {
  const { requestId } = (await outputOf(vrex.send("/diagnostics/RequestSysinfoData"))) ?? {};
  if (!requestId) return undefined;
  for (let retries = 0; ; retries++) {
    const progress = await outputOf(
      vrex.send("/diagnostics/GetSysinfoRequestStatus", { requestId }, { noRetries: true }),
    );
    if (progress?.status === "Complete")
      return outputOf(vrex.send("/diagnostics/UploadSysinfoData", { requestId }));
    if (retries === statusRetries) return progress;
    await sleep(statusPause);
  }
}
