import {
  type ActionPath,
  baseUrl,
  type TransactionMember,
  transactionPath,
  type VrexAnswer,
} from "../../src/corvex-lib/corvex-vrex/actions";
import type { Staged } from "../staging";
import { actions } from "./actions";
import { type Call, Refusal } from "./call";
import type { Router } from "./router";

/** What anybody on the Wi-Fi may ask: enough to find a router, and to get back into one. */
const open = new Set<string>([
  "/core/CheckAdminPassword",
  "/core/GetAdminPasswordAuthStatus",
  "/core/GetAdminPasswordHint",
  "/core/GetDeviceInfo",
  "/core/GetUnsecuredWiFiWarning",
  "/core/IsAdminPasswordDefault",
  "/core/IsServiceSupported",
  "/devicelist/GetDevices",
  "/nodes/setup/IsAdminPasswordSetByUser",
  "/nodes/setup/SetAdminPassword",
  "/nodes/setup/VerifyRouterResetCode",
  "/nodes/smartmode/GetDeviceMode",
  "/nodes/smartmode/GetModeLimitation",
  "/ownednetwork/IsOwnedNetwork",
] satisfies ActionPath[]);

/** Newer firmware keeps the network's id to itself, and tells only whether there is an owner. */
const isOpen = ({ services }: Router, path: string): boolean =>
  open.has(path) ||
  (path === "/ownednetwork/GetOwnedNetworkID" && !services.offers("/ownednetwork/OwnedNetwork2"));

/** Reads of the services that are the last to come up when the router starts */
const lateReads = /^\/(devicelist|firmwareupdate|guestnetwork|parentalcontrol|wirelessap)\/Get/;

const macFilterRead = "/macfilter/GetMACFilterSettings" satisfies ActionPath;

export interface Member {
  path: string;
  request: unknown;
}

/** The actions that a request asks for: several for a transaction, else the one. */
export function membersOf(path: string, request: unknown): Member[] {
  if (path !== transactionPath) return [{ path, request }];
  return (request as TransactionMember[]).map(({ action, request }) => ({
    path: action.replace(baseUrl, ""),
    request,
  }));
}

/** The router deadlocks on a transaction that reads the MAC filter after something else. */
export const deadlocks = (members: readonly Member[]): boolean =>
  members.findIndex(({ path }) => path === macFilterRead) > 0;

/** Works through one request. `faults` are the failures staged for its actions. */
export function answerTo(
  router: Router,
  path: string,
  members: readonly Member[],
  call: Call,
  faults: ReadonlyMap<string, Staged>,
): VrexAnswer {
  const refused = refusal(faults.get(path));
  if (refused) return refused;
  if (!call.isAdmin && members.some((member) => !isOpen(router, member.path) && router.knows(member.path))) {
    return { result: "_ErrorUnauthorized" };
  }
  if (path !== transactionPath) return answerMember(router, members[0] as Member, call, faults);

  const before = members.some((member) => member.path.includes("/Set")) && structuredClone(router.settings);
  const responses: VrexAnswer[] = [];
  for (const member of members) {
    const answer = answerMember(router, member, call, faults);
    responses.push(answer);
    if (answer.result !== "OK" && !router.undoesTransactions) break;
  }
  if (responses.every(({ result }) => result === "OK")) return { result: "OK", responses };

  if (before && router.undoesTransactions) {
    router.settings = before;
    call.sideEffects.clear();
  }
  const result = ({ result, error = result, output }: VrexAnswer): VrexAnswer =>
    result === "OK" ? { result } : { result, error, ...(output !== undefined && { output }) };
  return { result: "Error", responses: responses.map(result) };
}

function answerMember(
  router: Router,
  { path, request }: Member,
  call: Call,
  faults: ReadonlyMap<string, Staged>,
): VrexAnswer {
  const refused = refusal(faults.get(path));
  if (refused) return refused;
  if (router.lateRefusal && lateReads.test(path)) return { result: router.lateRefusal };
  if (!router.knows(path)) return { result: "_ErrorUnknownAction", error: `Unknown action URI: ${path}` };
  const respond = actions[path as ActionPath] as (router: Router, request: unknown, call: Call) => unknown;
  try {
    return { result: "OK", output: respond(router, request ?? {}, call) ?? {} };
  } catch (error) {
    // A request that an action cannot even read.
    if (!(error instanceof Refusal)) return { result: "_ErrorInvalidInput", error: String(error) };
    return { result: error.message, ...(error.output !== undefined && { output: error.output }) };
  }
}

function refusal({ result, error, output }: Staged = {}): VrexAnswer | undefined {
  if (result === undefined && error === undefined) return undefined;
  return {
    result: result ?? "_ErrorUnexpected",
    ...(error !== undefined && { error }),
    ...(output !== undefined && { output }),
  };
}
