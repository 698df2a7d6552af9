import { type IceMachineContext, isAtHome, isInternetConnected, isLineKnown } from "./context";
import { flags } from "./flags";

/**
 * - `ONLINE`: nothing to say
 * - `OFFLINE`: the router or its internet connection is gone
 * - `DEVICEOFFLINE`: it is rather the phone that gets nowhere
 * - `CLOUDDOWN`: all is well but the cloud
 */
export type Decision = "ONLINE" | "OFFLINE" | "DEVICEOFFLINE" | "CLOUDDOWN";

const isCloudLogin = ({ credentials }: IceMachineContext) => credentials.loginType === "cloud";

/** The router is on the internet. Who is signed in through the cloud needs that too. */
export function isFoundOnline(context: IceMachineContext): boolean {
  const isHomeOnline = isInternetConnected(context.device);
  if (context.isCloudAvailable && context.isCloudAPIAvailable) return isHomeOnline || !isLineKnown(context);
  return isHomeOnline && !isCloudLogin(context);
}

/** What a check has found. The first rule that holds decides. */
export function decide(context: IceMachineContext): Decision {
  const { networkId, token } = context.credentials;
  const isCloudWell = context.isCloudAvailable && context.isCloudAPIAvailable;

  // A setup, or a restart that the app itself has caused, says what there is to say.
  if (context.isSetup || flags.isInterrupted) return "ONLINE";
  if (context.hasDeviceInfoError && networkId) {
    // From afar the cloud is the only way to the router: without it nobody knows how the router is.
    if (isAtHome(context)) return "OFFLINE";
    if (!isCloudWell) return context.isCloudInReach ? "CLOUDDOWN" : "DEVICEOFFLINE";
    // Without a token nobody could ask the router: the sign-in, which waits for the cloud, comes first.
    return token ? "OFFLINE" : "ONLINE";
  }
  if (isFoundOnline(context) || context.hasSeenOffline) return "ONLINE";
  if (isCloudLogin(context) && !networkId && !context.isCloudInReach) return "DEVICEOFFLINE";
  // A router that does not take the token does not tell either: then it counts whether anybody outside answers.
  const isHomeOnline = isLineKnown(context) ? isInternetConnected(context.device) : context.isCloudInReach;
  if (!isHomeOnline) return "OFFLINE";
  return isCloudLogin(context) ? "CLOUDDOWN" : "ONLINE";
}
