import { currentRouter } from "../models/requests";
import { services } from "../services";

/** Milliseconds until the network of a quick router and the devices on it are back, and that of a slow one */
const restartTimes = [10_000, 60_000];

let timers: ReturnType<typeof setTimeout>[] = [];

/**
 * Through the cloud a save ends before the router has restarted its network, so the devices are read again once it
 * has. A sign-out and a change of the router call that off.
 */
export function readDevicesAfterRestart(): void {
  const { authentication, sharedModels } = services();
  if (authentication?.loggedIn !== "cloud") return;
  const router = currentRouter();
  const look = () => {
    if (currentRouter() === router) sharedModels?.devicelist?.deviceCollection.look().catch(() => {});
  };
  timers.forEach(clearTimeout);
  timers = restartTimes.map((time) => setTimeout(look, time));
}
