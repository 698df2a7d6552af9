import type { PermissionDiagnosticsPlugin } from "./definitions";

/** A browser tells no network's name, so there is nothing to ask the user for. */
export const webPermissionDiagnostics: PermissionDiagnosticsPlugin = {
  isLocationEnabled: async () => true,
  isLocationAvailable: async () => true,
  getLocationAuthorizationStatus: async () => "authorized",
  requestLocationAuthorization: async () => "authorized",
};
