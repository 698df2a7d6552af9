import searching from "../../../../assets/setup/searching.svg?no-inline";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { withScreenDriven } from "../screenDriven/load";
import { SetupPage } from "../setupPage";

/** Shown while a machine looks for the new node. Without one the screen has it looked for. */
export class SearchNode extends SetupPage {
  step(): Step {
    return {
      leave: this.machine ? undefined : "back",
      title: t("Getting connected..."),
      lines: [t("Keep your phone near your setup area.")],
      picture: searching,
      progress: t("This could take up to a minute"),
    };
  }

  override afterOpen(): void {
    this.startBar(180);
    // The back key of the next screen must not start the search again.
    this.eraseFromHistory = !this.machine;
    const signal = this.untilClosed();
    withScreenDriven(this, ({ setupInit, searchNode }) => {
      setupInit(this.sandbox);
      void searchNode(this.sandbox, signal);
    });
  }
}
