/**
 * What the user has answered. Android may ask again after the first refusal. On a "restricted" iPhone, a child's or a
 * company's, the user can't answer.
 */
export type PermissionStatus =
  "not_requested" | "denied_once" | "authorized" | "authorized_when_in_use" | "denied_always" | "restricted";

/** What the user lets the app do. Every operation may reject. */
export interface PermissionDiagnosticsPlugin {
  /** The phone's location services are on. */
  isLocationEnabled(): Promise<boolean>;
  /** They are on, and the app may use them. */
  isLocationAvailable(): Promise<boolean>;
  getLocationAuthorizationStatus(): Promise<PermissionStatus>;
  /** The system asks the user. Takes as long as the user does. */
  requestLocationAuthorization(): Promise<PermissionStatus>;
}
