/*
 * Handles the phone's permission for notifications and the actions that a notification can set
 * off. requirePermission lets its caller go on if the permission is there; otherwise it opens the
 * popup, whose confirm button leads to the phone's settings, and throws. The other two functions
 * store the payload about an offline parent and restart the router.
 */
import { nativeSettings } from "../../plugins/native-settings";
import { push } from "../../plugins/push";
import { messageOf } from "../../runtime/failures";
import { globalEvent } from "../../runtime/globalEvent";
import { pollUntil } from "../../runtime/poll";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { Failure } from "../../vrex-js/failure";
import { restart } from "../connectivity/reboot";
import { PARENT_NODE_OFFLINE } from "./notificationStrings";

/** The longest time for which the spinner waits for the user's return from the phone's settings */
const returnTime = 10_000;
/** The longest time for which a popup about the permission looks whether the phone has been allowed it meanwhile */
const answerTime = 600_000;

export async function isPermitted(): Promise<boolean> {
  const { isEnabled } = await push.hasPermission();
  // An unknown permission is an error and not a no, so requirePermission ends here without opening
  // its popup.
  if (isEnabled === undefined) throw new Failure("missing", { error: "the permission is unknown" });
  return isEnabled;
}

export async function requirePermission(sandbox: Sandbox): Promise<void> {
  if (await isPermitted()) return;
  // The popup is not waited for: the caller gets its refusal while the question is still open.
  askForPermission(sandbox, false);
  throw new Failure("refused", { error: "notifications are turned off" });
}

export function askForPermission(sandbox: Sandbox, isAboutMotion: boolean): void {
  const wording = isAboutMotion
    ? {
        title: t("Want to get alerts when there's motion occurring in your home?"),
        message: t("Go to your phone's settings and allow notifications from the Vantrel app."),
      }
    : {
        title: t("Notifications from the Vantrel app are turned off on your phone."),
        message: t("Go to your phone's app settings to turn them back on."),
      };
  // Each wording has its own key, so declining one popup does not mark the other as seen.
  const seenKey = isAboutMotion ? "motionNotificationNativeAlertSeen" : "notificationNativeAlertSeen";
  const popup = new sandbox.dialog.Alert({
    ...wording,
    allowNotNowPopup: true,
    buttonLabels: { confirm: t("Go To Settings"), cancel: t("Not Now") },
    confirmCallback: () => void goToSettings(sandbox),
    cancelCallback: () => sandbox.storage.set(seenKey, { seen: true }),
  }).open();
  // The phone's own question may still be open, and be answered with yes.
  const isSettled = () => !popup.isOpen || isPermitted();
  // The popup is looked at before the permission, so the phone is no longer asked once the user
  // has closed it. A permission granted elsewhere clears a popup that is still open.
  void pollUntil(isSettled, { pause: 1000, limit: answerTime }).then((isDone) => isDone && popup.clear());
}

export async function goToSettings({ uiInterface }: Sandbox): Promise<void> {
  if (!nativeSettings.isPresent) return;
  try {
    await nativeSettings.open("notification_id");
  } catch (error) {
    console.warn("the phone's notification settings did not open", messageOf(error));
    return;
  }
  const returned = new Promise<void>((resolve) => globalEvent.once("onResume", resolve));
  // Whichever comes first ends the wait: a return after 4 seconds ends it then, and without a
  // return it ends after 10.
  await uiInterface.during("", () => Promise.race([returned, sleep(returnTime)]));
}

export function storeParentOfflinePayload({ storage }: Sandbox, payload: object): void {
  storage.set(PARENT_NODE_OFFLINE.KEY, payload);
}

export async function rebootForce(sandbox: Sandbox): Promise<void> {
  const { dialog, mintReport, nativeCommunicationsManager } = sandbox;
  const start = Date.now();
  await restart({
    sandbox,
    afterRestart: () => nativeCommunicationsManager.sendInfoToNative({ type: "reboot", key: "finished" }),
    showConfirmationMsg(message) {
      // The time runs from the call of rebootForce to this message, so it includes any wait for
      // the user's answer on the way.
      mintReport.logEvent("Notification: Reboot Router", { timeElapsed: Date.now() - start });
      return dialog.alert({ title: t("Finish"), message, buttonLabels: { confirm: t("Done") } });
    },
  });
  // Reached only when restart has resolved; if it rejects, the web view is left as it is.
  nativeCommunicationsManager.hideWebview();
}
