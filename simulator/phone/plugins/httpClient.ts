import {
  type HttpRequest,
  type HttpResponse,
  type TransportError,
  TransportFailure,
} from "../../../src/plugins/http-client/definitions";
import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** The shell's HTTP client. The message of an error names why there was no answer. */
export function httpClient(phone: Phone): Plugin {
  /** The routers whose own certificates the app has asked to accept. */
  const accepted = new Set<string>();
  const aborts = new Map<number, () => void>();

  async function carry(request: HttpRequest): Promise<HttpResponse> {
    const { hostname, protocol } = new URL(request.url);
    if (isLocal(hostname)) {
      const isReached = phone.world.routersOn(phone.wifi).some(({ address }) => address === hostname);
      if (!isReached) throw new TransportFailure("refused");
      if (protocol === "https:" && !accepted.has(hostname)) throw new TransportFailure("certificate");
    } else if (!phone.isOnline) throw new TransportFailure("offline");

    const wifi = phone.wifi;
    const answer = await phone.world.carry(request, wifi);
    // An answer cannot reach a phone that has left the network on which it asked.
    if (isLocal(hostname) && phone.wifi !== wifi) throw new TransportFailure("offline");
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
    acceptRouterCertificate: (address: string) => void accepted.add(address),
  };
}

/** Addresses that only answer on the network that they belong to. */
const isLocal = (hostname: string) => /^(10|192\.168|172\.(1[6-9]|2\d|3[01]))\./.test(hostname);
