import { vrex } from "../../../../corvex-lib/corvex-vrex";
import { getTemplateVars } from "../../../../extensions/productConfig/templateVars";
import { pollUntil } from "../../../../runtime/poll";
import type { OptionsOf } from "../../../../runtime/screenPaths";
import { t } from "../../../../runtime/text/translate";
import { ProgressBar } from "../../../../shared/progressBar";
import type { Step } from "../../../../shared/stepLayout";
import { ripples } from "../../../../shared/troubleshooting/ripples";
import { NoInternetPage } from "./noInternetPage";

const pause = 3000;

/** Asks the router about its line until it is connected or the time is up. */
export class TryToReconnect extends NoInternetPage<
  never,
  OptionsOf<"vantrel_troubleshooting/tryToReconnect">
> {
  override viewName = "tryToReconnect";
  readonly answers = { CLOSE: this.leave };

  override afterOpen(): void {
    void this.#waitForLine();
  }

  step(): Step {
    return {
      title: t("Trying to reconnect..."),
      body: ripples(getTemplateVars({ screenId: "LPC_100" }).imgProduct ?? ""),
      progress: this.options.twoMins
        ? t("This could take up to 2 minutes")
        : t("This could take up to 30 seconds"),
    };
  }

  async #waitForLine(): Promise<void> {
    const { twoMins } = this.options;
    const seconds = twoMins ? 90 : 30;
    const bar = new ProgressBar(this.el, [], { duration: seconds }).start();
    this.whenClosed(() => bar.clearTimer());
    const signal = this.untilClosed();
    const isConnected = await pollUntil(isLineConnected, { pause, limit: seconds * 1000, signal });
    if (signal.aborted || !this.isShown) return;
    if (isConnected) {
      bar.complete();
      this.navigate("vantrel_troubleshooting/connected");
    } else if (twoMins) this.navigate("vantrel_troubleshooting/contactISP");
    else this.navigate("vantrel_troubleshooting/unplugYourModem", { isPluginRouter: false });
  }
}

export async function isLineConnected(): Promise<boolean> {
  const action = vrex.isServiceSupported("/nodes/setup/Setup")
    ? "/nodes/setup/GetWANDetectionStatus"
    : "/router/GetWANStatus";
  const { output } = await vrex.send(action, {}, { noCaching: true, noRetries: true });
  return output.wanStatus === "Connected";
}
