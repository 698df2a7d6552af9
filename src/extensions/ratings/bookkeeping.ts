import { Lazy } from "../../runtime/lazy";
import type { Sandbox } from "../../runtime/sandbox";
import { shown } from "../../runtime/screens";
import { changeRating, noCounts, userRating } from "./userRating";

const heralds = new Lazy(() => import("./heralds"));
const dueAfter = { sessions: 5, saves: 2 };
/** The dashboard comes to rest first. */
const delay = 1000;

function askIfDue(sandbox: Sandbox): void {
  setTimeout(() => {
    const { sessions, saves, isEnabled, isFinished } = userRating();
    const hasAccount = isEnabled && sandbox.connectivity.getCredentials().loginType === "cloud";
    const isDue = hasAccount && !isFinished && sessions >= dueAfter.sessions && saves >= dueAfter.saves;
    if (isDue && shown.path === "vantrel_homescreen")
      heralds.run(({ askForRating }) => askForRating(sandbox));
  }, delay);
}

const reactions = {
  "ratings:enable": () => changeRating({ isEnabled: true }),
  "ratings:session": () => changeRating({ sessions: userRating().sessions + 1 }),
  formSave: () => changeRating({ saves: userRating().saves + 1 }),
  // No rating is asked for right after an error.
  errorHandler: () => changeRating(noCounts),
  logout: () => changeRating({ isEnabled: false }),
  // An update comes first: the question waits until the check at the start has found none.
  firmwareUnavailable: askIfDue,
};

export type RatingEvent = keyof typeof reactions;

export const record = (sandbox: Sandbox, event: RatingEvent): void => reactions[event](sandbox);
