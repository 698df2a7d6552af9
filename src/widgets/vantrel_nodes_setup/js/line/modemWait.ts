import { html } from "lit-html";
import modemLightsOff from "../../../../assets/setup/modem-lights-off.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { InternetCheckEvent } from "../../../../shared/machines/internetCheckMachine/context";
import type { Step } from "../../../../shared/stepLayout";
import { progressBar } from "../progressBar";
import { LinePage } from "./linePage";

/** Seconds that the modem stays off, and that each message is shown */
const waitTime = 150;
const messageTime = 15;

const messages = () => [
  t("A fresh start is always nice..."),
  t("Keep your node plugged in..."),
  t("The waiting is the hardest part..."),
  t("When the timer is up, we'll get going again..."),
  t("It really does need a few minutes..."),
  t("The modem should be ready to go soon."),
  t("Hang in there just a few more seconds..."),
  t("We're just about there..."),
];

/** "2:30", and in the last minute ":59" */
const clockText = (seconds: number) =>
  `${Math.floor(seconds / 60) || ""}:${String(seconds % 60).padStart(2, "0")}`;

/** Asks whether the modem's lights are off, and then counts down the time for which it stays unplugged. */
export class RestartModemStep2 extends LinePage {
  /** Seconds; missing until the wait begins */
  #waited: number | undefined;

  override beforeRender(): void {
    this.#waited = undefined;
    progressBar.setView(this);
  }

  /** `NEXT` goes to the machine only when the wait is over. */
  override send(event: InternetCheckEvent): void {
    if (event !== "NEXT") super.send(event);
    else if (this.#waited === undefined) this.#wait();
  }

  #wait(): void {
    // By the clock, not by ticks: a phone that sleeps holds its timers.
    const startedAt = Date.now();
    const tick = () => {
      this.#waited = Math.min(waitTime, Math.round((Date.now() - startedAt) / 1000));
      this.update();
      if (this.#waited < waitTime) return;
      clearInterval(timer);
      super.send("NEXT");
    };
    const timer = setInterval(tick, 1000);
    this.whenClosed(() => clearInterval(timer));
    tick();
  }

  step(): Step<InternetCheckEvent> {
    const waited = this.#waited;
    if (waited === undefined) {
      return {
        leave: "back",
        title: t("Look at your modem to make sure the lights are off"),
        picture: modemLightsOff,
        main: ["NEXT", t("Lights Are Off")],
        others: [["LIGHTSON", t("Are the lights still on?")]],
      };
    }
    const all = messages();
    return {
      title: t("Giving your modem time to contact your ISP"),
      lines: [t("Your ISP needs time to issue a new IP address to your router to connect to the internet")],
      body: html`
        <div class="modemWait">
          <svg viewBox="0 0 100 100" aria-hidden="true">
            <circle cx="50" cy="50" r="46" />
            <circle cx="50" cy="50" r="46" pathLength=${waitTime} stroke-dasharray=${waitTime} stroke-dashoffset=${waitTime - waited} />
          </svg>
          <span role="timer" dir="ltr">${clockText(waitTime - waited)}</span>
          <p>${all[Math.floor(waited / messageTime)] ?? all.at(-1)}</p>
        </div>
      `,
    };
  }
}
