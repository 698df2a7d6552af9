import { type PermissionStatus, permissionDiagnostics } from "../../plugins/permission-diagnostics";
import { globalEvent } from "../../runtime/globalEvent";

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** True while a system dialog raises pauses and resumes of its own. */
    stopOnResumeEvent: [stop: boolean];
  }
}

/** Whether the app may know where the phone is: 0 no, 1 yes, 2 it can still ask */
export type LocationStatus = 0 | 1 | 2;

/** The resume that follows the system's dialog comes late. */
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
  return status === "denied_always" ? 0 : 2;
}

/** The system asks the user. */
export async function requestAppLocationAuthorization(): Promise<LocationStatus> {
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
