import type { WanStatus } from "../../../corvex-lib/corvex-vrex/actions/router";
import type { UserCredentials } from "../../../extensions/connectivity/credentials";
import type { GoBack } from "./modemSteps";

/** The router as it was last seen. It is stored, so that it can be named when it is gone. */
export interface Device extends Partial<Omit<WanStatus, "wanStatus">> {
  routerName?: string;
  modelNumber?: string;
  hardwareVersion?: string;
  serialNumber?: string;
  /** "NotConnected" when the router could not be asked or has no line; missing until a check knows */
  wanStatus?: WanStatus["wanStatus"] | "NotConnected";
  connectionStatus?: string | undefined;
}

/** The live record: whoever holds the machine reads it and may write into it. */
export interface IceMachineContext {
  device: Device;
  /** The live record itself */
  credentials: UserCredentials;
  /** The router of the sign-in is on the phone's network. */
  isBehindRouter?: boolean;
  isSetup?: boolean;
  /** The login type of the sign-in under way */
  isLoggedIn?: "local" | "cloud" | boolean;
  /** Where the machine rests. "offline" also while it looks again beneath that screen. */
  currentState?: string;
  lastState?: string;
  /** A check was asked for while the last one was ending. */
  isStartQueued: boolean;
  /** When the last check began */
  checkedAt: number;
  /** Tests of the phone's own connection that found none, since one that did */
  checkConnectionTries: number;
  /** The check goes on from the screen that says that the phone has no connection. */
  fromNoData: boolean;
  /** The router could not be read. */
  hasDeviceInfoError: boolean;
  isCloudAvailable: boolean;
  isCloudAPIAvailable: boolean;
  /** The cloud has answered, be it with a failure of its own. */
  isCloudInReach: boolean;
  /** The user asked to try again: a few more checks follow by themselves. */
  shouldRetryOffline: boolean;
  offlineRetryCount: number;
  /** A screen says that the router or the internet is gone. */
  isScreenUp: boolean;
  /** The check has led to a screen that says so. */
  isOffline: boolean;
  /** The user has tried one of the things on the list. */
  isOfflineFromTroubleshooting: boolean;
  /** The user goes on without internet. */
  hasSeenOffline: boolean;
  /** The last of the two screens that offer a log-out was the one for a phone away from its router. */
  isAwayFromRouter: boolean;
  /** The screens are about another network of the account. The signed-in router's record waits here meanwhile. */
  otherNetwork?: { networkId: string; ownDevice: Device } | undefined;
  goBack?: GoBack;
  /** Where the app goes when the screens are done, in place of back */
  restartPath?: string | undefined;
  /** The user has signed in meanwhile: home comes next. */
  finishToHome?: boolean;
}

export type IceMachineEvent =
  | "BACK"
  | "CLOUDDOWN"
  | "CONTINUEUSINGAPP"
  | "DEVICEOFFLINE"
  | "DONE"
  | "FORCEOFFLINE"
  | "FORCEONLINE"
  | "FORCETROUBLESHOOTING"
  | "IDENTIFYMODEM"
  | "LIGHTSON"
  | "LOGOUT"
  | "NEXT"
  | "OFFLINE"
  | "ONLINE"
  | "PAUSE"
  | "RESTART"
  | "RESTARTMODEM"
  | "RESUME"
  | "ROUTE"
  | "START"
  | "SWITCHNETWORK"
  | "TROUBLESHOOT"
  | "TRYAGAIN"
  | "UPGRADE"
  | "WIRING";

export const freshContext = {
  checkedAt: Number.NEGATIVE_INFINITY,
  isStartQueued: false,
  checkConnectionTries: 0,
  fromNoData: false,
  hasDeviceInfoError: false,
  isCloudAvailable: false,
  isCloudAPIAvailable: false,
  isCloudInReach: false,
  shouldRetryOffline: false,
  offlineRetryCount: 0,
  isScreenUp: false,
  isOffline: false,
  isOfflineFromTroubleshooting: false,
  hasSeenOffline: false,
  isAwayFromRouter: false,
};

/** The phone is on the network of the router that the screens are about. */
export const isBehindShownRouter = ({ isBehindRouter, otherNetwork }: IceMachineContext): boolean =>
  isBehindRouter === true && !otherNetwork;

export const isWanConnected = ({ wanStatus }: Device): boolean =>
  wanStatus !== undefined && ["Connected", "Connecting", "DHCP"].includes(wanStatus);

/** Routers call that no internet, so it counts whether the cloud answers. */
export const hasIPv6Alone = ({ wanStatus, wanIPv6Status }: Device): boolean =>
  wanStatus !== "Connected" && wanIPv6Status === "Connected";

export const isInternetConnected = (device: Device): boolean =>
  isWanConnected(device) && device.connectionStatus === "InternetConnected";

export const isLineKnown = ({ device }: IceMachineContext): boolean => device.wanStatus !== undefined;

export const isLocalLogin = ({ credentials }: IceMachineContext): boolean =>
  credentials.loginType === "local";

/** The requests go to the router itself, whoever the user is signed in as. */
export const isAtHome = (context: IceMachineContext): boolean =>
  context.isBehindRouter === true || isLocalLogin(context);
