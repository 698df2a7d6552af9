import { vrex } from "../corvex-lib/corvex-vrex";
import { reportFailure } from "../runtime/failures";
import { local, session } from "../runtime/store";
import { t } from "../runtime/text/translate";

const retriedKey = "restartedAfterFailedStart";
/** Beside the router's answers: what is stored only to be shown sooner */
const caches = ["discoveredRoutersCache", "iceMachineConnectivity", "db.cache", "db.connectivity"];

/**
 * The start has thrown, most likely over something cached. The caches are dropped and the app starts again, once
 * in a session; after that the user is told in `startPage`. The sign-in and what the user has made stay.
 */
export async function recoverStart(error: unknown, startPage: HTMLElement): Promise<void> {
  reportFailure("the app did not start", error);
  const hasRetried = session.get(retriedKey) !== null;
  session.set(retriedKey, "true");
  // Where the mark cannot be stored, the app would restart for ever.
  if (hasRetried || !session.isLasting(retriedKey)) return offerAnotherStart(startPage);
  vrex.cache.clear();
  for (const key of caches) local.remove(key);
  await restart().catch(() => offerAnotherStart(startPage));
}

async function restart(): Promise<void> {
  await vrex.cache.forget();
  const { page } = await import("../extensions/connectivity/leaving");
  page.reload();
}

function offerAnotherStart(startPage: HTMLElement): void {
  const message = document.createElement("p");
  message.textContent = t("The app could not start.");
  const again = document.createElement("button");
  again.className = "button";
  again.textContent = t("Try again");
  again.addEventListener("click", () => window.location.reload());
  startPage.replaceChildren(message, again);
  // The sign-in goes on, and removes the start page by its id.
  startPage.removeAttribute("id");
  document.body.append(startPage);
}
