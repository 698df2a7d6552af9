import { Progress } from "../../../../extensions/ui/dialogs/progress";
import { t } from "../../../../runtime/text/translate";

interface Step {
  message: string;
  percent: number;
  /** Milliseconds from the start of its stage */
  delay?: number;
}

/** Covers the page for the length of a save, and tells its stages. */
export class ProgressPopup {
  readonly #dialog = new Progress({
    title: t("Saving changes."),
    message: t(
      "Your devices may temporarily lose connectivity in the process. This may take a few minutes so sit tight.",
    ),
  });
  #timers: ReturnType<typeof setTimeout>[] = [];

  open(): this {
    this.#dialog.open().update("1%");
    return this;
  }

  /** Drops the steps of the stage before that have not been shown yet. */
  beginStage(...steps: Step[]): void {
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers = steps.map(({ message, percent, delay = 1500 }) =>
      setTimeout(() => {
        this.#dialog.updateOptions({ message });
        this.#dialog.update(`${percent}%`);
      }, delay),
    );
  }

  complete(): void {
    this.beginStage();
    this.#dialog.update("100%");
  }

  close(): void {
    this.beginStage();
    this.#dialog.clear();
  }
}
