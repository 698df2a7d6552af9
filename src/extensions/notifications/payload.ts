import * as v from "valibot";
import type { PushMessage } from "../../plugins/push";
import { conform, type Infer } from "../../runtime/schema";
import { NOTIF_TYPE } from "./notificationStrings";

const text = v.optional(v.string());

/** The router or node that an event is about */
export const NetworkDevice = v.object({
  networkId: text,
  friendlyName: text,
  model: text,
  hwVers: v.optional(v.union([v.string(), v.number()])),
  serialNumber: text,
  uuid: text,
  ssid: text,
});
export type NetworkDevice = Infer<typeof NetworkDevice>;

/** Only compared, never interpreted */
export const Timestamp = v.optional(v.union([v.string(), v.number()]));

const NotificationPayload = v.object({
  /** Absent in the notification that verifies the push token */
  eventType: text,
  utcTimestamp: Timestamp,
  /** It arrived with the app in front; otherwise the user has tapped it. */
  foreground: v.optional(v.boolean()),
  networkDevice: v.optional(NetworkDevice),
  verificationToken: text,
  status: text,
  url: text,
});
export type NotificationPayload = Infer<typeof NotificationPayload>;

export type Button = "reboot" | "turnOffMotionAlerts";

/** A notification on its way through the app, with the button that the user has tapped on it */
export interface Arrival {
  payload: NotificationPayload;
  button: Button | undefined;
}

function isComplete({ eventType, networkDevice, url = "" }: NotificationPayload): boolean {
  if (eventType === NOTIF_TYPE.ROUTER_OFFLINE) return Boolean(networkDevice?.networkId);
  if (eventType === NOTIF_TYPE.DEVICE_LEFT_NETWORK) return Boolean(networkDevice?.serialNumber);
  if (eventType === NOTIF_TYPE.WEB) return /^https?:\/\/[^\s/]\S*$/i.test(url);
  return true;
}

/** The known fields of a push message; nothing if it is malformed or lacks what its type needs. */
export function readPayload(message: PushMessage | undefined): NotificationPayload | undefined {
  const payload = conform(NotificationPayload, message?.additionalData);
  if (payload && isComplete(payload)) return v.parse(NotificationPayload, payload);
  console.warn("a malformed push message was dropped");
  return undefined;
}
