import { connectivityMonitor } from "../../corvex-lib/corvex-util/monitors";
import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { t } from "../../runtime/text/translate";
import { isFailure } from "../../vrex-js/failure";
import { rebootModel } from "../models/coreModel";
import { isUnanswered } from "../models/requests";
import { getTemplateVars } from "../productConfig/templateVars";

/** The screen or popup that offers the restart. */
interface Host {
  sandbox: Sandbox;
  /** The router is back. */
  afterRestart?(): void;
  /** The interruption lasts until a returned promise has settled. */
  showConfirmationMsg?(message: string): unknown;
  hideFWSuccessMsg?(): void;
}

/** Milliseconds for which the full progress bar stays visible */
const lastLook = 3000;
const reconnectDelay = 60_000;

/** The router accepted the restart and has not been found since. */
export const hasNotComeBack = (failure: unknown): boolean =>
  isFailure(failure) && failure.result === "failed_to_reconnect_to_router";

/**
 * Restarts the router when the user agrees, and shows how far it is. Gives false when the user declines. Rejects with
 * the failure of the restart: the user has been told of it.
 */
export async function reboot(host: Host): Promise<boolean> {
  const agrees = await confirmRestart(host.sandbox);
  if (agrees) await restart(host);
  return agrees;
}

export function confirmRestart({ dialog }: Sandbox): Promise<boolean> {
  return dialog.alert({
    title: t("Devices will disconnect"),
    message: getTemplateVars({ screenId: "DIALOG_REBOOT" }).txtReboot ?? "",
    buttonLabels: { cancel: t("Close"), confirm: t("Restart") },
  });
}

/** Like `reboot`, for a user who has agreed already. */
export async function restart(host: Host): Promise<void> {
  const { dialog, globalEvent, connectivity, device } = host.sandbox;
  globalEvent.emit("stopListenToWiFiChanges");
  host.hideFWSuccessMsg?.();
  const bar = new dialog.Progress({ title: t("Restarting...") }).open();
  bar.update("0%");

  const isAtHome = connectivity.isBehindRouter;
  /** An Android phone may have joined another network meanwhile. */
  let needsReconnect = device.os === "android" && isAtHome;
  const showProgress = (percent: number) => {
    // The last percent is the internet line's.
    bar.update(`${Math.min(percent, 99).toFixed(2)}%`);
    if (needsReconnect) void connectivity.reconnectToWiFi({ delay: reconnectDelay }).catch(() => {});
    needsReconnect = false;
  };

  try {
    await rebootModel.save(null, {
      vrex: {
        uiRebootProgress: showProgress,
        uiInterruptionStarted: () => globalEvent.emit("uiInterruptionStarted"),
        // The interruption is reported as finished only when the progress bar closes.
        uiInterruptionFinished: () => {},
      },
    });
    await connectivityMonitor.waitForLine();
    bar.update("100%");
    host.afterRestart?.();
    await sleep(lastLook);
    bar.clear();
    await host.showConfirmationMsg?.(t("Restarted."));
  } catch (failure) {
    bar.clear();
    globalEvent.emit("uiInterruptionFinished");
    const buttonLabels = { cancel: t("OK") };
    // The model's error handler tells every other failure.
    if (hasNotComeBack(failure)) {
      if (connectivity.getCredentials().loginType === "local") connectivity.sideEffectFailToReconnect();
      void dialog.alert({
        title: t("We can't find your router"),
        message: isAtHome
          ? t(
              "It hasn't answered since the restart. Wait for its light to become solid, then check that your phone is on its Wi-Fi.",
            )
          : t("Check router power or if there is an ISP outage."),
        buttonLabels,
      });
    } else if (isUnanswered(failure)) {
      void dialog.alert({
        message: t("We can't tell whether your router is restarting. If its light stays solid, try again."),
        buttonLabels,
      });
    }
    throw failure;
  } finally {
    globalEvent.emit("listenToWiFiChanges");
  }
  connectivity.endReconnect();
}
