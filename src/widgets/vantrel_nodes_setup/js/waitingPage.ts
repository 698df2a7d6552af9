import { globalEvent } from "../../../runtime/globalEvent";
import { SetupPage } from "./setupPage";

/** Shows progress while the machines work. The restarts that they cause must not cover it with the spinner. */
export abstract class WaitingPage extends SetupPage {
  override afterOpen(): void {
    const { uiInterface } = this.sandbox;
    uiInterface.blockSpinner();
    // A screen closes only after the next has opened, and that one may need the spinner or block it itself.
    this.whenClosed(globalEvent.once("pageChange", () => uiInterface.unblockSpinner()));
    this.startBar(60);
  }
}
