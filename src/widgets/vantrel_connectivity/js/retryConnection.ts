import networkCheck from "icon:network_check";
import { nothing } from "lit-html";
import { notice } from "../../../extensions/connectivity/overlays/notice";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { t } from "../../../runtime/text/translate";
import { ProgressBar, progressBar } from "../../../shared/progressBar";

/** Shows for a minute that the connection is being checked. */
export class RetryConnection extends PageBaseView {
  override viewName = "retryConnection";
  override headerText = "Checking your connection...";
  override restart = true;

  override content() {
    return [notice(networkCheck, nothing, t("This could take up to a minute")), progressBar()];
  }

  override afterOpen(): void {
    const { uiInterface } = this.sandbox;
    uiInterface.blockSpinner(this);
    const bar = new ProgressBar(this.el, [], { duration: 60 }).start();
    this.whenClosed(() => {
      uiInterface.unblockSpinner(this);
      bar.clearTimer();
    });
  }
}
