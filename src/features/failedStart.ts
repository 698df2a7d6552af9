import { vrex } from "../corvex-lib/corvex-vrex";
import { reportFailure } from "../runtime/failures";
import { local, session } from "../runtime/store";
import { t } from "../runtime/text/translate";

const retriedKey = "restartedAfterFailedStart";
/** Beside the router's answers: what is stored only to be shown sooner */
const caches = ["discoveredRoutersCache", "iceMachineConnectivity", "db.cache", "db.connectivity"];

/**
 * The start has thrown, most likely over something cached. The caches are dropped and the app starts again, once
 * in a session; after that the user is told in `page`. The sign-in and what the user has made stay.
 */
export async function recoverStart(error: unknown, page: HTMLElement): Promise<void> {
  reportFailure("the app did not start", error);
  if (session.get(retriedKey) !== null) return offerAnotherStart(page);
  session.set(retriedKey, "true");
  vrex.cache.clear();
  for (const key of caches) local.remove(key);
  await vrex.cache.forget().catch(() => {});
  // Where the mark cannot be stored, the app would restart for ever.
  if (session.isLasting(retriedKey)) window.location.reload();
  else offerAnotherStart(page);
}

function offerAnotherStart(page: HTMLElement): void {
  const message = document.createElement("p");
  message.textContent = t("The app could not start.");
  const again = document.createElement("button");
  again.className = "button";
  again.textContent = t("Try again");
  again.addEventListener("click", () => window.location.reload());
  page.replaceChildren(message, again);
  // The sign-in goes on, and removes the start page by its id.
  page.removeAttribute("id");
  document.body.append(page);
}
