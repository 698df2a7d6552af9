import { addBackButtonCommand } from "../../runtime/backButton";
import { globalEvent } from "../../runtime/globalEvent";
import type { Sandbox } from "../../runtime/sandbox";
import { getActiveView } from "../../runtime/screens";
import { WidgetLoader, type WidgetModules } from "../../runtime/widgets";
import { setupMachine } from "../../shared/machines/setupMachine";
import { Lifecycle } from "./js/lifecycle";
import { preloadInIdleTime } from "./js/preload";
import { VantrelRouter } from "./js/router";
import { followSetup } from "./js/setupMode";
import { Startup } from "./js/startup";

/**
 * The frame of the app: hosts every screen, decides the first one, and minds the app's pauses. The first screen waits
 * for `ready`.
 */
export async function startRouter(
  sandbox: Sandbox,
  modules: WidgetModules,
  element: HTMLElement,
  ready: Promise<void>,
): Promise<void> {
  const container = document.createElement("main");
  container.id = "controller";
  element.append(container);

  const widgets = new WidgetLoader(modules, sandbox);
  const router = new VantrelRouter(sandbox, widgets, container);
  const startup = new Startup(sandbox);
  const lifecycle = new Lifecycle(sandbox);

  router.listen();
  startup.listen();
  lifecycle.listen();
  setupMachine.start(sandbox, async () => (await import("../../shared/machines/setup")).startSetupMachine());
  followSetup(sandbox, router, startup, lifecycle);
  globalEvent.on("preload", (widget) => preloadInIdleTime(widgets, widget));
  // The bottom of the stack: with no screen or dialog to answer it, the back key leaves the app.
  addBackButtonCommand(
    "router",
    () => sandbox.util.appNavigator.exitApp(),
    () => getActiveView() !== undefined,
  );

  sandbox.authentication.init();
  // The host answers with a screen, which must not be drawn before the language is there.
  const tellHost = () => sandbox.nativeCommunicationsManager.sendStatusToNative("deviceReady");
  await startup.start(Promise.resolve(ready).then(tellHost));
}
