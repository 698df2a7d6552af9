import { inTime } from "../../runtime/inTime";
import { callPlugin, hasPlugin } from "../shell";
import type { PermissionDiagnosticsPlugin, PermissionStatus } from "./definitions";
import { webPermissionDiagnostics } from "./web";

export type * from "./definitions";

const service = "PermissionDiagnosticsPlugin";

const ask = <Answer>(action: string) => inTime(callPlugin<Answer>(service, action), 10_000);

const shellPermissionDiagnostics: PermissionDiagnosticsPlugin = {
  isLocationEnabled: () => ask("isLocationEnabled"),
  isLocationAvailable: () => ask("isLocationAvailable"),
  getLocationAuthorizationStatus: () => ask("getLocationAuthorizationStatus"),
  requestLocationAuthorization: () => callPlugin<PermissionStatus>(service, "requestLocationAuthorization"),
};

export const permissionDiagnostics = (): PermissionDiagnosticsPlugin =>
  hasPlugin(service) ? shellPermissionDiagnostics : webPermissionDiagnostics;
