import { findRouter } from "../../../../extensions/saving/findRouter";
import type { Sandbox } from "../../../../runtime/sandbox";
import { sleep } from "../../../../runtime/sleep";

const searchPause = 5000;

/** Searches until the router is on the phone's network, a limited number of times. */
export async function rediscover(
  { connectivity }: Sandbox,
  { searches, firstDelay = searchPause }: { searches: number; firstDelay?: number },
): Promise<void> {
  for (let count = 0; count < searches && !connectivity.isBehindRouter; count++) {
    await sleep(count === 0 ? firstDelay : searchPause);
    await findRouter();
  }
}
