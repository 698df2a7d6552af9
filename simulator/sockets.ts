import { createServer, request as httpRequest, type Server } from "node:http";
import { Agent, createServer as createSecureServer, request as httpsRequest } from "node:https";
import type { AddressInfo } from "node:net";
import { getRequestListener, type HttpBindings } from "@hono/node-server";
import { Hono } from "hono";
import { generate } from "selfsigned";
import type { HttpRequest, HttpResponse } from "../src/plugins/http-client/definitions";
import { TransportFailure } from "../src/plugins/http-client/definitions";
import type { Cloud } from "./cloud/cloud";
import type { Router } from "./router/router";
import type { Transport, World } from "./world";

/** One certificate for all routers of this process: making one takes longer than starting a home. */
let certificate: ReturnType<typeof generate> | undefined;

/** A server of the home as a real one: what arrives is handed on, and silence stays silence. */
function front(receive: (request: HttpRequest) => Promise<HttpResponse>, origin: () => string) {
  const app = new Hono<{ Bindings: HttpBindings }>();
  app.all("*", async ({ req, env }) => {
    const { pathname, search } = new URL(req.url);
    const request: HttpRequest = {
      method: req.method as HttpRequest["method"],
      url: `${origin()}${pathname}${search}`,
      headers: req.header(),
      body: await req.text(),
      timeout: 0,
    };
    try {
      const { status, headers, body } = await receive(request);
      return new Response(body, { status, headers });
    } catch (error) {
      if (!(error instanceof TransportFailure)) throw error;
      env.incoming.socket.destroy();
      return new Response(null);
    }
  });
  return getRequestListener(app.fetch);
}

const listen = (server: Server): Promise<number> =>
  new Promise((resolve, reject) => {
    server.once("error", reject);
    server.listen(0, "127.0.0.1", () => resolve((server.address() as AddressInfo).port));
  });

export interface Sockets {
  /** Whether a request or its answer is on the wire. One that a server holds back is not. */
  isInTransit(): boolean;
  close(): void;
}

/**
 * Puts the world's routers and its cloud on sockets of their own, on loopback: routers on HTTPS with a certificate
 * that nobody but the phone accepts.
 */
export async function openSockets(world: World): Promise<Sockets> {
  certificate ??= generate([{ name: "commonName", value: "Vantrel router" }], { keyType: "ec" });
  const { private: key, cert } = await certificate;
  const servers = new Map<Router | Cloud, { server: Server; port: Promise<number> }>();
  // Only requests to a router trust its certificate.
  const agent = new Agent({ keepAlive: true, ca: cert, checkServerIdentity: () => undefined });

  const pending = { sent: 0, received: 0 };
  const counted = (side: keyof typeof pending, response: Promise<HttpResponse>) => {
    pending[side]++;
    return response.finally(() => pending[side]--);
  };

  const open = (target: Router | Cloud) => {
    const isCloud = target === world.cloud;
    const origin = () =>
      isCloud
        ? `https://${world.cloud.host}`
        : `${(target as Router).scheme}://${(target as Router).address}`;
    const listener = front((request) => counted("received", target.receive(request)), origin);
    const server = isCloud ? createServer(listener) : createSecureServer({ key, cert }, listener);
    const opened = { server, port: listen(server) };
    servers.set(target, opened);
    return opened;
  };

  const transport: Transport = async (target, request) => {
    const port = await (servers.get(target) ?? open(target)).port;
    return target === world.cloud ? send(request, port) : send(request, port, agent);
  };
  world.transport = (target, request) => counted("sent", transport(target, request));
  await Promise.all([world.cloud, ...world.routers].map((target) => open(target).port));

  return {
    isInTransit: () => pending.sent > pending.received,
    close() {
      agent.destroy();
      for (const { server } of servers.values()) {
        server.close();
        server.closeAllConnections();
      }
    },
  };
}

/** What the phone's HTTP client does on the wire. */
function send(
  { url, method, headers, body }: HttpRequest,
  port: number,
  agent?: Agent,
): Promise<HttpResponse> {
  const { pathname, search, hostname } = new URL(url);
  return new Promise((resolve, reject) => {
    const options = {
      host: "127.0.0.1",
      port,
      method,
      path: pathname + search,
      headers: { ...headers, host: hostname, "content-length": Buffer.byteLength(body ?? "") },
    };
    const fail = () => reject(new TransportFailure("refused"));
    const request = agent ? httpsRequest({ ...options, agent }) : httpRequest(options);
    request.on("error", fail);
    request.on("response", (response) => {
      const chunks: Buffer[] = [];
      response.on("data", (chunk: Buffer) => chunks.push(chunk));
      response.on("error", fail);
      response.on("end", () =>
        resolve({
          status: response.statusCode ?? 0,
          headers: response.headers as Record<string, string>,
          body: Buffer.concat(chunks).toString(),
        }),
      );
    });
    request.end(body);
  });
}
