import { pushServiceOf } from "../../../../simulator/cloud/motion/push";
import type { StartOptions } from "../../../../testing/arrange";
import { type App, startApp } from "../../../../testing/startApp";
import { local } from "../../../runtime/store";

export const enginesPath = "/api/devices/harbour-home-1/engines";

/** On the dashboard of a home that senses, with a phone that has seen the welcome. */
export async function startMotion(options: StartOptions = {}): Promise<App> {
  const app = await startApp({ signedIn: "cloud", scene: "motionQuiet", ...options });
  local.set("isVigilWelcomePopupShowed", true);
  return app;
}

/** In the live view, once samples come. */
export async function watch(options: StartOptions = {}): Promise<App> {
  const app = await startMotion(options);
  await app.open("vantrel_monitoring");
  await app.until("No Motion");
  return app;
}

/** The bodies of the requests whose path ends so */
export const requests = (app: App, ending: string): Record<string, unknown>[] =>
  app.sent
    .filter(({ url }) => new URL(url).pathname.endsWith(ending))
    .map(({ body }) => (body?.startsWith("{") ? JSON.parse(body) : {}));

export const connections = (app: App): number => pushServiceOf(app.world.cloud).connections;
