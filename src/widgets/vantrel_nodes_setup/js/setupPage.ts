import { device } from "../../../runtime/device";
import type { Emitter } from "../../../runtime/emitter";
import { globalEvent } from "../../../runtime/globalEvent";
import type { NavigationOptions, ViewListEntry } from "../../../runtime/screens";
import { MachinePage } from "../../../shared/machinePage";
import type { SetupContext } from "../../../shared/machines/setup/context";
import type { SetupEvent } from "../../../shared/machines/setup/events";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { splunkMachineLogging } from "../../../shared/machines/splunkMachineLogging";
import { ProgressBar } from "../../../shared/progressBar";
import { type Step, stepLayout } from "../../../shared/stepLayout";
import { linkEvents, makeLinksTappable } from "../../../shared/stepPage";

/** A screen of setup. `step()` says what it shows, and is asked at every drawing. */
export abstract class SetupPage<
  Event extends string = SetupEvent,
  Context = SetupContext,
  M extends Emitter | undefined = undefined,
> extends MachinePage<Context, Event, { templateOpts?: { isRequested: boolean } }, M> {
  #bar: ProgressBar | undefined;

  /** The node store opens this screen without a machine. Its buttons then start one. */
  protected startsSetup = false;

  abstract step(): Step<Event>;

  override get context(): Context {
    return this.machine ? super.context : (setupMachine.context as Context);
  }

  override template(): unknown {
    const step = this.step();
    return stepLayout({ ...step, leave: this.#wayBack(step) }, this.banners(), this.isBusy);
  }

  /** No arrow that the machine would ignore. An iPhone has no back key, and gets one wherever that would lead back. */
  #wayBack({ leave }: Step<Event>): Step<Event>["leave"] {
    if (!this.machine || (leave && leave !== "back")) return leave;
    return (leave || device.os === "ios") && this.can("BACK" as Event) ? "back" : undefined;
  }

  override send(event: Event, value?: string): void {
    if (this.machine) super.send(event, value);
    else if (event === "BACK") this.backButtonCallback();
    else if (this.startsSetup) setupMachine.send(this.sandbox.ble.get("nth") ? "CHILD" : "STARTNIMBRA");
  }

  override render(): void {
    this.#bar = undefined;
    super.render();
    makeLinksTappable(this.el);
  }

  override updateNow(): void {
    super.updateNow();
    makeLinksTappable(this.el);
  }

  override delegateEvents(): void {
    const own = this.events;
    this.events = { ...linkEvents<Event>((event) => this.send(event)), ...own };
    super.delegateEvents();
    this.events = own;
  }

  override onReload(options: NavigationOptions): void {
    Object.assign(this.options, options);
    super.onReload(options);
  }

  /** Without this hook a long absence would draw the screen afresh, and restart its bar. */
  override onResume(): void {}

  /** The time that the user spends typing does not count as setup's own. */
  pauseSetupTimer(): void {
    splunkMachineLogging.stopTimer();
    this.whenLeft(splunkMachineLogging.startTimer);
  }

  /** Runs before the next screen opens; `whenClosed` runs after that. */
  whenLeft(task: () => void): void {
    this.whenClosed(globalEvent.once("pageChange", task));
  }

  /** Fills the step's progress bar, from empty. */
  startBar(seconds: number): void {
    this.#bar?.clearTimer();
    const bar = new ProgressBar(this.el, [], { duration: seconds }).start();
    this.#bar = bar;
    this.whenClosed(() => bar.clearTimer());
  }

  /** The work has ended before its time. */
  completeBar(): void {
    this.#bar?.complete();
  }

  /** For work that reports its own progress */
  moveBar(percent: number): void {
    if (!this.#bar) this.startBar(Number.POSITIVE_INFINITY);
    this.#bar?.update(percent);
  }

  /** Aborts when the screen is left. */
  untilClosed(): AbortSignal {
    const showing = new AbortController();
    this.whenClosed(() => showing.abort());
    return showing.signal;
  }

  /** A timer that ends with the screen. Returns its cancellation. */
  after(milliseconds: number, task: () => void): () => void {
    const timer = setTimeout(task, milliseconds);
    const cancel = () => clearTimeout(timer);
    this.whenClosed(cancel);
    return cancel;
  }
}

/** The entry of the view table for a screen with a class of its own */
export const view = (View: ViewListEntry["View"], screenId?: string): ViewListEntry => ({
  View,
  viewType: "internalPage",
  colorStyle: "dark",
  cutoutBackground: "#f2f5f6",
  holds: "notifications",
  ...(screenId && { screenId }),
});

interface RowOptions<Page> {
  screenId?: string;
  /** Rises over the screen before it. */
  slidesUp?: true;
  startsSetup?: true;
  onOpen?(page: Page): void;
}

/** The entry for a screen that only shows a step and sends its events */
export function plain<Event extends string = SetupEvent, Context = SetupContext>(
  draw: (page: SetupPage<Event, Context>) => Step<NoInfer<Event>>,
  { screenId, slidesUp, startsSetup, onOpen }: RowOptions<SetupPage<NoInfer<Event>, NoInfer<Context>>> = {},
): ViewListEntry {
  class Plain extends SetupPage<Event, Context> {
    override pageTransition = slidesUp === true;
    protected override startsSetup = startsSetup === true;

    step(): Step<Event> {
      return draw(this);
    }

    override afterOpen(): void {
      onOpen?.(this);
    }
  }
  return view(Plain, screenId);
}
