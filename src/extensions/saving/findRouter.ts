import { services } from "../services";

/** Searches the phone's network for a router that may have moved, and routes requests to where it is found. */
export async function findRouter(): Promise<void> {
  const { discoveredRouters, connectivity } = services();
  await discoveredRouters?.clearAndSearch().catch(() => {});
  await connectivity?.checkIfBehindRouter();
}
