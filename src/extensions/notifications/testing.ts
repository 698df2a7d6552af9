import { pushClientOf } from "../../../simulator/phone/plugins/push";
import type { StartOptions } from "../../../testing/arrange";
import { type App, startApp } from "../../../testing/startApp";

export const reports = ({ world }: App, name: string) =>
  world.log.entries.filter(({ to, what }) => to === "reports" && what.startsWith(name));

/** The owner has signed in with the account and allowed notifications, and the phone is verified. */
export async function startOptedIn(options: StartOptions = {}): Promise<App> {
  const app = await startApp({ signedIn: "cloud", isNewPhone: true, ...options });
  if (app.world.phone.hasHost) {
    app.world.phone.host.send("afterTransactionFinish");
    app.world.phone.host.send("notificationToggle", { optIn: true });
  } else await app.tap("Allow");
  await app.until(() => [...app.world.cloud.messages.phones.values()].some(({ isVerified }) => isVerified));
  await app.wait(2);
  return app;
}

/** A registered phone whose owner now uses the router's password, or is signed out */
export async function startRegistered(options: StartOptions): Promise<App> {
  const app = await startApp(options);
  await app.finish(app.sandbox.notifications.init());
  await app.wait(2);
  return app;
}

export const tray = ({ world }: App): unknown[] =>
  pushClientOf(world.phone).tray.map(({ additionalData }) => additionalData["eventType"]);
