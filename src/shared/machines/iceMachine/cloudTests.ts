import { sendSuccessConnectivityChange } from "../../../extensions/connectivity/onlineFlags";
import { httpClient } from "../../../plugins/http-client";
import { inTime } from "../../../runtime/inTime";
import { withTools } from "../../../runtime/settings";
import { cloudUrl } from "../../../vrex-js/cloud-rest/auth";
import { Failure } from "../../../vrex-js/failure";

const limit = 20_000;

/** Fails when the cloud does not answer in time, or not with a success. */
async function test(path: string): Promise<void> {
  // A replay of recorded answers has no cloud.
  if (withTools && window.shouldUseMock) return;
  const headers = { "Cache-Control": "no-cache" };
  const request = { method: "GET" as const, url: cloudUrl() + path, headers, timeout: limit };
  let isCloudOnline = false;
  try {
    const { status } = await inTime(httpClient.send(request), limit);
    isCloudOnline = status >= 200 && status < 300;
    if (!isCloudOnline) throw new Failure("refused", { status });
  } finally {
    sendSuccessConnectivityChange({ isCloudOnline });
  }
}

/** A picture, as any web server has it: whether the internet is there, and the cloud with it */
export const testCloudOnline = (): Promise<void> => test("/images/online.png");

/** Whether the cloud's services work */
export const testCloudApi = (): Promise<void> => test("/status-service/rest/status");

/** Whether the cloud can be reached from the phone's network. Never fails. */
export const testCloudAvailability = (): Promise<boolean> =>
  testCloudOnline().then(
    () => true,
    () => false,
  );
