import { membersOf } from "../../simulator/router/protocol";
import { baseUrl } from "../../src/corvex-lib/corvex-vrex/actions";
import type { HttpRequest } from "../../src/plugins/http-client/definitions";

const routerAction = ({ headers }: HttpRequest) => headers["X-VREX-Action"]?.replace(baseUrl, "");

/** The name under which the simulator stages a failure: a router's action, or "GET /a/path" for the cloud. */
export const nameOf = (request: HttpRequest): string =>
  routerAction(request) ?? `${request.method} ${new URL(request.url).pathname}`;

const reads = /^GET |\/(BT|BTRequest)?(Get|Is|Check|Verify)\w+$/;

/** Requests that change no setting, and that the app sends by itself */
const housekeeping = [
  /oauth\/|phonenumbercheck|smart-device-service/,
  /pusherauth|realtimeHeartbeat|StartMotionSensingBotScanning/,
  /RefreshStorageDevices|SetHeartbeatInterval|(Start|Stop)HealthCheck|BlinkingNodeLed|StopWPSServerSession/,
];

/** By their content: a search for firmware, the phone naming its system, an opened device joining the list */
const harmless =
  /"onlyCheck":true|"userDeviceOS"|"propertiesToModify":\[\{"name":"showInPCList","value":"true"\}\]/;

/** What a request changes in the router or the account */
export function writesOf(request: HttpRequest): string[] {
  const members = membersOf(nameOf(request), routerAction(request) && JSON.parse(request.body || "{}"));
  return members
    .filter(({ request }) => !harmless.test(JSON.stringify(request)))
    .map(({ path }) => path)
    .filter((path) => ![reads, ...housekeeping].some((pattern) => pattern.test(path)));
}
