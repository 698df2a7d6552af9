import "./styles/main.css";
import { fitDisplay } from "./features/display";
import { extensions } from "./features/extensions";
import { initListeners } from "./features/listeners";
import { widgets } from "./features/widgets";
import { backButtonController } from "./libs/backButtonController";
import * as log from "./libs/log";
import { install } from "./runtime/application";
import { refreshDevice } from "./runtime/device";
import { reportFailure } from "./runtime/failures";
import { applicationSandbox } from "./runtime/sandbox";
import { local } from "./runtime/store";
import { setLanguage } from "./runtime/text/languages";
import { startRouter } from "./widgets/vantrel_router/main";

log.init();

/** Bundled code runs before the language is known, so nothing is drawn until it is. */
async function start(): Promise<void> {
  const device = refreshDevice();
  log.restoreAppLogFromRestartIfAvailable();
  document.documentElement.classList.add(device.os);
  backButtonController.listen();
  fitDisplay(device);
  await setLanguage();
  const sandbox = applicationSandbox(device);
  await install({ sandbox }, extensions);
  initListeners(sandbox);
  startRouter(sandbox, widgets, document.getElementById("startWidget") as HTMLElement);
}

const spinnerText = document.getElementById("rootSpinnerText");
if (spinnerText) spinnerText.textContent = local.get("rootSpinnerText");

const begin = () => start().catch((error) => reportFailure("the app did not start", error));
// Only the shell says when the phone is ready; a plain browser always is.
if (window.nativeShell) document.addEventListener("deviceready", begin, { once: true });
else void begin();
