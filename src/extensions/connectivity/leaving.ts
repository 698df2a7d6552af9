import { vrex } from "../../corvex-lib/corvex-vrex";
import { storeAppLogForRestart } from "../../libs/log";
import { secureStore } from "../../plugins/secure-store";
import { reportFailure } from "../../runtime/failures";
import { inTime } from "../../runtime/inTime";
import type { Sandbox } from "../../runtime/sandbox";
import { local, session } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import { askIssuer } from "../authentication/issuer";
import { leaveLostNetwork } from "../authentication/lostNetwork";
import { forgetTicket } from "../twoStepVerification/ticket";
import { masked } from "./credentials";
import type { ConnectivityState } from "./state";

/** Timeouts for the cloud's part in a log-out, in milliseconds */
const longestFarewell = 5000;
const longestRevocation = 5000;
const fadeTime = 200;

/** Wraps the reload so that tests can replace it. */
export const page = { reload: () => window.location.reload() };

/** Ends the sign-in and removes its data from the phone. Only the login type stays, to preselect its tab. */
export async function logout({ sandbox, credentials }: ConnectivityState): Promise<void> {
  const { loginType, adminPassword, username } = credentials.record;
  showRootSpinner(t("Logging out..."));
  local.set("lastLoginType", loginType || (adminPassword ? "local" : username ? "cloud" : ""));
  credentials.close();
  credentials.dropOriginal();
  session.remove("shouldSkipAssociate");
  // The unsent message of a support report
  local.remove("cache.userInput");
  vrex.pause();
  forgetRouters(sandbox);

  await sandbox.connectivity.setNavigatorConnectionType();
  const isPhoneOffline = sandbox.discoveredRouters.getConnection().none;
  // Who only changes to the router's password still wants to hear of the home.
  const staysAtHome = session.get("restartPath") === "vantrel_login/adminLogin";
  if (loginType === "cloud" && !isPhoneOffline && !staysAtHome) {
    const farewell = sandbox.notifications?.notificationFunctions.forgetPhone();
    if (farewell) await inTime(farewell, longestFarewell).catch(() => {});
  }
  const revocation = isPhoneOffline ? undefined : sandbox.authentication?.revokeTokens?.();
  if (revocation) await inTime(revocation, longestRevocation).catch(() => {});

  // Requests that were in flight may have filled the cache again.
  forgetRouters(sandbox);
  sandbox.nativeCommunicationsManager.clearCredentials();
  credentials.clear();
  forgetTicket(sandbox);
  restartApp(sandbox);
}

function forgetRouters({ connectivity }: Sandbox): void {
  local.remove("iceMachineConnectivity");
  vrex.cache.clear();
  connectivity.deleteRouterCache();
}

/** The sign-in was refused to a request. A sign-in that is under way decides for itself. */
export async function failUnknownSession({ sandbox, isSetup }: ConnectivityState): Promise<void> {
  const { authentication } = sandbox;
  if (isSetup || !authentication.loggedIn) return;
  await askIssuer(authentication).catch(() => {});
  // The account is good, but the router may belong to another one by now.
  if (authentication.loggedIn === "cloud") await leaveLostNetwork(sandbox);
}

/** Whoever issued the sign-in has refused it: the app restarts on the sign-in screen, which shows the reason. */
export function failAuthentication(
  { sandbox, credentials, isSetup }: ConnectivityState,
  response?: unknown,
): void {
  if (isSetup || sandbox.authentication.awaitsCode) return;
  const { stack } = new Error("failAuthentication");
  const failure =
    typeof response === "string" ? { error: response } : JSON.parse(JSON.stringify(response ?? {}));
  // A second refusal may come before the restart.
  const loginType = credentials.record.loginType || (local.get("lastLoginType") ?? "");
  session.set("errorResponse", { ...failure, stack, loginType });
  console.log("failAuthentication", failure, masked(credentials.record));
  session.set("restartPath", "vantrel_login/login2");
  if (loginType === "cloud") showRootSpinner(t("Your cloud session has expired. Please wait..."));
  // On the tab that can tell the reason
  if (loginType) local.set("lastLoginType", loginType);
  // A password that is right but too weak is still needed to set a better one.
  const refused = failure.result === "ErrorPasswordComplexity" ? {} : { serialNumber: "", adminPassword: "" };
  void credentials.merge({ loginType: "", ...refused });
  sandbox.nativeCommunicationsManager.clearCredentials();
  sandbox.globalEvent.emit("restartApp");
}

/** Reloads the page. Only what is in storage survives. */
export function restartApp({ database }: Sandbox): void {
  if (session.isForNextPage) return;
  console.log("RESTARTING APP.");
  try {
    storeAppLogForRestart();
  } catch (error) {
    reportFailure("the log was not kept for the restart", error);
  }
  const cutout = local.get("cutout_top");
  if (cutout !== null) session.set("beforeRestartCutoutInfo", cutout);
  session.set("restart", "true");
  // A screen that still opens here would take the path, or the reason for a sign-in, for itself.
  session.isForNextPage = true;
  showRootSpinner();
  document.getElementById("startWidget")?.classList.add("out");
  database.restart();
  setTimeout(async () => {
    // The next start would take up a sign-in whose end is not stored yet, and end it again.
    await secureStore.settled();
    page.reload();
  }, fadeTime);
}

/** Shows the spinner of `index.html`. Its text is stored, so that it stays across the restart. */
function showRootSpinner(text?: string): void {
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
