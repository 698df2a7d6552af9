import { html } from "lit-html";
import modemPlugIn from "../../../../assets/setup/modem-plug-in.svg";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { NoInternetPage } from "./noInternetPage";

/** Seconds that a modem needs to start */
const startTime = 150;

/** "2:30", and in the last minute ":59" */
const clockText = (seconds: number) =>
  `${Math.floor(seconds / 60) || ""}:${String(seconds % 60).padStart(2, "0")}`;

/** Counts down while the modem starts. */
export class RestartModem extends NoInternetPage {
  override viewName = "restartModem";
  readonly answers = { CLOSE: () => this.navigate("vantrel_homescreen", { replace: true }) };
  #secondsLeft = startTime;

  override beforeRender(): void {
    this.#secondsLeft = startTime;
  }

  override afterOpen(): void {
    // By the clock and not by ticks: timers sleep while the phone is locked.
    const end = Date.now() + startTime * 1000;
    const tick = () => {
      this.#secondsLeft = Math.max(0, Math.round((end - Date.now()) / 1000));
      this.update();
      if (this.#secondsLeft > 0) this.after(1000, tick);
      else this.navigate("vantrel_troubleshooting/unplugYourModem", { isPluginRouter: true });
    };
    this.after(1000, tick);
  }

  step(): Step {
    return {
      title: t(
        "Now, plug in your modem and wait for the lights to stabilize. This could take up to 2 and a half minutes.",
      ),
      picture: modemPlugIn,
      body: html`
        <div class="countdown" role="timer">
          <svg viewBox="0 0 100 100" aria-hidden="true">
            <circle class="trail" cx="50" cy="50" r="47" />
            <circle class="ring" cx="50" cy="50" r="47" pathLength=${startTime} stroke-dasharray=${startTime} stroke-dashoffset=${this.#secondsLeft} />
          </svg>
          <span dir="ltr">${clockText(this.#secondsLeft)}</span>
        </div>
      `,
      footnote: this.sandbox.connectivity.isNodesRouter
        ? t("Leave your parent node unplugged.")
        : t("Leave your router unplugged."),
    };
  }
}
