/*
 * Plays the server side of a Pusher-style push service in memory. A socket is accepted and told
 * its id, subscribes with a signature bound to that id, and then gets what is published to its
 * channels. Connections last only while the phone can be reached: a network event drops them all,
 * and publishing checks again first.
 */
import { createHmac } from "node:crypto";
import { featureState } from "../../featureState";
import type { World } from "../../world";
import type { Cloud } from "../cloud";

/** The server's end of one web socket */
export interface Socket {
  send(text: string): void;
  close(): void;
}

interface Client {
  id: string;
  channels: Set<string>;
}

export const pushPath = "/__home/push/";

/** The hosted push service: sockets subscribe to private channels with a signature from the motion service. */
class PushService {
  readonly #world: World;
  readonly #clients = new Map<Socket, Client>();
  /**
   * Only counts up, so a socket that connects again gets a new id and its old signatures no longer
   * fit.
   */
  #count = 0;

  constructor(world: World) {
    this.#world = world;
    world.phone.events.on("network", () => this.dropAll());
  }

  get connections(): number {
    return this.#clients.size;
  }

  get subscriptions(): string[] {
    return [...this.#clients.values()].flatMap(({ channels }) => [...channels]);
  }

  /**
   * Covers socket id and channel together, so a signature fits just one channel on one connection.
   * `receive` computes it again to compare.
   */
  sign(socketId: string, channel: string): string {
    return `motion:${createHmac("sha256", "simulated").update(`${socketId}:${channel}`).digest("hex")}`;
  }

  accept(socket: Socket): void {
    if (!this.#reachesPhone()) {
      socket.close();
      return;
    }
    const id = `${++this.#count}.1`;
    this.#clients.set(socket, { id, channels: new Set() });
    send(socket, "pusher:connection_established", { socket_id: id, activity_timeout: 120 });
  }

  receive(socket: Socket, text: string): void {
    // Messages from a socket that was refused, dropped or forgotten are ignored.
    const client = this.#clients.get(socket);
    if (!client) return;
    const { event, data } = JSON.parse(text);
    if (event === "pusher:ping") send(socket, "pusher:pong", {});
    if (event === "pusher:unsubscribe") client.channels.delete(data.channel);
    if (event !== "pusher:subscribe") return;
    if (data.auth === this.sign(client.id, data.channel)) {
      client.channels.add(data.channel);
      send(socket, "pusher_internal:subscription_succeeded", {}, data.channel);
    } else send(socket, "pusher:subscription_error", { type: "AuthError", status: 401 }, data.channel);
  }

  /**
   * Removes the socket without closing it, unlike dropAll.
   */
  forget(socket: Socket): void {
    this.#clients.delete(socket);
  }

  publish(channel: string, event: string, data: object): void {
    // Dropping empties the map, so the loop below then sends nothing.
    if (!this.#reachesPhone()) this.dropAll();
    for (const [socket, { channels }] of this.#clients)
      if (channels.has(channel)) send(socket, event, data, channel);
  }

  dropAll(): void {
    for (const socket of this.#clients.keys()) socket.close();
    this.#clients.clear();
  }

  #reachesPhone(): boolean {
    const { phone, routers } = this.#world;
    // Without a router whose network the phone has joined, only the phone's own `isOnline` counts.
    const router = routers.find(({ networks }) => networks.some(({ ssid }) => ssid === phone.wifi));
    return phone.isOnline && (router?.isOnline ?? true);
  }
}

/**
 * `data` is encoded twice, as Pusher messages carry it as a string within the JSON. An undefined
 * `channel` is left out.
 */
const send = (socket: Socket, event: string, data: object, channel?: string) =>
  socket.send(JSON.stringify({ event, channel, data: JSON.stringify(data) }));

export const pushServiceOf = featureState("pushService", (cloud: Cloud) => new PushService(cloud.world));
