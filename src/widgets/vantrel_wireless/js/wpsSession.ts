import { html } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { Alert } from "../../../extensions/ui/dialogs/alert";
import { closeButton } from "../../../extensions/ui/dialogs/template";
import { Timer } from "../../../extensions/ui/dialogs/timer";
import { uiInterface } from "../../../extensions/uiInterface";
import { sleep } from "../../../runtime/sleep";
import { t } from "../../../runtime/text/translate";
import { failureOf } from "../../../vrex-js/failure";

interface WpsScreen {
  whenClosed(cleanUp: () => void): void;
  update(): void;
}

const pollInterval = 5000;
const successTime = 2000;

/** Runs the WPS sessions of one screen, one at a time, and holds what the screen shows of the last. */
export class WpsSession {
  /** Translated; empty unless the last session failed */
  error = "";
  #isRunning = false;
  readonly #screen: WpsScreen;

  constructor(screen: WpsScreen) {
    this.#screen = screen;
  }

  /** With a device's PIN, else by push button. True once a device has joined and the user has been told. */
  async start(clientPIN?: string): Promise<boolean> {
    if (this.#isRunning) return false;
    this.#isRunning = true;
    this.#showError("");
    try {
      return (await this.#request(clientPIN)) && (await this.#follow(clientPIN !== undefined));
    } finally {
      this.#isRunning = false;
    }
  }

  async #request(clientPIN: string | undefined): Promise<boolean> {
    try {
      await uiInterface.during("", () => begin(clientPIN === undefined ? {} : { clientPIN }));
      return true;
    } catch (error) {
      console.log("WPS session start error", error);
      this.#showError(
        failureOf(error).result === "ErrorInvalidClientPIN"
          ? t("The device PIN you entered is invalid. Please double check it and try again.")
          : t("WPS cannot find your device."),
      );
      return false;
    }
  }

  async #follow(isPin: boolean): Promise<boolean> {
    const dialog = isPin ? waitDialog() : countdown();
    const closed = dialog.ask();
    if (dialog instanceof Timer) dialog.start();
    this.#screen.whenClosed(() => dialog.clear());
    const lastResult = await Promise.race([poll(() => dialog.isOpen), closed.then(() => undefined)]);
    dialog.clear();

    if (lastResult === "Succeeded") {
      console.log("WPS device found at ", Date.now());
      const alert = { title: t("Connected!"), classes: { message: "successImg" }, autoClose: successTime };
      void stop();
      await new Alert(alert).ask();
      return true;
    }
    await uiInterface.during("", stop);
    if (lastResult !== undefined) {
      console.log("WPS session timed out at ", Date.now());
      this.#showError(t("The network is taking longer than expected. Please try again."));
    }
    return false;
  }

  #showError(message: string): void {
    this.error = message;
    this.#screen.update();
  }
}

const countdown = () =>
  new Timer({
    time: 120,
    message: t("You now have 2 minutes to push the WPS button on the device you are connecting."),
  });

const waitDialog = () =>
  new Alert({
    title: t("Trying to connect to your device."),
    classes: { main: "vantrel_wireless wpsWait" },
    baseTemplate: ({ header }) =>
      html`${closeButton()}<div class="body">${header}<div class="spinner"></div></div>`,
  });

async function begin(request: { clientPIN?: string }): Promise<void> {
  try {
    await vrex.send("/wirelessap/StartWPSServerSession", request);
  } catch (error) {
    // The session runs although the answer was lost.
    const isRunning = failureOf(error).kind !== "refused" && (await readStatus())?.isWPSSessionInProgress;
    if (!isRunning) throw error;
  }
}

/** Nothing when the request fails. On an iPhone the cache would answer at any age. */
const readStatus = () =>
  vrex.send("/wirelessap/GetWPSServerSessionStatus", {}, { noCaching: true }).then(
    ({ output }) => output,
    () => undefined,
  );

/** The result with which the router ended the session. A failed request is repeated like a running session's. */
async function poll(isWanted: () => boolean): Promise<string | undefined> {
  for (await sleep(pollInterval); isWanted(); await sleep(pollInterval)) {
    const status = await readStatus();
    if (status?.isWPSSessionInProgress === false) {
      console.log("WPS session ended at ", Date.now());
      return status.lastResult;
    }
    console.log("WPS status callback at ", Date.now());
  }
  return undefined;
}

/** A repeat could arrive late, and end the next session. */
async function stop(): Promise<void> {
  await vrex.send("/wirelessap/StopWPSServerSession", {}, {}, { noRetries: true }).catch((error: unknown) => {
    if (failureOf(error).result !== "ErrorWPSSessionNotInProgress")
      console.log("WPS session stop error", error);
  });
}
