import type { EventType, ToggleState } from "./notificationStrings";

export interface ToggleOptions {
  /** The signed-in network by default */
  networkId?: string;
  /** Unless it is false, a failure does not emit `notifications.registerNetwork:failed`. */
  isSilentFail?: boolean;
}

export interface ToggleResult {
  networkId: string | undefined;
  /** All types of the call, although a result is about one of them */
  authorizedEvents: readonly EventType[];
  registrationActionsConfirmation: ToggleState;
  /** Why the change has failed */
  failure?: unknown;
  /** -1: there was no subscription to leave. Absent after an error. */
  subscriptionId?: string | -1;
}

/** The global events that the notification service emits or listens to. */
declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    "notifications.enableCurrentNetwork": [options: ToggleOptions | null, types: readonly EventType[]];
    "notifications.disableCurrentNetwork": [options: ToggleOptions | null, types: readonly EventType[]];
    /** Comes once for each type, or once for all when the call fails before it reaches them. */
    "notifications.networkToggleOperationEnd": [result: ToggleResult];
    "notifications.registerNetwork:failed": [];
    /** Starts the push client unless it has reported a token already. */
    "notifications.confirmOrTriggerInit": [];
    /** Sends the stored push token to the cloud. */
    "notifications.startNotifications": [];
    /** The cloud has the push token, or the attempt has failed. */
    "notifications.endStartNotifications": [];
    "notifications.removePayloadFromStack": [networkId: string];
    "notifications.clearPayloadStack": [];
  }
}
