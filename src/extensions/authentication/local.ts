import { vrex } from "../../corvex-lib/corvex-vrex";
import type { AdminPasswordAuthStatus } from "../../corvex-lib/corvex-vrex/actions/core";
import { sleep } from "../../runtime/sleep";
import { Failure, failureOf } from "../../vrex-js/failure";
import type { UserCredentials } from "../connectivity/credentials";
import { requestTo } from "../discoveredRouters/requestTo";
import { checkAdminPasswordModel as check, getDeviceInfoModel } from "../models/coreModel";
import { forgetTicket } from "../twoStepVerification/ticket";
import type { Authentication } from "./authentication";
import { overConnection } from "./connectionCheck";
import { patiently } from "./finish";
import { showSignInSpinner } from "./signInSpinner";

/** The router that a password is for: the one that the credentials name, else the chosen one on the phone's network. */
const serialNumberFor = ({ sandbox }: Authentication, credentials?: UserCredentials): string =>
  credentials?.serialNumber || (sandbox.discoveredRouters.getLocalSerialNumber() ?? "");

/** The password travels with this request alone: a refused one is neither stored nor used for anything else. */
async function checkPassword(
  auth: Authentication,
  { fromNative, adminPassword = "", serialNumber = "" }: UserCredentials,
): Promise<void> {
  const { discoveredRouters } = auth.sandbox;
  const find = () => discoveredRouters.getRouterBySerialNumber(serialNumber)[0];
  // A new search, as after a change of the Wi-Fi, first forgets the routers, and with them how each takes its password.
  if (!fromNative && !find() && discoveredRouters.discoveryStarted)
    await discoveredRouters.search({ showSpinner: false });
  const router = find();
  check.set("adminPassword", adminPassword);
  const options = router
    ? requestTo(router, adminPassword)
    : { auth: vrex.getAuth(adminPassword), serialNumber };
  // The iPhone's host has checked it already.
  if (fromNative) check.set("validPassword", true);
  else {
    const request = { isQuiet: true, vrex: options, services: router?.info.services };
    await patiently(auth, () => check.fetch(request));
  }
  if (!check.get("validPassword")) throw new Failure("refused", { result: "ErrorUnauthorized" });
}

function keep({ isOver, sandbox: { connectivity } }: Authentication, fields: UserCredentials): void {
  if (isOver) throw new Failure("interrupted", { error: "the user has signed out" });
  void connectivity.setCredentials({ ...fields, loginType: "local" });
  void connectivity.checkIfBehindRouter();
}

export async function localStartup(
  auth: Authentication,
  credentials?: UserCredentials,
  isOmitPasswordCheck = false,
): Promise<void> {
  const { mintReport } = auth.sandbox;
  const adminPassword = credentials ? credentials.adminPassword : check.get("adminPassword");
  const serialNumber = serialNumberFor(auth, credentials);
  const signIn = async (): Promise<void> => {
    if (!adminPassword) throw new Failure("refused", { error: "failLocalLogin:no password" });
    if (!auth.fromCache) showSignInSpinner(auth);
    await checkPassword(auth, { ...credentials, adminPassword, serialNumber });
    if (!check.isPasswordComplex() && !isOmitPasswordCheck) {
      throw new Failure("refused", { result: "ErrorPasswordComplexity" });
    }
    keep(auth, { adminPassword, serialNumber });
    auth.setLoggedIn("local");
    forgetTicket(auth.sandbox);
    await setDeviceInfoCacheIfLocal(auth);
    auth.errors.local = 0;
    mintReport.logEvent("SUCESS Login: local admin password");
    await auth.finish(true);
  };
  try {
    await overConnection(auth.sandbox, "local", signIn);
  } catch (failure) {
    auth.setLoggedIn(false);
    if (failureOf(failure).result !== "ErrorPasswordComplexity") {
      auth.errors.local++;
      const rawResponse = JSON.parse(JSON.stringify(failure));
      mintReport.logEvent("Error login: local admin password", { rawResponse, attempt: auth.errors.local });
    }
    throw failure;
  }
}

export async function local(
  auth: Authentication,
  credentials = auth.sandbox.connectivity.getCredentials(),
): Promise<void> {
  const { uiInterface } = auth.sandbox;
  const { adminPassword = "" } = credentials;
  const named = { ...credentials, adminPassword, serialNumber: serialNumberFor(auth, credentials) };
  uiInterface.blockSpinner(named);
  try {
    await checkPassword(auth, named);
    keep(auth, named);
  } finally {
    uiInterface.unblockSpinner(named);
  }
}

/** With what is stored, also if it is from before today's rules for passwords */
export async function signInAtHome(auth: Authentication): Promise<void> {
  const { connectivity, discoveredRouters } = auth.sandbox;
  // The search that began with the app finds the way to the router.
  await discoveredRouters.search({ showSpinner: false });
  for (let wasLocked = false; ; ) {
    try {
      return await localStartup(auth, connectivity.getCredentials(), true);
    } catch (failure) {
      const { result, output } = failureOf(failure);
      // Somebody has mistyped the password on another phone: for a while the router looks at no other.
      const { attemptsRemaining, delayTimeRemaining } = (output ?? {}) as Partial<AdminPasswordAuthStatus>;
      const isLocked = attemptsRemaining === 0;
      // A lock may end with its delay, if the router names one.
      const isEnd = isLocked && (wasLocked || !delayTimeRemaining);
      if (result !== "ErrorPasswordCheckDelayed" || auth.isOver || isEnd) throw failure;
      wasLocked = isLocked;
      await sleep(((delayTimeRemaining ?? 5) + 1) * 1000);
    }
  }
}

/** The rest of the sign-in asks the cache what the router offers. */
async function setDeviceInfoCacheIfLocal({ sandbox }: Authentication): Promise<void> {
  if (vrex.cache.deviceInfo) return;
  try {
    const found = sandbox.connectivity.isBehindRouter && sandbox.discoveredRouters.getLocal();
    const answer = found ? { output: found.info } : await getDeviceInfoModel.fetch({ isQuiet: true });
    sandbox.connectivity.setVrexCache(answer as Parameters<typeof sandbox.connectivity.setVrexCache>[0]);
  } catch {
    // The sign-in itself will tell.
  }
}
