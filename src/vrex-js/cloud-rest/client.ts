import type { HttpRequest } from "../../plugins/http-client";
import { conform, mismatch, type Schema } from "../../runtime/schema";
import { sleep } from "../../runtime/sleep";
import { cloudTexts, exchange, unavailable } from "../exchange";
import { Failure, type FailureFields, isFailure, malformed } from "../failure";
import { Gate } from "../gate";
import { type Layer, through } from "../layers";
import { type CloudAuth, cloudHeaders, cloudUrl, networkHeader } from "./auth";
import { type ContentType, contentOf, type UploadItem } from "./content";

export interface CloudSettings<Answer = unknown> {
  /** Checks the answer and gives its type. Without it the answer is unknown. */
  schema?: Schema<Answer>;
  /** Sent unchanged, including the caller's own `Authorization`. */
  headers?: Record<string, string>;
  /** Defaults to JSON. */
  contentType?: ContentType;
  /** A single attempt */
  noRetries?: boolean;
  /** Send also while the client is paused. */
  disablePause?: boolean;
  /** The request does not concern the current network. */
  omitNetworkId?: boolean;
  /** Milliseconds until one attempt counts as failed */
  timeout?: number;
}

export type CloudMethod = "GET" | "POST" | "PUT" | "DELETE";
type Data = object | string | readonly UploadItem[];

/** What people ask before they are signed in. With the token of a sign-in that has ended the cloud refuses it. */
const isPublic = /\/verifications$|\/accounts\/(?!self(\/|$))/;

/** Sends requests to the maker's cloud. */
export class CloudClient {
  readonly layers: Layer<[path: string, CloudMethod, Data | undefined, CloudSettings]>[] = [];
  #auth: CloudAuth | undefined;
  readonly #gate = new Gate();

  /** Sets the credentials of later requests: the app's alone, an account's, or an account's for one network. */
  setAuth(clientId: string, token?: string, networkId?: string): CloudAuth {
    this.#auth = this.getAuth(clientId, token, networkId);
    return this.#auth;
  }

  /** Builds the same credentials without setting them, for a single request to the router. */
  getAuth(clientId: string, token?: string, networkId?: string): CloudAuth {
    return { clientId, ...(token ? { token } : {}), ...(networkId ? { networkId } : {}) };
  }

  pause(): void {
    this.#gate.close();
  }

  resume(): void {
    this.#gate.open();
  }

  async send<Answer = unknown>(
    path: string,
    method: CloudMethod,
    data?: Data,
    settings: CloudSettings<Answer> = {},
  ): Promise<Answer> {
    // A POST is not retried: it could create something twice.
    const most = settings.noRetries || method === "POST" ? 0 : 2;
    const ask = async () => {
      for (let tries = 0; ; tries++) {
        if (!settings.disablePause) await this.#gate.pass();
        try {
          return await this.#ask(path, method, data, settings);
        } catch (error) {
          if (!isFailure(error) || error.kind !== "lost" || tries >= most) throw error;
        }
        await sleep(500 * 2 ** tries);
      }
    };
    return (await through(this.layers, [path, method, data, settings], ask)) as Answer;
  }

  async #ask(
    path: string,
    method: CloudMethod,
    data: Data | undefined,
    settings: CloudSettings,
  ): Promise<unknown> {
    const { headers, body } = contentOf(data, settings.contentType);
    const request: HttpRequest = {
      method,
      url: cloudUrl() + path,
      headers: { ...this.#credentials(path, settings), ...headers, ...settings.headers },
      ...(body === undefined ? {} : { body }),
      timeout: settings.timeout ?? 30_000,
    };
    const answer = await exchange(request, { texts: cloudTexts });
    if (answer.status >= 200 && answer.status < 300) return checked(answer.body ?? {}, settings.schema);
    throw refusal(answer.status, answer.body as FailureFields | undefined);
  }

  #credentials(path: string, { omitNetworkId }: CloudSettings): Record<string, string> {
    if (this.#auth && isPublic.test(path)) return cloudHeaders({ clientId: this.#auth.clientId });
    const { [networkHeader]: networkId, ...headers } = this.#auth ? cloudHeaders(this.#auth) : {};
    return networkId && !omitNetworkId ? { ...headers, [networkHeader]: networkId } : headers;
  }
}

function checked(body: unknown, schema: Schema | undefined): unknown {
  if (!schema) return body;
  const answer = conform(schema, body);
  if (answer !== undefined) return answer;
  console.warn(`Malformed answer of the cloud at ${mismatch(schema, body)}`);
  throw malformed();
}

/** A server error counts as a lost request, not as a refusal: a retry may succeed. */
function refusal(status: number, fields: FailureFields = {}): Failure {
  const isNamed = fields.error || fields.errors || fields.code;
  const error = status === 401 ? "INVALID_SESSION_TOKEN" : (unavailable(status) ?? "Empty response");
  const named = isNamed ? fields : { error };
  return new Failure(status >= 500 ? "lost" : "refused", { ...named, status });
}
