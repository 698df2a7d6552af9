import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";

const wizard = "vantrel_troubleshooting/confirmNotNetwork";

/** A screen on the way through a speed check. None of them keeps anything, or stays in the history. */
export class SpeedTestPage extends PageBaseView<OptionsOf<"vantrel_nodes_speed_test">> {
  override headerText = "Speed Check";
  override restart = true;
  override eraseFromHistory = true;

  protected get troubleshooting(): boolean {
    return this.options.troubleshooting === true;
  }

  override beforeRender(): void {
    // Without this the way back of an earlier visit would hold.
    this.backButtonPath = this.options.backButtonPath;
  }

  protected backToWizard(): void {
    this.sandbox.history.back(wizard);
  }
}
