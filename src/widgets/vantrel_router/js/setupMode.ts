import { globalEvent } from "../../../runtime/globalEvent";
import { navigate } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import { shown } from "../../../runtime/screens";
import { setupMachine } from "../../../shared/machines/setupMachine";
import type { Lifecycle } from "./lifecycle";
import type { VantrelRouter } from "./router";
import type { Startup } from "./startup";

const quitPause = 500;

/** Hands the screens over to the setup machine and takes them back. */
export function followSetup(
  sandbox: Sandbox,
  router: VantrelRouter,
  startup: Startup,
  lifecycle: Lifecycle,
): void {
  const { event, context } = setupMachine;
  let pathOutside = "";

  event.on("enterSetup", () => {
    lifecycle.isInSetup = true;
    router.tracksHistory = false;
    pathOutside = shown.path;
    if (pathOutside) sandbox.history.push(pathOutside);
    startup.setStartupVars();
    if (sandbox.authentication.loggedIn) globalEvent.emit("editing");
    sandbox.connectivity.startListeners();
  });

  event.on("exitSetup", () => {
    lifecycle.isInSetup = false;
    router.tracksHistory = true;
    if (sandbox.authentication.loggedIn) globalEvent.emit("editing:stop");
    // During a longer setup the connection's machine comes to rest, and its offline screen no longer works.
    const isStale =
      pathOutside.startsWith("vantrel_connectivity/") && !sandbox.connectivity.iceMachine?.context.isScreenUp;
    // Nor is there a way back from a setup that came before the first screen.
    const isFirst = !pathOutside && sandbox.device.os === "android";
    if (router.isBack && (isStale || isFirst)) globalEvent.emit("restartApp");
    else if (router.isBack && pathOutside) sandbox.history.back();
    else if (router.isBack) {
      navigate("vantrel_login/nodesLogin");
      sandbox.nativeCommunicationsManager.clearAndHideWebview();
    } else if (pathOutside && context.hasRejectedHomekitWarning) globalEvent.emit("restartApp");
  });

  event.on("QUITRESUME", () => {
    setTimeout(() => {
      if (sandbox.device.os === "android") globalEvent.emit("restartApp");
      else {
        // The host goes on with a sign-in of its own.
        sandbox.connectivity.dropOriginalCredentials();
        sandbox.nativeCommunicationsManager.sendStatusToNative("cancelSetupResume");
      }
    }, quitPause);
  });

  // The user has signed in to add a node. The dashboard comes first, so that the back key leads to it.
  globalEvent.on("nthNodeLogin", () => {
    const addNode = () => navigate("vantrel_add_devices");
    if (shown.path === "vantrel_homescreen") addNode();
    else globalEvent.once("navigate:dashboard", addNode);
  });

  // A flow outside the machine takes the screens for a while.
  event.on("pauseSetup", () => {
    router.tracksHistory = true;
  });
  globalEvent.on("goTo:triggered", ({ path }) => {
    if (lifecycle.isInSetup && path.startsWith("vantrel_nodes_setup/")) router.tracksHistory = false;
  });
}
