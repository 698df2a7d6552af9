import { accessOf } from "../simulator/router/rules";
import type { StartOptions } from "./arrange";
import { type App, startApp } from "./startApp";
import type { User } from "./user";

export const leo = "Leo's tablet";
export const setRules = "/parentalcontrol/SetParentalControlSettings";
export const notSaved = "Your data has not been saved. Please try again.";

export const rulesOf = ({ world }: User) => world.router.settings.parentalControl.rules;
export const isBlocked = ({ world }: User, name = leo): boolean => accessOf(world.router, name).isBlocked;

export const propertiesOf = ({ world }: User, name = leo): Record<string, string> =>
  Object.fromEntries(
    world.router.devices.find(name)?.properties.map(({ name, value }) => [name, value]) ?? [],
  );

/** On the screen of Leo's tablet, which is paused on school nights unless the options say otherwise. */
export async function openLeo(options: StartOptions = {}): Promise<App> {
  const app = await startApp({
    signedIn: "local",
    scene: "bedtime",
    screen: "vantrel_parental_controls",
    ...options,
  });
  await app.until(leo);
  await app.tap(/Leo's tablet/);
  await app.until("Schedule a Pause");
  await app.wait(2);
  return app;
}

/** What the router blocks for Leo's tablet */
export const tabletAccess = ({ world }: User) => accessOf(world.router, leo);

/** On one of the screens behind the tablet's own. It has no rule unless the options give it one. */
export async function startOnTablet(view: string, options: StartOptions): Promise<App> {
  const app = await startApp({ signedIn: "local", ...options });
  const { deviceCollection } = await import("../src/extensions/models/devicelist/deviceCollection");
  const find = () => deviceCollection.find((device) => device.get("deviceName") === leo);
  await app.until(find);
  await app.open("vantrel_parental_controls/deviceHandle", { model: find() });
  await app.wait(1);
  await app.open(`vantrel_parental_controls/${view}`);
  await app.wait(1);
  return app;
}
