import { vrex } from "../../corvex-lib/corvex-vrex";
import { Failure } from "../../vrex-js/failure";
import type { UserCredentials } from "../connectivity/credentials";
import { checkAdminPasswordModel as check, getDeviceInfoModel } from "../models/coreModel";
import type { Authentication } from "./authentication";
import { overConnection } from "./connectionCheck";
import { showSignInSpinner } from "./signInSpinner";

/** The password travels with the question alone: what the router refuses is neither kept nor used for anything else. */
async function ask({ fromNative }: UserCredentials, adminPassword: string): Promise<void> {
  check.set("adminPassword", adminPassword);
  // The iPhone's host has asked already.
  if (fromNative) check.set("validPassword", true);
  else await check.fetch({ isQuiet: true, vrex: { auth: vrex.getAuth(adminPassword) } });
  if (!check.get("validPassword")) throw new Failure("refused", { result: "ErrorUnauthorized" });
}

function keep({ isOver, sandbox: { connectivity } }: Authentication, fields: UserCredentials): void {
  if (isOver) throw new Failure("interrupted", { error: "the user has signed out" });
  const serialNumber = connectivity.getRouterSerialNumber();
  void connectivity.setCredentials({ ...fields, loginType: "local", serialNumber });
  void connectivity.checkIfBehindRouter();
}

export async function localStartup(
  auth: Authentication,
  credentials?: UserCredentials,
  isOmitPasswordCheck = false,
): Promise<void> {
  const { connectivity, mintReport } = auth.sandbox;
  const adminPassword = credentials ? credentials.adminPassword : check.get("adminPassword");
  const signIn = async (run: number): Promise<void> => {
    if (!adminPassword) throw new Failure("refused", { error: "failLocalLogin:no password" });
    if (!auth.fromCache) showSignInSpinner(auth);
    await setDeviceInfoCacheIfLocal(auth);
    await ask(credentials ?? {}, adminPassword);
    // A password from before today's rules is good for signing in by itself, once.
    if (!check.isPasswordComplex() && !(isOmitPasswordCheck && run === 1)) {
      throw new Failure("refused", { result: "ErrorPasswordComplexity" });
    }
    keep(auth, { adminPassword });
    auth.errors.local = 0;
    auth.setLoggedIn("local");
    mintReport.logEvent("SUCESS Login: local admin password");
    await auth.finish(true);
  };
  try {
    await overConnection(auth.sandbox, signIn, () => connectivity.getCredentials().loginType === "local");
  } catch (failure) {
    auth.setLoggedIn(false);
    if ((failure as Failure).result !== "ErrorPasswordComplexity") {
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
  uiInterface.blockSpinner();
  try {
    await ask(credentials, adminPassword);
    keep(auth, { ...credentials, adminPassword });
  } finally {
    uiInterface.unblockSpinner();
  }
}

/** With what is stored */
export async function signInAtHome(auth: Authentication): Promise<void> {
  const { connectivity, discoveredRouters } = auth.sandbox;
  // The search that began with the app finds the way to the router.
  await discoveredRouters.search({ showSpinner: false });
  await localStartup(auth, connectivity.getCredentials(), true);
}

/** What the router offers decides how it is asked for its password. */
async function setDeviceInfoCacheIfLocal({ sandbox }: Authentication): Promise<void> {
  if (vrex.cache.deviceInfo) return;
  try {
    const answer = await getDeviceInfoModel.fetch({ isQuiet: true });
    sandbox.connectivity.setVrexCache(answer as Parameters<typeof sandbox.connectivity.setVrexCache>[0]);
  } catch {
    // The sign-in itself will tell.
  }
}
