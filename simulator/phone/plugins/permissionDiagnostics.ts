/*
 * Reports and requests the location permission; a location counts as available only if the service
 * is on and the app is authorized.
 */
import { askUser } from "../permission";
import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** What the user lets the app do. */
export const permissionDiagnostics = (phone: Phone): Plugin => ({
  isLocationEnabled: () => phone.location.isOn,
  isLocationAvailable: () => phone.location.isOn && phone.location.status === "authorized",
  getLocationAuthorizationStatus: () => phone.location.status,
  requestLocationAuthorization: () => askUser(phone.location),
});
