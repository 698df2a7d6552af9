import { recoverStart } from "./features/failedStart";
import { globalEvent } from "./runtime/globalEvent";
import "./styles/main.css";
import "./features/ahead";
import { fitDisplay } from "./features/display";
import { extensions } from "./features/extensions";
import { initListeners } from "./features/listeners";
import { widgets } from "./features/widgets";
import { backButtonController } from "./libs/backButtonController";
import { debugTimer } from "./libs/debugTimer";
import * as log from "./libs/log";
import { secureStore } from "./plugins/secure-store";
import { install } from "./runtime/application";
import { refreshDevice } from "./runtime/device";
import { applicationSandbox } from "./runtime/sandbox";
import { local } from "./runtime/store";
import { setLanguage } from "./runtime/text/languages";
import { t } from "./runtime/text/translate";
import { startRouter } from "./widgets/vantrel_router/main";

/** A quick start goes without a spinner. */
const patience = 1000;

const element = (id: string) => document.getElementById(id) as HTMLElement;

log.init();
debugTimer("app: timing start to dashboard");
const rootSpinner = element("rootSpinner");
element("rootSpinnerText").textContent = local.get("rootSpinnerText");
setTimeout(() => rootSpinner.querySelector(".spinner")?.removeAttribute("hidden"), patience);

// On its way while the phone gets ready
const language = setLanguage();

async function start(): Promise<void> {
  debugTimer("app: onDeviceReady to homescreen");
  // The phone looks for the stored sign-in while the services are made.
  await secureStore.readAhead("usercredentials", "originalCredentials", "dataCache");
  const device = refreshDevice();
  log.restoreAppLogFromRestartIfAvailable();
  document.documentElement.classList.add(device.os);
  backButtonController.listen();
  const sandbox = applicationSandbox(device);
  install({ sandbox }, extensions);
  // `withTools`, written out: behind an imported constant the bundler would still ship the recorder's file.
  if ((import.meta.env.DEV || import.meta.env.VITE_WITH_TOOLS === "true") && local.get("mockData")) {
    await (await import("./extensions/mockData")).startRecorder(sandbox);
  }
  // Happens while the phone looks for a stored sign-in. Nothing is drawn before the language is known.
  const ready = language.then(() => {
    document.title = t("Home network");
    initListeners(sandbox);
    fitDisplay(device);
  });
  await startRouter(sandbox, widgets, element("startWidget"), ready);
}

const recover = (error: unknown) => recoverStart(error, rootSpinner);
globalEvent.on("firstScreenFailed", recover);

const begin = () => start().catch(recover);
// Only the shell says when the phone is ready; a plain browser always is.
if (window.nativeShell) document.addEventListener("deviceready", begin, { once: true });
else void begin();
