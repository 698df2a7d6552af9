import { SetupPage } from "./setupPage";

/** Shows progress while the machines work. The restarts that they cause must not cover it with the spinner. */
export abstract class WaitingPage extends SetupPage {
  override afterOpen(): void {
    const { uiInterface } = this.sandbox;
    uiInterface.blockSpinner(this);
    this.whenLeft(() => uiInterface.unblockSpinner(this));
    this.startBar(60);
  }
}
