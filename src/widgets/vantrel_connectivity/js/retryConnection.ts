import { html } from "lit-html";
import { t } from "../../../runtime/text/translate";
import { ProgressBar, progressBar } from "../../../shared/progressBar";
import { ConnectivityPage } from "./connectivityPage";

/** Seconds */
const usualTime = 60;

/** Shown while the machine checks because the user asked for it. */
export class RetryConnection extends ConnectivityPage {
  override viewName = "retryConnection";
  #bar: ProgressBar | undefined;

  override content() {
    return html`
      <div class="checking">
        <h1>${t("Checking your connection...")}</h1>
        <p>${t("This could take up to a minute")}</p>
        ${progressBar()}
      </div>
    `;
  }

  override afterOpen(): void {
    this.sandbox.uiInterface.blockSpinner();
    this.#bar = new ProgressBar(this.el, [], { duration: usualTime }).start();
  }

  override afterClose(): void {
    this.sandbox.uiInterface.unblockSpinner();
    this.#bar?.clearTimer();
  }
}
