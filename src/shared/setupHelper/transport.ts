import { setup } from "../../corvex-lib/corvex-util/logging";
import { type Answer, vrex } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf } from "../../corvex-lib/corvex-vrex/actions";
import type { RequestOptions } from "../../corvex-lib/corvex-vrex/contract";
import { requestTo } from "../../extensions/discoveredRouters/requestTo";
import type { Sandbox } from "../../runtime/sandbox";
import { settings } from "../../runtime/settings";
import { sleep } from "../../runtime/sleep";
import { failureOf } from "../../vrex-js/failure";
import { ble } from "../bluetooth";
import { setupMachine } from "../machines/setupMachine";

export const logKey = "[ setupHelper ] ";
/** These lines go into reports, so they never hold the values of a payload. */
export const log = setup(logKey, true);

/** Milliseconds before a failed request is sent again */
export const retryPause = 5000;
const mostTries = 3;

export const helper: {
  commtype: "vrex" | "bluetooth";
  /** Retries after HTTP status 500, of all requests together */
  tryCount: number;
  /** The setup widget's, from `init` on */
  sandbox?: Sandbox;
} = { commtype: "vrex", tryCount: 0 };

export const services = (): Sandbox => helper.sandbox ?? setupMachine.sandbox;
export const isOverBluetooth = (): boolean => helper.commtype === "bluetooth";

/** The factory password, for a node that says it is unconfigured. Any other router gets the client's own sign-in. */
export function adminAuthorization(): RequestOptions {
  const node = services().discoveredRouters.getLocal();
  return node && !node.service.isConfigured ? requestTo(node, settings.factoryAdminPassword) : {};
}

/** One action over the current transport, or with `comm` always over HTTP. */
export async function send<Path extends ActionPath>(
  action: Path,
  payload: RequestOf<Path>,
  comm?: "vrex",
  options: RequestOptions = {},
): Promise<Answer<OutputOf<Path>>> {
  if (!comm && isOverBluetooth()) return ble.send(action, payload);
  try {
    const answer = await vrex.send(action, payload, { noCaching: true, ...options });
    helper.tryCount = 0;
    return answer;
  } catch (failure) {
    if (failureOf(failure).status !== 500) throw failure;
    helper.tryCount = helper.tryCount < mostTries ? helper.tryCount + 1 : 0;
    if (helper.tryCount === 0) throw failure;
    await sleep(retryPause);
    return send(action, payload, "vrex", options);
  }
}
