import { navigateUnchecked } from "../../../runtime/navigate";
import type { Sandbox } from "../../../runtime/sandbox";
import type { NavigationOptions } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { ProgressBar } from "../../../shared/progressBar";

type View = { el: HTMLElement; sandbox: Sandbox };

/** Milliseconds before the bar starts, before it is filled, and from then until the next screen */
const delay = { start: 100, finish: 10, leave: 2000 };

/** One bar for the whole widget, which any screen may finish with the event `progressBarFinished` */
class SetupProgressBar {
  #owner: View | undefined;
  #el: HTMLElement | undefined;
  #bar: ProgressBar | undefined;
  #stopListening: (() => void) | undefined;

  /** Only the first screen counts. */
  setView(view: View): void {
    this.#owner ??= view;
  }

  init(view: View): void {
    this.setView(view);
    this.#take(view);
    this.#stopListening ??= view.sandbox.events.on("progressBarFinished", (...next) =>
      this.hurryUp(...(next as [string?, NavigationOptions?])),
    );
    local.set("progressBar", "true");
  }

  start(seconds: number): void {
    setTimeout(() => this.#bar?.update(99.9, seconds), delay.start);
  }

  clear(): void {
    this.#bar?.update(0, 0);
  }

  hurryUp(path?: string, options: NavigationOptions = {}): void {
    if (this.#owner) this.#take(this.#owner);
    setTimeout(() => this.#bar?.complete(0.05), delay.finish);
    setTimeout(() => {
      local.remove("progressBar");
      if (path) navigateUnchecked(path, options);
    }, delay.leave);
  }

  css(properties: Partial<CSSStyleDeclaration>): void {
    Object.assign(this.#el?.querySelector<HTMLElement>(".bar")?.style ?? {}, properties);
  }

  #take({ el }: View): void {
    if (el !== this.#el) this.#bar = new ProgressBar(el);
    this.#el = el;
  }
}

export const progressBar = new SetupProgressBar();
