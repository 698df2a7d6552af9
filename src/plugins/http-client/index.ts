/*
 * Sends HTTP requests through the shell's plugin, or through the browser's client outside the
 * shell, as decided at each call. In the shell, each request gets a number by which its abort
 * signal can cancel it.
 */
import { messageOf } from "../../runtime/failures";
import { callPlugin, inShell } from "../shell";
import {
  type HttpClientPlugin,
  type HttpRequest,
  type HttpResponse,
  type TransportError,
  TransportFailure,
} from "./definitions";
import { webHttpClient } from "./web";

export * from "./definitions";

const service = "HttpClientPlugin";
let requests = 0;

const shellHttpClient: HttpClientPlugin = {
  async send(request: HttpRequest, signal?: AbortSignal): Promise<HttpResponse> {
    // A signal that was aborted earlier fires no further event, so the listener below would miss
    // it.
    signal?.throwIfAborted();
    const id = ++requests;
    // A failed abort is ignored, since the pending `send` call settles the request.
    const cancel = () => void callPlugin(service, "abort", id).catch(() => {});
    signal?.addEventListener("abort", cancel, { once: true });
    try {
      return await callPlugin<HttpResponse>(service, "send", request, id);
    } catch (error) {
      throw new TransportFailure(messageOf(error) as TransportError);
    } finally {
      // The signal may outlive this request; a later abort would otherwise still send its number.
      signal?.removeEventListener("abort", cancel);
    }
  },
  acceptRouterCertificate: (address) => callPlugin(service, "acceptRouterCertificate", address),
};

export const httpClient: HttpClientPlugin = {
  send: (request, signal) => (inShell() ? shellHttpClient : webHttpClient).send(request, signal),
  acceptRouterCertificate: (address) =>
    (inShell() ? shellHttpClient : webHttpClient).acceptRouterCertificate(address),
};
