import { currentRouter } from "../models/requests";
import { services } from "../services";

/** Milliseconds until the router's network and the devices on it are back */
const restartTime = 10_000;

let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * Through the cloud a save ends before the router has restarted its network, so the devices are read again once it
 * has. A sign-out and a change of the router call that off.
 */
export function readDevicesAfterRestart(): void {
  const { authentication, sharedModels } = services();
  if (authentication?.loggedIn !== "cloud") return;
  const router = currentRouter();
  clearTimeout(timer);
  timer = setTimeout(() => {
    if (currentRouter() === router) sharedModels?.devicelist?.deviceCollection.look().catch(() => {});
  }, restartTime);
}
