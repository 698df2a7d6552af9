/*
 * Shows how the link between router and account is coming along, with a title in three stages
 * above a progress bar. A timer brings the second stage, and the "finished" event of the setup
 * machine brings the last. Title changes on the open page go through #show, which cancels the
 * timer first, so a late tick cannot replace a newer title.
 */
import type { NavigationOptions } from "../../../../runtime/screens";
import { t, text } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { productInRings } from "../productInRings";
import { SetupPage } from "../setupPage";

const titles = {
  linking: text("Linking to your account..."),
  creating: text("Creating login access..."),
  linked: text("Your account is linked"),
};

/** Shows progress while the new parent joins the account. */
export class CloudProvisioning extends SetupPage {
  #stage: keyof typeof titles = "linking";
  #cancelTimer: (() => void) | undefined;

  step(): Step {
    return {
      title: t(titles[this.#stage]),
      body: productInRings(),
      progress: t("This could take up to a minute"),
    };
  }

  override beforeRender(): void {
    this.#stage = "linking";
  }

  override afterOpen(): void {
    this.#show("linking");
    // Must follow #show, which would cancel a timer that was set before it.
    this.#cancelTimer = this.after(10_000, () => this.#show("creating"));
    this.startBar(60);
  }

  override listen(): void {
    const { event } = this.options.machine;
    this.listenTo(event, "finished", () => {
      this.#show("linked");
      this.completeBar();
    });
    // The title stays as it is after a failure, until a retry starts again from the first stage.
    this.listenTo(event, "error", () => this.#cancelTimer?.());
  }

  /** The user tries again. */
  override onReload(options: NavigationOptions): void {
    super.onReload(options);
    this.afterOpen();
  }

  #show(stage: keyof typeof titles): void {
    this.#cancelTimer?.();
    this.#stage = stage;
    this.update();
  }
}
