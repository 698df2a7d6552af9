import { Hono } from "hono";
import { isOwnCaller } from "./callers";
import { type OrderName, orders } from "./orders";
import { closedPage } from "./phone/closedPage";
import type { Pages } from "./phone/pages";
import { pageScript } from "./phone/script";
import { paths } from "./phone/wire";
import { stateOf } from "./state";
import type { World } from "./world";

/** What a running home answers under `/__home/`: the phone's script, orders, its state and its log. */
export function desk(world: World, pages: Pages): Hono {
  const app = new Hono();
  app.use(async ({ req, body }, next) => (isOwnCaller(req.header()) ? next() : body(null, 403)));

  app.get(paths.script, ({ body }) =>
    body(pageScript(pages.setup()), 200, {
      "content-type": "text/javascript",
      "cache-control": "no-store",
    }),
  );
  app.get(paths.closed, ({ html }) => html(closedPage));
  app.get("/__home/state", ({ json }) => json(stateOf(world)));
  app.get("/__home/log", ({ json }) => json(world.log.entries));
  app.post("/__home/orders/:name", async ({ req, json }) => {
    const order = orders[req.param("name") as OrderName] as
      | ((world: World, args: unknown) => unknown)
      | undefined;
    if (!order) return json({ error: "no such order", orders: Object.keys(orders) }, 404);
    try {
      const args = JSON.parse((await req.text()) || "{}");
      // Where an order can do without, its arguments have a default, and don't count in `length`.
      if (order.length > 1 && Object.keys(args).length === 0)
        throw new Error(`${req.param("name")} needs arguments: see simulator/README.md`);
      order(world, args);
      return json({ done: true });
    } catch (error) {
      return json({ error: String(error) }, 400);
    }
  });
  return app;
}
