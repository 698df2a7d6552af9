import {
  type HttpRequest,
  type HttpResponse,
  type TransportError,
  TransportFailure,
} from "../../../src/plugins/http-client/definitions";
import type { Phone, ReachedRouter } from "../phone";
import type { Plugin } from "../plugin";

/** The shell's HTTP client. The message of an error names why there was no answer. */
export function httpClient(phone: Phone): Plugin {
  /** The routers whose own certificates the app has asked to accept, by address. Another one there needs a new word. */
  const accepted = new Map<string, ReachedRouter | undefined>();
  const routerAt = (hostname: string) => phone.routers.find(({ address }) => address === hostname);
  const aborts = new Map<number, () => void>();
  /** An iPhone may show a picture again without asking for it. */
  const pictures = new Map<string, HttpResponse>();

  async function carry(request: HttpRequest): Promise<HttpResponse> {
    if (!isSendable(request)) throw new TransportFailure("refused", "no phone sends such a request");
    const { hostname, protocol, pathname } = new URL(request.url);
    const picture = pictures.get(request.url);
    if (picture) return picture;
    if (isLocal(hostname)) {
      const router = routerAt(hostname);
      if (!router) throw new TransportFailure("refused");
      if (protocol === "https:" && accepted.get(hostname) !== router)
        throw new TransportFailure("certificate");
    } else if (!phone.isOnline) {
      // A line that has just died may swallow requests, or say at once that it is dead.
      await phone.connections.cloud.carry(async () => {
        throw new TransportFailure("offline");
      });
    }

    const wifi = phone.wifi;
    const isMobile = !isLocal(hostname) && phone.usesMobileData;
    const answer = await phone.world.carry(request, isMobile ? undefined : wifi);
    // An answer cannot reach a phone that has left the network on which it asked.
    if (isLocal(hostname) && phone.wifi !== wifi) throw new TransportFailure("offline");
    if (phone.hasHost && pathname.endsWith(".png") && answer.status === 200)
      pictures.set(request.url, answer);
    return answer;
  }

  return {
    send(request: HttpRequest, id: number): Promise<HttpResponse> {
      return new Promise<HttpResponse>((resolve, reject) => {
        const fail = (reason: TransportError) => reject(new TransportFailure(reason));
        const cancelTimeout = phone.world.clock.after(request.timeout, () => fail("timeout"));
        aborts.set(id, () => fail("aborted"));
        carry(request).then(resolve, reject).finally(cancelTimeout);
      }).finally(() => aborts.delete(id));
    },
    abort: (id: number) => aborts.get(id)?.(),
    acceptRouterCertificate: (address: string) => void accepted.set(address, routerAt(address)),
  };
}

/** The HTTP clients of phones send no GET with a body, nothing else without one, and only ASCII before the body. */
function isSendable({ method, url, headers, body }: HttpRequest): boolean {
  const hasBody = body !== undefined;
  const isMethodRight = method === "GET" ? !hasBody : hasBody || method === "DELETE";
  return isMethodRight && /^[ -~]*$/.test([url, ...Object.entries(headers).flat()].join(""));
}

/** Addresses that only answer on the network that they belong to. */
const isLocal = (hostname: string) => /^(10|192\.168|172\.(1[6-9]|2\d|3[01]))\./.test(hostname);
