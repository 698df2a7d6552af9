/*
 * Connects real web sockets to the simulated push service. An upgrade on the push path becomes a
 * small socket object that the service can send to and close, while incoming messages and the end
 * of the connection are passed the other way.
 */
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { WebSocketServer } from "ws";
import { isOwnCaller } from "./callers";
import { pushPath, pushServiceOf, type Socket } from "./cloud/motion/push";
import type { World } from "./world";

/** Serves the push service over real web sockets. `upgrade` listens to the HTTP server of the page. */
export function openPushSockets({ cloud }: World) {
  const server = new WebSocketServer({
    noServer: true,
    verifyClient: ({ req }: { req: IncomingMessage }) => isOwnCaller(req.headers),
  });
  return {
    upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): void {
      // Other paths are left untouched, for another listener to take.
      if (!request.url?.startsWith(pushPath)) return;
      server.handleUpgrade(request, stream, head, (webSocket) => {
        const push = pushServiceOf(cloud);
        const socket: Socket = { send: (text) => webSocket.send(text), close: () => webSocket.close() };
        webSocket.on("message", (text) => push.receive(socket, String(text)));
        // An error is followed by a close, so `forget` can come twice for one socket.
        for (const end of ["close", "error"]) webSocket.on(end, () => push.forget(socket));
        // Comes last, so that the listeners are in place before the service uses the socket.
        push.accept(socket);
      });
    },
    close(): void {
      for (const webSocket of server.clients) webSocket.terminate();
    },
  };
}
