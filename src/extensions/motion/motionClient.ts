import type { HttpRequest } from "../../plugins/http-client";
import { conform, mismatch, type Schema } from "../../runtime/schema";
import { settings } from "../../runtime/settings";
import { exchange } from "../../vrex-js/exchange";
import { Failure, failureOf, malformed } from "../../vrex-js/failure";
import { isReplaced } from "../authentication/freshToken";
import { services } from "../services";
import { getBaseUrl } from "./motionSettings";

export type Query = Readonly<Record<string, string | number | readonly string[] | undefined>>;

interface MotionRequest<Answer> {
  query?: Query;
  json?: object;
  form?: Query;
  /** Checks the answer. Without it the answer is not read. */
  schema?: Schema<Answer>;
}

const timeout = 30_000;
const longestLogLine = 2000;
const longestLogList = 100;

/**
 * One request to the motion service. It rejects with a `Failure` that has the answer's `status`, and is repeated only
 * when its token was refused and that says nothing, or there is a newer one.
 */
export async function sendToMotionService<Answer = unknown>(
  method: HttpRequest["method"],
  path: string,
  request: MotionRequest<Answer>,
): Promise<Answer> {
  const { query, json, form, schema } = request;
  const { connectivity, device, mintReport } = services();
  // The iPhone's host may hand over a token without the client id.
  const { clientId = settings.cloudClientId[device?.os === "android" ? "android" : "ios"], token = "" } =
    connectivity?.getCredentials() ?? {};
  const url = getBaseUrl() + path;
  const data = `data: ${forLog({ method, query, json })}`;
  const outgoing: HttpRequest = {
    method,
    url: query ? `${url}?${encode(query)}` : url,
    headers: { "X-Vantrel-Client-Type-Id": clientId, Authorization: token },
    timeout,
  };
  if (json || form) {
    outgoing.headers["Content-Type"] = form ? "application/x-www-form-urlencoded" : "application/json";
    outgoing.body = form ? encode(form) : JSON.stringify(json);
  }

  console.log(`MOTION: ===> Send request: ${url}`, data);
  try {
    const { status, body } = await exchange(outgoing, schema ? {} : { parse: () => undefined });
    if (status < 200 || status >= 300) throw new Failure(status >= 500 ? "lost" : "refused", { status });
    const answer = schema ? checked(schema, body) : body;
    console.log(`MOTION: <=== Send request success: ${url}`, data, forLog(answer));
    return answer as Answer;
  } catch (error) {
    const failure = failureOf(error);
    if (failure.status === 401 && (await isReplaced(token)))
      return sendToMotionService(method, path, request);
    console.error(`MOTION: <=== Send request error: ${url}`, data, forLog(failure));
    mintReport?.logEvent("MOTION: device engine request error", { extraData: failure.toJSON() });
    throw failure;
  }
}

function checked<Answer>(schema: Schema<Answer>, body: unknown): Answer {
  const answer = conform(schema, body);
  if (answer === undefined) throw malformed({ error: `malformed at ${mismatch(schema, body)}` });
  return answer;
}

/** A list becomes one `name[]` parameter for each of its values. */
function encode(query: Query): string {
  const parameters = new URLSearchParams();
  for (const [name, value] of Object.entries(query)) {
    if (typeof value === "object") for (const entry of value) parameters.append(`${name}[]`, entry);
    else if (value !== undefined) parameters.append(name, String(value));
  }
  return parameters.toString();
}

/** Leaves out the channel's signature and the user's name, and cuts a long history short. */
const forLog = (value: unknown): string =>
  JSON.stringify(value ?? {}, (name, field) => {
    if (name === "auth" || name === "userId") return undefined;
    return Array.isArray(field) ? field.slice(0, longestLogList) : field;
  }).slice(0, longestLogLine);
