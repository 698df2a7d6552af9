import type { Phone } from "../phone";
import type { Plugin } from "../plugin";

/** What the user lets the app do. The simulated user says yes to everything but what was refused for good. */
export const permissionDiagnostics = (phone: Phone): Plugin => ({
  isLocationEnabled: () => phone.location.isOn,
  isLocationAvailable: () => phone.location.isOn && phone.location.status === "authorized",
  getLocationAuthorizationStatus: () => phone.location.status,
  requestLocationAuthorization() {
    if (phone.location.status !== "denied_always") phone.location.status = "authorized";
    return phone.location.status;
  },
});
