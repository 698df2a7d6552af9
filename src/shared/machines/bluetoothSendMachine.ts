import type { Answer, SendSettings } from "../../corvex-lib/corvex-vrex";
import type { ActionPath, OutputOf, RequestOf } from "../../corvex-lib/corvex-vrex/actions";
import { accepted } from "../../corvex-lib/corvex-vrex/answer";
import { checked } from "../../corvex-lib/corvex-vrex/check";
import { repeat, triesFor } from "../../corvex-lib/corvex-vrex/tries";
import { withTools } from "../../runtime/settings";
import { Failure } from "../../vrex-js/failure";
import { AUTH, BASE_ACTION, CONTENT_TYPE, HOST } from "../bluetooth/headers";
import { Link } from "../bluetooth/link";
import type { SetupDevice } from "./setup/context";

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
      const headers = [HOST, BASE_ACTION + action, CONTENT_TYPE, ...(auth ? [AUTH] : [])];
      // For this answer the node tries the internet.
      const limit = action === "/nodes/setup/GetInternetConnectionStatus" ? 30_000 : undefined;
      let reply = await node.exchange({ headers, body: payload }, limit);
      // Some nodes always want the password. A joining child that has the mesh's already would refuse this one.
      if (!auth && reply.result === "_ErrorUnauthorized")
        reply = await node.exchange({ headers: [...headers, AUTH], body: payload }, limit);
      const answer = accepted(await checked(action, payload, reply));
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
