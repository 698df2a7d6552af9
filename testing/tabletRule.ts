import { accessOf } from "../simulator/router/rules";
import type { StartOptions } from "./arrange";
import { type App, startApp } from "./startApp";

const tablet = "Leo's tablet";

/** What the router blocks for the tablet */
export const tabletAccess = (app: App) => accessOf(app.world.router, tablet);

/** Opens one of the screens behind the tablet's rule screen. */
export async function startOnTablet(view: string, options: StartOptions): Promise<App> {
  const app = await startApp({ signedIn: "local", ...options });
  const { deviceCollection } = await import("../src/extensions/models/devicelist/deviceCollection");
  const find = () => deviceCollection.find((device) => device.get("deviceName") === tablet);
  await app.until(find);
  await app.open("vantrel_parental_controls/deviceHandle", { model: find() });
  await app.wait(1);
  await app.open(`vantrel_parental_controls/${view}`);
  await app.wait(1);
  return app;
}
