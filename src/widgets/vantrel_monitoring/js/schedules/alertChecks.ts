import * as v from "valibot";
import { NOTIF_TYPE } from "../../../../extensions/notifications/notificationStrings";
import { readEnabledCheck } from "../../../../extensions/notifications/subscriptions";
import type { Sandbox } from "../../../../runtime/sandbox";

// Two things keep motion alerts from a phone.

const Seen = v.object({ seen: v.boolean() });

/** Whether the phone forbids notifications. Undefined for a user who has answered "Not Now", to say nothing again. */
export async function checkNotificationsDisabled({
  storage,
  notifications,
}: Sandbox): Promise<boolean | undefined> {
  const answer = await storage.get("motionNotificationNativeAlertSeen", Seen).catch(() => undefined);
  if (answer?.seen) return undefined;
  return notifications.notificationFunctions.checkPushNotificationsPermission().then(
    (isPermitted) => !isPermitted,
    () => undefined,
  );
}

/** Whether the cloud sends this phone no motion alerts. A phone that was never registered gets none. */
export async function checkMotionAlertDisabled(sandbox: Sandbox): Promise<boolean> {
  try {
    const isEnabled = await readEnabledCheck(sandbox);
    return !(await isEnabled(NOTIF_TYPE.MOTION_SENSE));
  } catch {
    return true;
  }
}
