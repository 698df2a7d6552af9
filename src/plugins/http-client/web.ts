/*
 * Sends one request through the browser's `fetch` and reads the whole answer as text. Whatever
 * goes wrong on the way is thrown as a `TransportFailure`.
 */
import { type HttpClientPlugin, TransportFailure } from "./definitions";

/** A plain browser reaches the cloud, and a router only where its certificate is trusted already. */
export const webHttpClient: HttpClientPlugin = {
  async send({ url, method, headers, body, timeout }, signal) {
    const limit = AbortSignal.timeout(timeout);
    try {
      const answer = await fetch(url, {
        method,
        headers,
        signal: signal ? AbortSignal.any([signal, limit]) : limit,
        ...(body === undefined ? {} : { body }),
      });
      return {
        status: answer.status,
        headers: Object.fromEntries(answer.headers),
        body: await answer.text(),
      };
    } catch (error) {
      // The caller's signal is looked at before the limit, so a cancelled request is told as
      // "aborted" even when its time has run out too.
      if (signal?.aborted) throw new TransportFailure("aborted");
      if (limit.aborted) throw new TransportFailure("timeout");
      throw new TransportFailure(navigator.onLine ? "refused" : "offline", String(error));
    }
  },
  acceptRouterCertificate: async () => {},
};
