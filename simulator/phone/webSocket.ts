/*
 * Connects a page to the push service without a network, using the world's clock for each delay of
 * 10 ms.
 */
import { pushServiceOf, type Socket } from "../cloud/motion/push";
import type { World } from "../world";

const latency = 10;

/** A `WebSocket` class for a page in this process. It reaches the push service on the world's clock. */
export function inProcessWebSocket({ cloud, clock }: World) {
  return class {
    onopen?: () => void;
    onmessage?: (event: { data: string }) => void;
    onclose?: (event: { code: number }) => void;
    readonly #server: Socket = {
      send: (data) => void clock.after(latency, () => this.onmessage?.({ data })),
      close: () => void clock.after(latency, () => this.onclose?.({ code: 1006 })),
    };
    readonly #cancelOpening = clock.after(latency, () => {
      // The page hears of the opening before the service accepts the socket, so nothing from the
      // service can precede onopen.
      this.onopen?.();
      pushServiceOf(cloud).accept(this.#server);
    });

    send(text: string): void {
      clock.after(latency, () => pushServiceOf(cloud).receive(this.#server, text));
    }

    close(): void {
      // A socket closed within its first 10 ms never opens, but onclose still follows, with code
      // 1006.
      this.#cancelOpening();
      pushServiceOf(cloud).forget(this.#server);
      this.#server.close();
    }
  };
}
