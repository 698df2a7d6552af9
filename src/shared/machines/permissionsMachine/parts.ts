/*
 * Answers what the permission table asks about the phone's location service and the app's right to
 * use it. Requests ask the phone, guards judge their results, and the context remembers what has
 * been granted so that it is not asked for twice.
 */
import type { LocationStatus } from "../../../extensions/connectivity/surroundings";
import type { Parts } from "../../../runtime/machine";
import { setupMachine } from "../setupMachine";

/** What setup knows of the phone, and learns here */
export interface PermissionsContext {
  hasLocationService?: boolean;
  hasLocation?: boolean;
}

export type PermissionsEvent = "START" | "NEXT" | "HELP" | "ENABLE" | "BACK";

/**
 * A function, so the sandbox is looked up at each use and not when the module loads.
 */
const phone = () => setupMachine.sandbox.connectivity;

export const parts = {
  guards: {
    // A missing flag counts as "not yet known to be on", so the empty starting context leads to a
    // check wherever the phone needs the service.
    doesNotHaveLocationServiceAndNeedsLocationService: ({ hasLocationService }) =>
      !hasLocationService && phone().needsLocationServiceOn(),
    doesNotHaveLocationAndNeedsLocation: ({ hasLocation }) =>
      !hasLocation && phone().needsLocationPermission(),
    isEnabled: (_, isEnabled: boolean) => isEnabled,
    isGranted: (_, status: LocationStatus) => status === 1,
    canRequest: (_, status: LocationStatus) => status === 2,
  },
  requests: {
    checkLocationService: () => phone().isLocationEnabled(),
    checkLocation: async (context): Promise<LocationStatus> => {
      // Stored as well as used: if the service has been switched off meanwhile, the next pass
      // through `checkPermissions` sees `false` and checks it again. The 0 returned then matches
      // neither `isGranted` nor `canRequest`, so the table falls through to `waitForUser`.
      context.hasLocationService = await phone().isLocationEnabled();
      return context.hasLocationService ? phone().getAppLocationAuthorizationStatus() : 0;
    },
    requestLocation: () => phone().requestAppLocationAuthorization(),
  },
} satisfies Parts<PermissionsContext, PermissionsEvent>;
