import { vrex } from "../../corvex-lib/corvex-vrex";
import { getAppLog } from "../../libs/log";
import { networkInformation } from "../../plugins/network-information";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";

/** The router needs this long before it can give the upload id. */
const collectingTime = 3000;
/** The log is wanted most when the router cannot be reached, so it is asked only once. */
const once = { noRetries: true, disablePause: true };

/** The masked log for an e-mail or the clipboard, headed by what is known of the router. */
export async function logWithDeviceReport(sandbox: Sandbox): Promise<string> {
  return getAppLog(await getDeviceInfo(sandbox, await getSysinfoData()));
}

/** Has the router upload its system information. Gives the upload id, or a word for why there is none. */
async function getSysinfoData(): Promise<string> {
  if (!vrex.cache.deviceInfo || !vrex.isServiceSupported("/diagnostics/Diagnostics5")) {
    await sleep(500);
    return "No supported";
  }
  const request = await vrex
    .send("/diagnostics/RequestSysinfoData", {}, once)
    .catch((failure) => console.log("Fail RequestSysinfoData", failure));
  const requestId = request?.output.requestId;
  if (!requestId) return "Error";
  await sleep(collectingTime);
  const upload = await vrex
    .send("/diagnostics/UploadSysinfoData", { requestId }, once)
    .catch((failure) => console.log("Fail UploadSysinfoData", failure));
  if (!upload) return "Error";
  const { uploadId } = upload.output;
  if (uploadId) console.log(`UploadSysinfoData Success, uploadId: ${uploadId}`);
  return uploadId || "None";
}

async function getDeviceInfo(
  { connectivity }: Sandbox,
  uploadRequestUUID: string,
): Promise<Record<string, unknown>> {
  const timeStamp = new Date().toUTCString();
  const environment = await connectivity.checkEnvMismatch().catch(() => ({}));
  const router = vrex.cache.deviceInfo ?? (await askRouter());
  return {
    timeStamp,
    uploadRequestUUID,
    ...environment,
    routerModel: router && `${router.modelNumber} (v${router.hardwareVersion ?? 1})`,
    firmwareVersion: router?.firmwareVersion,
    serialNumber: router?.serialNumber,
    login: connectivity.getCredentials().loginType,
    behindRouter: connectivity.isBehindRouter,
    connectivity: await networkInformation.getInfo(),
  };
}

async function askRouter() {
  console.warn("sendFeedback::createReport the cache holds no device information");
  const answer = await vrex
    .send("/core/GetDeviceInfo", {}, once)
    .catch(() => console.warn("sendFeedback::createReport GetDeviceInfo has failed."));
  return answer?.output;
}
