import modemPluggedIn from "../../../../assets/setup/modem-plugged-in.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import { productInRings } from "../productInRings";
import { LinePage } from "./linePage";

/** Shown while a machine checks the line. The bar runs by the clock, for about the longest that a check takes. */
abstract class CheckingPage extends LinePage {
  protected abstract readonly seconds: number;
  protected isConnected = false;

  override beforeRender(): void {
    this.isConnected = false;
  }

  override afterOpen(): void {
    this.startBar(this.seconds);
    if (!this.machine) return;
    const stopListening = this.options.machine.event.on("finished", () => {
      // A check also finishes when it needs the provider's settings, or when the user stays offline.
      if (this.context.device.connectionStatus !== "InternetConnected") return;
      this.isConnected = true;
      this.completeBar();
      this.update();
    });
    this.whenClosed(stopListening);
  }
}

export class CheckConnection extends CheckingPage {
  protected readonly seconds = 140;

  step() {
    return {
      // Without a machine nothing would ever replace the screen.
      leave: this.machine ? undefined : ("back" as const),
      title: this.isConnected ? t("Connected!") : t("Checking for internet..."),
      body: productInRings(),
      progress: t("This could take up to a minute"),
    };
  }
}

const legendTime = 30_000;

export class CheckModemConnection extends CheckingPage {
  protected readonly seconds = 360;
  #legend = 0;

  override beforeRender(): void {
    super.beforeRender();
    this.#legend = 0;
  }

  override afterOpen(): void {
    super.afterOpen();
    for (const legend of [1, 2]) {
      this.after(legend * legendTime, () => {
        this.#legend = legend;
        this.update();
      });
    }
  }

  step() {
    const legends = [
      t("Waiting for your modem to completely start up"),
      t("While your modem is starting up, we're looking for an internet connection"),
      t("Checking for internet..."),
    ];
    return {
      title: this.isConnected ? t("Connected!") : legends[this.#legend],
      picture: modemPluggedIn,
      progress: t("This could take three minutes"),
    };
  }
}
