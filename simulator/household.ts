import { getRequestListener } from "@hono/node-server";
import { desk } from "./desk";
import { type SceneName, scenes } from "./scenes";
import { openSockets } from "./sockets";
import { World } from "./world";

export interface Household {
  world: World;
  /** Answers everything under `/__home/`. */
  answer: ReturnType<typeof getRequestListener>;
  end(): void;
}

/** A world whose router, cloud and phone can be reached by real requests. */
export async function openHousehold(scene?: SceneName, world = new World()): Promise<Household> {
  if (scene) scenes[scene](world, 1);
  const closeSockets = await openSockets(world);
  return {
    world,
    answer: getRequestListener(desk(world).fetch),
    end() {
      world.end();
      closeSockets();
    },
  };
}
