/*
 * Shows one of two screens, the offer or the progress, depending on whether a percentage is known.
 * NEXT sets it to zero and the machine's progressUpdate events raise it from there. Each opening
 * begins with the offer again.
 */
import update from "../../../../assets/setup/update.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { FirmwareEvent } from "../../../../shared/machines/firmwareUpdateMachine/parts";
import type { Step } from "../../../../shared/stepLayout";
import { SetupPage } from "../setupPage";

/** Offers new firmware for nodes that differ, and shows how its installation goes. */
export class FirmwareUpdateAvailable extends SetupPage<FirmwareEvent> {
  /** Missing until the user has agreed */
  #percent: number | undefined;

  override beforeRender(): void {
    this.#percent = undefined;
  }

  step(): Step<FirmwareEvent> {
    // Compares with undefined because 0 is a real percentage, shown right after the user agrees.
    if (this.#percent === undefined) {
      return {
        title: t("A firmware update is available"),
        lines: [t("Your nodes work best together when they all run the latest firmware.")],
        picture: update,
        main: ["NEXT", t("Update now")],
        others: [["SKIP", t("Skip for now")]],
      };
    }
    return {
      title: t("Updating your firmware"),
      lines: [t("Keep your nodes plugged in. They will restart when the update is installed.")],
      picture: update,
      progress: t("{percent}% complete", { percent: this.#percent }),
    };
  }

  override listen(): void {
    this.listenTo(this.options.machine.event, "progressUpdate", (percent) => this.#show(Number(percent)));
  }

  override send(event: FirmwareEvent): void {
    // Comes before the event is sent, so that a first progress report cannot be overwritten with
    // zero.
    if (event === "NEXT") this.#show(0);
    super.send(event);
  }

  /**
   * The text gets whole numbers and the bar the exact one: 41.6 reads 42%. The redraw comes first,
   * as the step has a progress bar only once the percentage is set.
   */
  #show(percent: number): void {
    this.#percent = Math.round(percent);
    this.updateNow();
    this.moveBar(percent);
  }
}
