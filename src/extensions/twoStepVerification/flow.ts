import { globalEvent } from "../../runtime/globalEvent";
import { navigate } from "../../runtime/navigate";
import { shown } from "../../runtime/screens";
import { cloudLogin, maskedMFAMethods } from "../models/account";
import { devicelist } from "../models/devicelist";
import { findTicket } from "./ticket";
import type { TwoStepVerification } from "./twoStepVerification";

/** An offline screen only covers them for a while. */
const codeScreens = /^vantrel_(login\/twoSV|connectivity)/;

/** The user goes on where the sign-in began when the code is given up. The dashboard is no such place. */
const backPath = () => (/^vantrel_(login|nodes_setup|setup)/.test(shown.path) ? shown.path : "vantrel_login");

const choice = "vantrel_login/twoSVChooseDeliveryMethod";
let isFirstInRun = true;

export async function startOtpFlow(service: TwoStepVerification): Promise<void> {
  const backButtonPath = backPath();
  const { authentication, history } = service.sandbox;
  authentication.awaitsCode = true;
  // The sign-in opens the dashboard only if it does not take it for shown already.
  authentication.fromCache = false;
  // If the delivery methods cannot be read, the code goes by e-mail.
  await maskedMFAMethods.fetch().catch(() => {});
  // The cached dashboard may be on screen, and nobody is signed in to return to it.
  if (backButtonPath !== shown.path) history.reset();
  history.push(backButtonPath);
  const stop = globalEvent.on("goTo:triggered", ({ path }) => {
    if (codeScreens.test(path)) return;
    stop();
    authentication.awaitsCode = false;
  });
  const hasChoice = maskedMFAMethods.get("hasEmailAndSmsMethods");
  // Another code would make a wrong one of that which the user has just read.
  const username = cloudLogin.get("session.account.username");
  const sent = isFirstInRun ? await findTicket(service.sandbox, username) : undefined;
  isFirstInRun = false;
  if (sent) service.setVerificationToken(sent.verificationToken);
  else if (hasChoice) {
    navigate(choice, { backButtonPath, replace: true });
    return;
  }
  const hasSms = maskedMFAMethods.get("methods").some(({ method }) => method === "sms");
  const currentMethod = sent?.method ?? (hasSms ? "sms" : "email");
  navigate("vantrel_login/twoSVEnterVerificationCode", {
    currentMethod,
    // The screen tells the user if it fails.
    ...(!sent && { sending: service.startChallenge(currentMethod) }),
    backButtonPath: hasChoice ? choice : backButtonPath,
    replace: true,
  });
}

/** The app has no valid token until the code is entered: it counts as signed out, and polls nothing. */
export async function askForCode(service: TwoStepVerification): Promise<void> {
  const { authentication, connectivity } = service.sandbox;
  if (authentication.awaitsCode) return;
  globalEvent.once("login", devicelist.holdPolling());
  connectivity.iceMachine?.service.send("PAUSE");
  authentication.setLoggedIn(false);
  await startOtpFlow(service);
}
