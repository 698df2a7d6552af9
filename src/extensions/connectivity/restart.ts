import { storeAppLogForRestart } from "../../libs/log";
import { reportFailure } from "../../runtime/failures";
import type { Sandbox } from "../../runtime/sandbox";
import { local, session } from "../../runtime/store";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** The app starts over. */
    restartApp: [];
  }
}

const fadeTime = 200;
let isRestarting = false;

/** The page itself, for tests that cannot load another. */
export const page = { reload: () => window.location.reload() };

/** What the start page shows until the app is there, and before it goes. The text outlives the restart. */
export function showRootSpinner(text?: string): void {
  if (text !== undefined) local.set("rootSpinnerText", text);
  let spinner = document.getElementById("rootSpinner");
  if (!spinner) {
    spinner = document.createElement("div");
    spinner.id = "rootSpinner";
    spinner.className = "rootSpinner";
    spinner.setAttribute("role", "status");
    const circle = document.createElement("div");
    circle.className = "spinner";
    const caption = document.createElement("p");
    caption.id = "rootSpinnerText";
    spinner.append(circle, caption);
    document.body.append(spinner);
  }
  const caption = spinner.querySelector("#rootSpinnerText");
  if (caption && text !== undefined) caption.textContent = text;
}

/** Loads the page anew. Nothing of this run survives but what is stored here, and what others have stored. */
export function restartApp(sandbox: Sandbox): void {
  if (isRestarting) return;
  isRestarting = true;
  console.log("RESTARTING APP.");
  try {
    storeAppLogForRestart();
  } catch (error) {
    reportFailure("the log was not kept for the restart", error);
  }
  const cutout = local.get("cutout_top");
  if (cutout !== null) session.set("beforeRestartCutoutInfo", cutout);
  session.set("restart", "true");
  showRootSpinner();
  document.getElementById("startWidget")?.classList.add("out");
  sandbox.database.restart();
  setTimeout(() => {
    isRestarting = false;
    page.reload();
  }, fadeTime);
}
