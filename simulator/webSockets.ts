/*
 * Accepts upgrades under "/__home/" on an HTTP server that it doesn't own, and joins each socket
 * to the push service or to one page of the phone, chosen by its URL. Messages then pass both ways
 * until the socket closes or fails.
 */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { type WebSocket, WebSocketServer } from "ws";
import { isOwnCaller } from "./callers";
import { pushPath, pushServiceOf, type Socket } from "./cloud/motion/push";
import type { Pages } from "./phone/pages";
import { paths } from "./phone/wire";
import type { World } from "./world";

/** Serves the page's web sockets, to its phone and to the push service. `upgrade` listens to its HTTP server. */
export function openWebSockets({ cloud }: World, pages: Pages) {
  const server = new WebSocketServer({
    noServer: true,
    // A caller that fails this check is refused during the handshake, so neither function below
    // ever sees its socket.
    verifyClient: ({ req }: { req: IncomingMessage }) => isOwnCaller(req.headers),
  });

  function toPhone(webSocket: WebSocket, page: string): void {
    const { take, close } = pages.open(page, (message) => webSocket.send(JSON.stringify(message)));
    webSocket.on("message", (call) => take(JSON.parse(String(call))));
    for (const end of ["close", "error"]) webSocket.on(end, close);
  }

  function toPushService(webSocket: WebSocket): void {
    const push = pushServiceOf(cloud);
    // One object stands for the connection in accept, receive and forget, so the push service can
    // recognise it by identity.
    const socket: Socket = { send: (text) => webSocket.send(text), close: () => webSocket.close() };
    webSocket.on("message", (text) => push.receive(socket, String(text)));
    for (const end of ["close", "error"]) webSocket.on(end, () => push.forget(socket));
    push.accept(socket);
  }

  return {
    upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): void {
      const { url = "" } = request;
      // Vite has a web socket of its own on the same server.
      if (!url.startsWith("/__home/")) return;
      server.handleUpgrade(request, stream, head, (webSocket) => {
        // The push path is tested first; for any other URL, what follows the length of paths.phone
        // names the page.
        if (url.startsWith(pushPath)) toPushService(webSocket);
        else toPhone(webSocket, url.slice(paths.phone.length));
      });
    },
    // Ends the open sockets at once, without a closing handshake.
    close(): void {
      for (const webSocket of server.clients) webSocket.terminate();
    },
  };
}
