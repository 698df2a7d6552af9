/** Storage key of what the cloud holds for this phone */
export const REGISTRATION_INFO = "notifications.registrationInfo";
/** Web storage key of a yes to notifications that has not fully reached the cloud. Its value names account and network. */
export const UNFINISHED_OPTIN = "notifications.unfinishedOptIn";
/** Storage key of the last notifications, by which duplicates are recognised */
export const NOTIFICATIONS_STACK = "notifications.notificationsStack";
/** Storage key of the router-offline notifications that are held for mesh networks */
export const NOTIFICATIONS_PAYLOAD = "notifications.notificationsPayload";

export const TOKEN_TYPE = { IOS: "APNS", ANDROID: "GCM" } as const;

/** The cloud's event types */
export const NOTIF_TYPE = {
  ROUTER_OFFLINE: "ROUTER_OFFLINE",
  DEVICE_LEFT_NETWORK: "DEVICE_LEFT_NETWORK",
  MOTION_SENSE: "MOTION_SENSE_EVENT",
  WAN_CHANGED: "ROUTER_WAN_STATUS_CHANGE",
  PRECURSOR: "VANTREL_PRECURSOR",
  REBOOT: "VREX_REBOOT",
  WEB: "WEB",
} as const;

/** The event types that are switched on and off for a network */
export type EventType = Exclude<(typeof NOTIF_TYPE)[keyof typeof NOTIF_TYPE], "WEB">;

/** The name of each type's subscription in the cloud */
export const FRIENDLY_NAME_EVENT_TYPE: Readonly<Record<EventType, string>> = {
  ROUTER_OFFLINE: "Router Offline Notification",
  DEVICE_LEFT_NETWORK: "Device Left Network Notification",
  MOTION_SENSE_EVENT: "Motion Sense Notification",
  VREX_REBOOT: "Reboot Notification",
  ROUTER_WAN_STATUS_CHANGE: "WAN Status Changed Notification",
  VANTREL_PRECURSOR: "Precursor Notification",
};

export const PREFIX_CREATED_EVENT_SUB = "event-subscription";

export const TOGGLE_STATE = { OFF: "disabled", ON: "enabled", UNKNOWN_ERROR: "error" } as const;
export type ToggleState = (typeof TOGGLE_STATE)[keyof typeof TOGGLE_STATE];

export const PARENT_NODE_OFFLINE = { KEY: "lookupKeyParentNodeOffline" } as const;
