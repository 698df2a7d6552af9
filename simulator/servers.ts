import { readFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { resolve } from "node:path";
import { getRequestListener } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { Hono } from "hono";
import { type Household, openHousehold } from "./household";
import { withPhone } from "./phone/wire";
import type { SceneName } from "./scenes";
import { World } from "./world";

export interface ServedHome {
  url: string;
  world: World;
  isInTransit: Household["isInTransit"];
  hasDelivered: Household["hasDelivered"];
  stop(): Promise<void>;
}

export interface ServeOptions {
  /** The folder of the built app */
  dist: string;
  scene?: SceneName | SceneName[];
  world?: World;
  /** Any free one when it does not say */
  port?: number;
}

/** A home with a built app in it, for a browser. Many can run side by side. */
export async function serveHome({
  dist,
  scene,
  world = new World(),
  port = 0,
}: ServeOptions): Promise<ServedHome> {
  const page = withPhone(await readFile(resolve(dist, "index.html"), "utf8"));
  const household = await openHousehold(scene, world);

  const app = new Hono();
  for (const path of ["/", "/index.html"]) app.get(path, ({ html }) => html(page));
  // A browser asks for an icon that a web view does not need.
  app.get("/favicon.ico", ({ body }) => body(null, 204));
  app.use("*", serveStatic({ root: resolve(dist) }));
  const answer = getRequestListener(app.fetch);

  const server = createServer((request, response) => {
    void (request.url?.startsWith("/__home/") ? household.answer : answer)(request, response);
  });
  server.on("upgrade", household.upgrade);
  await new Promise<void>((done, fail) => {
    server.once("error", fail);
    server.listen(port, "127.0.0.1", done);
  });
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}/`,
    world,
    isInTransit: household.isInTransit,
    hasDelivered: household.hasDelivered,
    stop: () =>
      new Promise((done) => {
        household.end();
        server.close(() => done());
        server.closeAllConnections();
      }),
  };
}
