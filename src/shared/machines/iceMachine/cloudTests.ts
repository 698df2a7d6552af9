import { sendSuccessConnectivityChange } from "../../../extensions/connectivity/onlineFlags";
import { type HttpRequest, type HttpResponse, httpClient } from "../../../plugins/http-client";
import { inTime, TimedOut } from "../../../runtime/inTime";
import { withTools } from "../../../runtime/settings";
import { sleep } from "../../../runtime/sleep";
import { cloudUrl } from "../../../vrex-js/cloud-rest/auth";
import { Failure } from "../../../vrex-js/failure";

const limit = 20_000;
const patience = 5000;
const pause = 500;

/** Phones lose single requests every day: up to two others follow one without an answer, and the first answer counts. */
async function ask(request: HttpRequest, others = 2): Promise<HttpResponse> {
  const answer = httpClient.send(request);
  if (others === 0) return answer;
  try {
    return await inTime(answer, patience);
  } catch (failure) {
    if (!(failure instanceof TimedOut)) await sleep(pause);
    return Promise.any([answer, ask(request, others - 1)]);
  }
}

/** Fails when the cloud does not answer in time, or only that it is overloaded or in maintenance. */
async function test(path: string): Promise<void> {
  // A replay of recorded answers has no cloud.
  if (withTools && window.shouldUseMock) return;
  const headers = { "Cache-Control": "no-cache" };
  // An iPhone may answer from its cache whatever the headers say.
  const url = `${cloudUrl()}${path}?at=${Date.now()}`;
  const request = { method: "GET" as const, url, headers, timeout: limit };
  let isCloudOnline = false;
  try {
    const { status } = await inTime(ask(request), limit);
    isCloudOnline = status < 500 && status !== 429;
    if (!isCloudOnline) throw new Failure("refused", { status });
  } finally {
    sendSuccessConnectivityChange({ isCloudOnline });
  }
}

/** As any web server has it */
const picture = "/images/online.png";

/** Whether the internet is there, and the cloud with it */
export const testCloudOnline = (): Promise<void> => test(picture);

/** Whether the cloud's services work */
export const testCloudApi = (): Promise<void> => test("/status-service/rest/status");

/** Whether the cloud, or one service of it, can be reached from the phone's network. Never fails. */
export const testCloudAvailability = (path = picture): Promise<boolean> =>
  test(path).then(
    () => true,
    () => false,
  );
