import type { Answer, SendSettings } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf, VrexAnswer } from "../../corvex-lib/corvex-vrex/actions";
import { accepted } from "../../corvex-lib/corvex-vrex/answer";
import { checked } from "../../corvex-lib/corvex-vrex/check";
import { repeat, triesFor } from "../../corvex-lib/corvex-vrex/tries";
import { withTools } from "../../runtime/settings";
import { Failure } from "../../vrex-js/failure";
import { AUTH, BASE_ACTION, CONTENT_TYPE, HOST } from "../bluetooth/headers";
import { Link } from "../bluetooth/link";
import type { SetupDevice } from "./setup/context";
import { codeOf } from "./vrexBluetoothHelper";

export interface BluetoothSettings<Request>
  extends Pick<SendSettings, "maxRetries" | "retryDelay" | "requiredResponse" | "rejectResponse"> {
  /** Sends the factory password along. */
  auth?: "admin";
  payload?: Request;
}

/** The phone talks to one node at a time. */
let link: Link | undefined;
/** Settles when the requests so far have. */
let queue: Promise<unknown> = Promise.resolve();
/** Counts the calls of `closeBluetoothConnection`, each of which ends the requests that were made before it. */
let closings = 0;

/**
 * Carries one router request to an unconfigured node, and copies the answer's output onto the node's record.
 * Rejects with a `Failure`: "ErrorBTNotConnected" for a lost link, the `error` "timeout" for a silent node.
 */
export async function send<Path extends ActionPath>(
  device: SetupDevice,
  action: Path,
  settings: BluetoothSettings<RequestOf<Path>> = {},
): Promise<Answer<OutputOf<Path>>> {
  const { auth, payload = {} } = settings;
  const before = closings;
  const once = () =>
    inTurn(async () => {
      if (closings !== before) throw new Failure("interrupted", { result: "ErrorBTNotConnected" });
      if (withTools && window.mockData?.checkConfig([action])) return window.mockData.getVrex([action]);
      const node = await linkTo(device.address ?? "");
      if (auth) await requireUnconfigured(node);
      const answer = await ask(node, action, payload, auth ? [AUTH] : []);
      if (withTools) window.mockData?.writeResponses(answer, [action]);
      return answer;
    });
  const tries = triesFor(action, payload, settings, { retry: 2, retryDelay: 2000 });
  const answer = await repeat(once, async () => {}, settings, tries);
  Object.assign(device, answer.output);
  return answer as Answer<OutputOf<Path>>;
}

/** Never rejects. Resolves with what the central failed with, if it did. */
export function closeBluetoothConnection(): Promise<unknown> {
  closings++;
  const closed = link?.close();
  link = undefined;
  return inTurn(async () => closed);
}

function inTurn<Result>(work: () => Promise<Result>): Promise<Result> {
  const result = queue.then(work);
  queue = result.catch(() => {});
  return result;
}

async function linkTo(address: string): Promise<Link> {
  if (link?.isOpen && link.address === address) return link;
  const [earlier, next] = [link, new Link(address)];
  link = next;
  await earlier?.close();
  await next.connect();
  return next;
}

/**
 * The factory password does not go to a node that says, asked without it, that it has another. One that does not know
 * the question has advertised that it is not set up.
 */
async function requireUnconfigured(node: Link): Promise<void> {
  if (node.isUnconfigured) return;
  node.isUnconfigured = await ask(node, "/core/IsAdminPasswordDefault", {}, []).then(
    ({ output }) => (output as OutputOf<"/core/IsAdminPasswordDefault">).isAdminPasswordDefault,
    (failure) => {
      if (codeOf(failure) === "_ErrorUnknownAction") return true;
      throw failure;
    },
  );
  if (!node.isUnconfigured) throw new Failure("refused", { result: "_ErrorUnauthorized" });
}

async function ask(node: Link, action: string, body: unknown, credentials: string[]): Promise<VrexAnswer> {
  const headers = [HOST, BASE_ACTION + action, CONTENT_TYPE, ...credentials];
  return accepted(await checked(action, body, await node.exchange({ headers, body })));
}
