import { type DnsSettings, networkManager } from "../../plugins/network-manager";
import { type PermissionStatus, permissionDiagnostics } from "../../plugins/permission-diagnostics";
import { callPlugin, hasPlugin, inShell } from "../../plugins/shell";
import { inTime } from "../../runtime/inTime";
import type { Sandbox } from "../../runtime/sandbox";
import { environment as appEnvironment, cloudUrl } from "../../vrex-js/cloud-rest/auth";
import { Failure } from "../../vrex-js/failure";

// Checks of the phone's network and location permission, for a setup or a failed sign-in.

/** Which of the maker's clouds the app talks to, and which one the router's network leads to */
export interface EnvironmentMatch {
  appEnv?: string;
  gatewayEnvironment?: string;
  match: boolean;
}

const environments = ["cloud", "qa", "stg", "int", "dev"];

export const getAppEnvironment = (): string => appEnvironment;

/** The address of the router behind the phone's Wi-Fi; a desktop browser has the usual one. */
export async function refreshGatewayIPAddress(): Promise<string> {
  if (!inShell()) return "192.168.1.1";
  const answer = await networkManager.refreshGatewayIPAddress();
  if (typeof answer === "string" && answer) return answer;
  throw new Failure("lost", { error: "the phone is on no network with a gateway" });
}

/** The address of a host, as the phone's network resolves it; null when it does not. */
export async function getServerIPAddress(hostName: string): Promise<string | null> {
  if (!hasPlugin("NetworkManagerPlugin")) return null;
  const answer = inTime(callPlugin<string>("NetworkManagerPlugin", "getServerIPAddress", hostName));
  return answer.catch(() => null);
}

/** A test network points the names of the clouds that it does not use to its own gateway. */
export async function checkEnvMismatch({ connectivity }: Sandbox): Promise<EnvironmentMatch> {
  if (connectivity.getCredentials().loginType !== "cloud") return { match: true };
  const appEnv = getAppEnvironment();
  const gateway = await refreshGatewayIPAddress().catch(() => null);
  const { hostname } = new URL(cloudUrl());
  for (const environment of new Set([appEnv, ...environments])) {
    const address = await getServerIPAddress(hostname.replace(appEnv, environment));
    if (address !== gateway || address === null) {
      return { appEnv, gatewayEnvironment: environment, match: appEnv.includes(environment) };
    }
  }
  return { appEnv, gatewayEnvironment: "other", match: false };
}

/** Whether the phone uses other DNS servers than its router. Rejects if the phone does not report them. */
export async function hasCustomDNSSettings({ mintReport }: Sandbox): Promise<boolean> {
  const settings = hasPlugin("NetworkManagerPlugin") ? await networkManager.getDNSSettings() : undefined;
  const { dns, gateway } = (settings ?? {}) as Partial<DnsSettings>;
  if (!dns || !gateway) throw new Failure("lost", { error: "the phone does not tell its name servers" });
  const isCustom = !dns.includes(gateway);
  if (isCustom) mintReport?.logEvent("Device with custom DNS settings", { dns, gateway });
  return isCustom;
}

/** The location permission: 0 denied, 1 granted, 2 not requested yet */
export type LocationStatus = 0 | 1 | 2;

/** The resume event after the system's permission dialog may come this late. */
const lateResume = 3000;

const isGranted = (status: PermissionStatus) =>
  status === "authorized" || status === "authorized_when_in_use";

async function logged<Answer>(what: string, question: Promise<Answer>): Promise<Answer> {
  try {
    const answer = await question;
    console.log(`connectivity:${what}:`, answer);
    return answer;
  } catch (error) {
    console.log(`connectivity:${what}:error`, error);
    throw error;
  }
}

/** Location services are on. A phone that does not tell counts as off. */
export const isLocationEnabled = (): Promise<boolean> =>
  logged("isLocationEnabled", permissionDiagnostics().isLocationEnabled()).catch(() => false);

export async function getAppLocationAuthorizationStatus(): Promise<LocationStatus> {
  const plugin = permissionDiagnostics();
  if (await logged("isLocationAvailable", plugin.isLocationAvailable())) return 1;
  const status = await logged("getAppLocationAuthorizationStatus", plugin.getLocationAuthorizationStatus());
  if (isGranted(status)) return 1;
  return status === "not_requested" || status === "denied_once" ? 2 : 0;
}

/** Opens the system's permission dialog. */
export async function requestAppLocationAuthorization({ globalEvent }: Sandbox): Promise<LocationStatus> {
  globalEvent.emit("stopOnResumeEvent", true);
  const goOn = () => globalEvent.emit("stopOnResumeEvent", false);
  try {
    const request = permissionDiagnostics().requestLocationAuthorization();
    const status = await logged("requestAppLocationAuthorization", request);
    setTimeout(goOn, lateResume);
    return isGranted(status) ? 1 : 0;
  } catch (error) {
    goOn();
    throw error;
  }
}
