import type { HttpRequest } from "../../src/plugins/http-client/definitions";
import type { Account } from "./accounts";
import type { Cloud } from "./cloud";

/** One request to the cloud while it is being answered. */
export interface CloudCall {
  cloud: Cloud;
  /** The variable parts of the path, decoded */
  params: readonly string[];
  query: URLSearchParams;
  headers: Headers;
  /** JSON, or a form read into a record */
  body: Record<string, unknown>;
  /** Whose token came with the request */
  account?: Account | undefined;
}

/**
 * "GET /a/path/*" and what answers it; each `*` is one variable part. Requests to paths with `self` in them, and
 * those marked so, need a token.
 */
export type CloudService = Record<string, (call: CloudCall) => unknown>;

/** Thrown by a service that refuses. */
export class CloudRefusal extends Error {
  readonly status: number;
  readonly body: unknown;

  constructor(status: number, body: unknown) {
    super(JSON.stringify(body));
    this.status = status;
    this.body = body;
  }
}

/** The services' form of an error; the sign-in has its own. */
export const refuse = (code: string, status = 400): never => {
  throw new CloudRefusal(status, { errors: [{ error: { code } }] });
};

/** JSON, whatever the content type says, or a form. */
export function readBody({ body, headers }: HttpRequest): Record<string, unknown> {
  if (!body) return {};
  const [, boundary] =
    /^multipart\/form-data; boundary=(.+)$/.exec(new Headers(headers).get("Content-Type") ?? "") ?? [];
  if (boundary) return readParts(body, boundary);
  try {
    return JSON.parse(body);
  } catch {
    return Object.fromEntries(new URLSearchParams(body));
  }
}

/** The parts of a multipart form by name, decoded. */
function readParts(body: string, boundary: string): Record<string, string> {
  const parts = body.split(`--${boundary}`).slice(1, -1);
  return Object.fromEntries(
    parts.map((part) => {
      const [head = "", content = ""] = part.split("\r\n\r\n");
      const encoding = /Content-Transfer-Encoding: base64/i.test(head) ? "base64" : "utf8";
      return [/name="([^"]*)"/.exec(head)?.[1], Buffer.from(content.trimEnd(), encoding).toString()];
    }),
  );
}
