import { isFailure } from "../../../corvex-lib/corvex-vrex";
import type { DeviceInfo } from "../../../corvex-lib/corvex-vrex/actions/core";
import { isCloudDown } from "../../../vrex-js/exchange";
import {
  hasIPv6Alone,
  type IceMachineContext,
  isAtHome,
  isLineKnown,
  isLocalLogin,
  isWanConnected,
} from "./context";
import { flags } from "./flags";

/** Milliseconds from the start of one check to the start of the next that nobody asked for */
export const checkPause = 15_000;

/** The name of a refusal, also where it was about a token for which there is no new one for now */
function refusal(error: unknown): string {
  const failure = isFailure(error) && isFailure(error.cause) ? error.cause : error;
  return (isFailure(failure) && failure.kind === "refused" && failure.result) || "";
}

type Guard = (context: IceMachineContext, data: unknown) => boolean;

const isDisturbed = ({ isSetup }: IceMachineContext) => flags.isInterrupted || isSetup === true;

export const guards = {
  isAtHome,
  isLocalLogin,
  isWanConnected: ({ device }) => isWanConnected(device),
  hasIPv6Alone: ({ device }) => hasIPv6Alone(device),
  isNotInterrupted: () => !flags.isInterrupted,
  isDisturbed,
  isUndisturbed: (context) => !isDisturbed(context),
  isTooSoon: ({ checkedAt }) => flags.isReturning || Math.abs(Date.now() - checkedAt) < checkPause,
  isAwayFromRouter: ({ isAwayFromRouter }) => isAwayFromRouter,
  isOtherNetwork: ({ otherNetwork }) => otherNetwork !== undefined,
  isOnline: (_, isOnline) => isOnline === true,
  isScreenUp: ({ isScreenUp }) => isScreenUp,
  isLoggedIn: ({ isLoggedIn, credentials: { loginType, networkId } }) => {
    const type = isLoggedIn || loginType;
    return type === "cloud" ? Boolean(networkId) : Boolean(type);
  },
  hasNoConnection: (_, type) => type === "none",
  isOtherRouter: (context, answer) => {
    const { serialNumber } = (answer as { output: DeviceInfo }).output;
    const isOther = isLocalLogin(context) && serialNumber !== context.credentials.serialNumber;
    return isOther && !isDisturbed(context);
  },
  /** The router answers, but not to this sign-in: that says nothing about the internet, and others deal with it. */
  isSignInRefused: (context, failure) =>
    (isLocalLogin(context) ? /Unauthorized/ : /UnknownSession/).test(refusal(failure)),
  /** Without its line the router cannot tell whether a token is good, nor can all of the cloud. A sign-in has none yet. */
  isTokenRefused: (context, failure) => !isLocalLogin(context) && /Unauthorized/.test(refusal(failure)),
  /** Only an answer says that there is no internet. The cloud's is a result too, when it cannot reach the router. */
  isUnanswered: (_, failure) => isFailure(failure) && failure.kind === "lost" && !failure.result,
  isRelayDown: (context, failure) => !isAtHome(context) && isFailure(failure) && isCloudDown(failure),
  /** It answers, in whatever way: little is missing without the rest of the cloud. */
  isRouterOpen: isLineKnown,
  hasCloudAnswered: (_, failure) => isFailure(failure) && failure.kind === "refused",
  shouldRetryOffline: ({ shouldRetryOffline }) => shouldRetryOffline,
  isOfflineFromTroubleshooting: ({ isOfflineFromTroubleshooting }) => isOfflineFromTroubleshooting,
} satisfies Record<string, Guard>;
