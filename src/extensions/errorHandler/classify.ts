import { malformedAnswer } from "../../vrex-js/failure";
import type { FailureResponse } from "./errorHandler";

/** What a failure is about. The first kind that fits decides what the app does. */
const kinds = ["session", "wan", "cloud", "authentication", "reachability"] as const;
export type ErrorKind = (typeof kinds)[number];

/** Searched in the error texts as patterns: a stop fits any character, brackets group. */
const patterns: Readonly<Record<ErrorKind, readonly string[]>> = {
  session: [
    "ErrorUnknownSession",
    "Unknown session token",
    "Invalid authorization code",
    "INVALID_SESSION_TOKEN",
  ],
  wan: [
    "The Internet connection appears to be offline.",
    "The host could not be resolved",
    "A server with the specified hostname could not be found.",
    "ErrorSessionVerification",
    "There was an error with the request",
    "There was an error with the request: java.net.SocketTimeoutException",
    "ErrorUnknownTarget",
    "timeout",
    "ErrorLocalNoWifi",
    "ErrorRemoteNoConnection",
    "ErrorNetworkUnreachable",
  ],
  cloud: [
    "SSL handshake failed",
    "Request failed: service unavailable (503)",
    "Request failed: not found (404)",
    "TEMPORARILY_UNAVAILABLE",
  ],
  authentication: ["ACCESS_DENIED", "ErrorUnauthorized", "SESSION_RESTRICTED"],
  reachability: [
    "SocketTimeoutException",
    "The host could not be resolved",
    "APP_TIMEOUT",
    "UnknownHostException",
    "org.json.JSONException",
    "div502Message",
  ],
};

/** The iOS host has its own name for one of them. */
const hostNames: Readonly<Record<ErrorKind, string>> = {
  session: "session",
  wan: "network",
  cloud: "cloud",
  authentication: "authentication",
  reachability: "reachability",
};

export interface HostRecord {
  type: "error";
  key: string;
  data: string;
}

/** One record for each pattern that is found: the iOS host keeps its own picture of the connection. */
export const hostRecords = (errors: readonly string[]): HostRecord[] =>
  errors.flatMap((data) =>
    kinds.flatMap((kind) =>
      patterns[kind]
        .filter((pattern) => new RegExp(pattern).test(data))
        .map((): HostRecord => ({ type: "error", key: hostNames[kind], data })),
    ),
  );

const isOfKind = (kind: ErrorKind, errors: readonly string[]): boolean =>
  errors.some((text) => patterns[kind].some((pattern) => text === pattern || new RegExp(pattern).test(text)));

/** Nothing for a refusal that says nothing about the connection or the sign-in. */
export function kindOf(errors: readonly string[], failure: FailureResponse): ErrorKind | undefined {
  // The other side has answered, so the connection is not at fault.
  if (failure.result === malformedAnswer) return undefined;
  const named = kinds.find((kind) => isOfKind(kind, errors) || (kind === "wan" && failure.status === 500));
  return named ?? (failure.kind === "lost" ? "wan" : undefined);
}
