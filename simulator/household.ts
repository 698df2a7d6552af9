/*
 * Turns one simulated world into a home that real HTTP requests, sockets and web sockets can
 * reach. The desk and the web sockets share one `Pages`, made from the world's phone, and `end`
 * ends the world and closes both kinds of sockets.
 */
import { getRequestListener } from "@hono/node-server";
import { desk } from "./desk";
import { Pages } from "./phone/pages";
import { playScenes, type SceneName } from "./scenes";
import { openSockets, type Sockets } from "./sockets";
import { openWebSockets } from "./webSockets";
import { World } from "./world";

export interface Household {
  world: World;
  /** Answers everything under `/__home/`. */
  answer: ReturnType<typeof getRequestListener>;
  /** Accepts the web sockets under `/__home/`. */
  upgrade: ReturnType<typeof openWebSockets>["upgrade"];
  isInTransit: Sockets["isInTransit"];
  hasDelivered: Pages["hasDelivered"];
  end(): void;
}

/** A world whose router, cloud and phone can be reached by real requests. */
export async function openHousehold(
  scene?: SceneName | SceneName[],
  world = new World(),
): Promise<Household> {
  playScenes(world, scene);
  const sockets = await openSockets(world);
  const pages = new Pages(world.phone);
  const webSockets = openWebSockets(world, pages);
  return {
    world,
    upgrade: webSockets.upgrade,
    answer: getRequestListener(desk(world, pages).fetch),
    isInTransit: sockets.isInTransit,
    // Called on `pages` here, so it keeps its `this` when a caller passes the function around
    // alone.
    hasDelivered: (traffic) => pages.hasDelivered(traffic),
    end() {
      world.end();
      sockets.close();
      webSockets.close();
    },
  };
}
