export interface HttpRequest {
  method: "GET" | "POST" | "PUT" | "PATCH" | "DELETE";
  url: string;
  headers: Record<string, string>;
  body?: string;
  /** Milliseconds until the request counts as failed. */
  timeout: number;
}

export interface HttpResponse {
  status: number;
  headers: Record<string, string>;
  body: string;
}

/** Why a request got no answer at all. */
export type TransportError = "offline" | "host not found" | "refused" | "timeout" | "certificate" | "aborted";

/** The shell's own HTTP client: it reaches the router, whose certificate no browser accepts. */
export interface HttpClientPlugin {
  /** Resolves with any answer, whatever its status; rejects with a `TransportFailure`. */
  send(request: HttpRequest, signal?: AbortSignal): Promise<HttpResponse>;
  /** Accept the self-signed certificate that this local address shows now, in place of any before it. */
  acceptRouterCertificate(address: string): Promise<void>;
}

export class TransportFailure extends Error {
  readonly reason: TransportError;

  constructor(reason: TransportError, message: string = reason) {
    super(message);
    this.reason = reason;
  }
}
