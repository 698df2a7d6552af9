import { areAlertsHeld } from "../../extensions/connectivity/alertHold";
import { isAnyOpen } from "../../extensions/ui/dialogs/layer";
import { navigate } from "../../runtime/navigate";
import { pollUntil } from "../../runtime/poll";
import { getActiveView, shown } from "../../runtime/screens";
import { StepPage } from "../stepPage";

const quietPause = 15_000;
const quietLimit = 3_600_000;

/** A step of a troubleshooting wizard. What it waits for ends when it is left. */
export abstract class WizardPage<Event extends string, Options extends object = object> extends StepPage<
  Event,
  Options
> {
  /** A return to the app must not start a step over: the user was away to do what it asks. */
  override onResume(): void {}

  /**
   * A wizard that has held the alerts has the connection checked once when it is left, but not over the list of
   * networks: the user may choose another home there.
   */
  override close(): void {
    super.close();
    const { iceMachine, loggedIn } = this.sandbox.connectivity;
    const isChoosing = shown.path.startsWith("vantrel_login/networkSelect");
    if (this.entry.holds === "alerts" && !areAlertsHeld() && !isChoosing && loggedIn)
      iceMachine?.service.send("START");
  }

  /** False from the moment that the next screen begins to slide in */
  get isShown(): boolean {
    return getActiveView()?.view === this;
  }

  /** Aborts when the screen is left. */
  untilClosed(): AbortSignal {
    const controller = new AbortController();
    this.whenClosed(() => controller.abort());
    return controller.signal;
  }

  /** A node may need longer than the check for it, so the screen that says it is gone goes on looking. */
  protected keepLooking(isOnline: () => Promise<boolean>, whenBack: () => unknown): void {
    const isBack = async () => (await isOnline()) && !isAnyOpen();
    const options = { pause: quietPause, limit: quietLimit, signal: this.untilClosed() };
    void pollUntil(isBack, options).then((isFound) => isFound && whenBack());
  }

  after(time: number, callback: () => void): void {
    const timer = setTimeout(() => this.isShown && callback(), time);
    this.whenClosed(() => clearTimeout(timer));
  }

  /** The first step of a wizard that interrupts the user comes in from below. */
  protected slideUp(): void {
    if (shown.path.startsWith(this.sandbox.name)) return;
    this.transitionDirection = "slideUp";
    this.transitionTime = 600;
  }

  override afterTransition(): void {
    this.transitionTime = undefined;
  }

  /** For a wizard that was opened without its node. The navigation under way ends first. */
  protected leaveForDashboard(): void {
    this.after(0, () => navigate("vantrel_homescreen", { replace: true }));
  }
}
