import type { World } from "../../simulator/world";
import { isShown } from "../screen";
import type { App } from "../startApp";

/** Whether the phone gets an answer from the home's router, in whatever way */
const reachesRouter = ({ phone, router, internet }: World): boolean => {
  const isNear = phone.routers.includes(router) && router.state === "on";
  return isNear || (phone.isOnline && internet.up && router.isOnline);
};

/** What a screen may say, and when it is true */
const claims: [claim: RegExp, isTrue: (world: World) => boolean][] = [
  [/Harbour Home is Online/, ({ router }) => router.isOnline],
  [
    /Harbour Home has no internet connection|No internet connection detected/,
    ({ router }) => !router.isOnline,
  ],
  [/Your device has no internet connection/, ({ phone }) => !phone.isOnline],
  [/You aren't connected to/, (world) => !reachesRouter(world)],
  [/cloud service is unavailable/, ({ phone, cloud }) => !(phone.isOnline && cloud.isUp && !cloud.outage)],
  [/unexpected error|could not be loaded|timed out|Restarted\.|Log out and log in/i, () => false],
];

/** The time from one check of the connection to the next, and what the check itself takes */
const longestMistake = 35;

/**
 * Lets the seconds pass and fails when a right password is called wrong, or a screen says for long what is not true:
 * for more than `longest` seconds.
 */
export async function watch(app: App, seconds: number, longest = longestMistake): Promise<void> {
  const mistakes = claims.map(() => 0);
  for (let second = 0; second < seconds; second++) {
    await app.wait(1);
    if (isShown(/incorrect|password is wrong/i)) throw new Error("a right password is called wrong");
    claims.forEach(([claim, isTrue], index) => {
      const isWrong = !isTrue(app.world) && isShown(claim);
      mistakes[index] = isWrong ? (mistakes[index] as number) + 1 : 0;
      if ((mistakes[index] as number) > longest) throw new Error(`for too long the screen says ${claim}`);
    });
  }
}
