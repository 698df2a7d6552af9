import * as v from "valibot";
import { NOTIF_TYPE } from "../../../../extensions/notifications/notificationStrings";
import { getRegistrationInfo } from "../../../../extensions/notifications/registrationInfo";
import { readSubscribedCheck } from "../../../../extensions/notifications/subscriptions";
import type { Sandbox } from "../../../../runtime/sandbox";

// Two things keep motion alerts from a phone. Each check gives undefined when it has nothing to say.

const Seen = v.object({ seen: v.boolean() });

/** Whether the phone forbids notifications. A user who has answered "Not Now" is not told again. */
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

/** Whether the cloud sends this phone no motion alerts. A failed read counts as none. */
export async function checkMotionAlertDisabled(sandbox: Sandbox): Promise<boolean | undefined> {
  const registration = await getRegistrationInfo(sandbox).catch(() => undefined);
  if (!registration) return undefined;
  try {
    const isSubscribed = await readSubscribedCheck(sandbox, registration.current.smartDeviceId);
    return !(await isSubscribed(NOTIF_TYPE.MOTION_SENSE));
  } catch {
    return true;
  }
}
