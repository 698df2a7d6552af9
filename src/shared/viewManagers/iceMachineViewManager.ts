import { areAlertsHeld } from "../../extensions/connectivity/alertHold";
import { isHostInFront, returnToHost } from "../../extensions/hostScreen";
import { setupHistory } from "../../libs/log";
import { addBackButtonCommand, removeBackButtonCommand } from "../../runtime/backButton";
import { globalEvent } from "../../runtime/globalEvent";
import type { MachineTransition } from "../../runtime/machine";
import { navigate, navigateUnchecked } from "../../runtime/navigate";
import type { Sandbox } from "../../runtime/sandbox";
import type { PathNeeding } from "../../runtime/screenPaths";
import { shown } from "../../runtime/screens";
import type { IceMachineContext, IceMachineEvent } from "../machines/iceMachine/context";
import { askToLogOut } from "./logOutModal";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** Whether the screen for a phone without connection says that the user's try found none either */
    showConnectionRetries: [];
    hideConnectionRetries: [];
  }
}

type Transition = MachineTransition<IceMachineContext, IceMachineEvent>;
type MachinePath = PathNeeding<"machine">;

const ownScreens = /vantrel_connectivity|vantrel_nodes_setup/;
/** Where a sign-in begins. Once it is done, nobody wants to go back there. */
const signInScreens = /^vantrel_login(\/(login2|selectLogin))?$/;
const longestHistory = 300;

const checkScreen = "vantrel_nodes_setup/checkConnection";

/** The screens of the states that have one */
export const screens: Readonly<Record<string, (context: IceMachineContext) => MachinePath | undefined>> = {
  errorNoData: () => "vantrel_connectivity/errorNoData",
  getDeviceInfo: ({ fromNoData }) => (fromNoData ? checkScreen : undefined),
  offline: () => "vantrel_connectivity/offline",
  offlineTroubleshooting: () => "vantrel_connectivity/offlineTroubleshooting",
  localNotBehindRouter: () => "vantrel_connectivity/localNotBehindRouter",
  deviceOffline: () => "vantrel_connectivity/deviceOffline",
  retryConnection: () => checkScreen,
  routerRestart: () => "vantrel_connectivity/routerRestart",
  wiring: () => "vantrel_nodes_setup/checkWiring",
  modemRestart: () => "vantrel_nodes_setup/restartModem",
  modemUnplug: () => "vantrel_nodes_setup/restartModemStep1",
  modemLightsOff: () => "vantrel_nodes_setup/restartModemStep2",
  modemLightsOn: () => "vantrel_nodes_setup/lightsStillOn",
  modemPlugin: () => "vantrel_nodes_setup/restartModemStep3",
  modemIdentify: () => "vantrel_nodes_setup/identifyModem",
};

/** Why a screen opens, for the log. */
function findings({ device, credentials, ...found }: IceMachineContext): object {
  const { wanStatus, connectionStatus } = device;
  return { ...found, loginType: credentials.loginType, wanStatus, connectionStatus };
}

/** Shows what the internet-connection machine announces, and leads back to where the user was when it is over. */
export function showIceMachine(sandbox: Sandbox): void {
  /** Shown last; the same screen is not opened twice in a row. */
  let path = "";
  /** Screens opened since the machine last came to rest */
  let count = 0;
  let backKey = "";

  /** The user has opened another screen over the machine's, such as a message that was tapped. */
  const isCovered = () =>
    !ownScreens.test(shown.path) && sandbox.history.getStack().some((below) => ownScreens.test(below));

  function show(next: MachinePath, machine: Transition): void {
    if (next !== path) {
      console.warn("ICEMACHINE NAVIGATE TO:", next, findings(machine.context));
      // What was said before the machine was there
      sandbox.connectivity.clearOffline();
      navigate(next, { machine });
      count += 1;
    }
    path = next;
  }

  /** The back key belongs to the machine while one of its screens is up. */
  function followBackKey(machine?: Transition): void {
    if (backKey) removeBackButtonCommand(backKey);
    const key = machine ? `${machine.id}:${machine.currentState}` : "";
    backKey = key;
    if (machine) {
      addBackButtonCommand(
        key,
        () => machine.service.send("BACK"),
        () => backKey === key,
      );
    }
  }

  function finish(context: IceMachineContext): void {
    const { history } = sandbox;
    returnToHost();
    followBackKey();
    path = "";
    if (context.isSetup) return;
    // What the user has opened stays, and so does a wizard that has taken the place of the machine's screens.
    if ((isCovered() && !context.finishToHome) || areAlertsHeld()) count = 0;
    for (const old of history.getStack()) if (ownScreens.test(old)) history.remove(old);
    if (count === 0) return;
    count = 0;
    const { finishToHome, restartPath } = context;
    const isSignedIn = sandbox.connectivity.connectivityMonitorStarted;
    const beneath = history.getStack();
    // The sign-in under way opens the dashboard, which draws its tiles for the router that it has read.
    if (beneath.length === 0 && !finishToHome && !restartPath && !isSignedIn) return;
    const isDone = isSignedIn && beneath.every((old) => signInScreens.test(old));
    if (beneath.length === 0 || isDone || finishToHome) history.push("vantrel_homescreen");
    context.finishToHome = false;
    context.restartPath = undefined;
    if (restartPath && restartPath !== "/") navigateUnchecked(restartPath);
    else history.back();
  }

  globalEvent.on("iceMachineConnectivity", (machine) => {
    const { context, currentState, id } = machine;
    const screen = screens[currentState]?.(context);
    const isShown = screen !== undefined || ["idle", "logout", "cloudUnavailable"].includes(currentState);
    // A check beneath a screen changes nothing for the others.
    if (isShown || !context.isScreenUp) context.currentState = currentState;
    const isNew = currentState !== context.lastState;
    if (isNew) {
      setupHistory.push(`${id}:${currentState}`);
      if (setupHistory.length > longestHistory) setupHistory.shift();
      context.lastState = currentState;
    }
    if (!isShown) return;
    if (areAlertsHeld() && currentState !== "idle") {
      machine.service.send("PAUSE");
      return;
    }

    if (currentState === "cloudUnavailable") sandbox.connectivity.failCloudUnavailable();
    else sandbox.connectivity.clearCloudUnavailable();
    if (currentState === "idle") finish(context);
    else if (currentState === "logout" && isNew) void askToLogOut(sandbox, machine);
    if (screen === undefined) return;
    if (isHostInFront() || (currentState === "offline" && sandbox.device.os === "ios")) {
      sandbox.nativeCommunicationsManager.showWebview();
    }
    show(screen, machine);
    if (!isCovered()) followBackKey(machine);
    if (currentState === "errorNoData") {
      const hasTriedAgain = context.checkConnectionTries > 1;
      globalEvent.emit(hasTriedAgain ? "showConnectionRetries" : "hideConnectionRetries");
    }
  });
}
