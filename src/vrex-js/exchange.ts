import { type HttpRequest, httpClient, type TransportError, TransportFailure } from "../plugins/http-client";
import { nextTask } from "../runtime/idle";
import { inTime } from "../runtime/inTime";
import { Failure } from "./failure";

/** One answer over HTTP. The body is JSON; an empty one is undefined. */
export interface Exchange {
  status: number;
  body: unknown;
}

/** The texts by which the app's error tables recognize a lost connection. */
export const usualTexts: Record<TransportError, string> = {
  offline: "The Internet connection appears to be offline.",
  "host not found": "The host could not be resolved",
  refused: "There was an error with the request",
  timeout: "timeout",
  certificate: "SSL handshake failed",
  aborted: "There was an error with the request",
};

/** Characters from which an answer is read in a task of its own, apart from those that arrived with it */
const large = 20_000;

/** Sends one request and reads its answer. Whatever does not come back as JSON counts as a lost connection. */
export async function exchange(
  request: HttpRequest,
  { texts = usualTexts, send = httpClient.send, parse = JSON.parse as (text: string) => unknown } = {},
): Promise<Exchange> {
  const answer = await inTime(send(request), request.timeout + 1000).catch((error: unknown) => {
    const reason = error instanceof TransportFailure ? error.reason : "timeout";
    throw new Failure("lost", { error: texts[reason] ?? texts.refused });
  });
  const { status } = answer;
  if (answer.body.trim() === "") return { status, body: undefined };
  if (answer.body.length > large) await nextTask();
  try {
    return { status, body: parse(answer.body) };
  } catch {
    throw new Failure("lost", { status, error: brokenAnswer(status) });
  }
}

/** The cloud's sign-in screens expect other texts for a lost connection than the router's. */
export const cloudTexts: typeof usualTexts = {
  ...usualTexts,
  timeout: "There was an error with the request: java.net.SocketTimeoutException",
};

const brokenAnswer = (status: number) => unavailable(status) ?? "Error parsing JSON response";

/** The cloud is overloaded or in maintenance: that says nothing of the router for which it was asked. */
export const isCloudDown = ({ status = 0 }: Failure): boolean =>
  status === 429 || (status >= 502 && status <= 504);

/** The error text for a status which says that the service behind the server is unavailable. */
export const unavailable = (status: number): string | undefined =>
  status === 404
    ? "Request failed: not found (404)"
    : status >= 502 && status <= 504
      ? "Request failed: service unavailable (503)"
      : undefined;
