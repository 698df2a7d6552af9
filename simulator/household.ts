import { getRequestListener } from "@hono/node-server";
import { desk } from "./desk";
import { playScenes, type SceneName } from "./scenes";
import { openSockets } from "./sockets";
import { World } from "./world";

export interface Household {
  world: World;
  /** Answers everything under `/__home/`. */
  answer: ReturnType<typeof getRequestListener>;
  end(): void;
}

/** A world whose router, cloud and phone can be reached by real requests. */
export async function openHousehold(
  scene?: SceneName | SceneName[],
  world = new World(),
): Promise<Household> {
  playScenes(world, scene);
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
