import chevronRight from "icon:chevron_right";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import { PageBaseView } from "../extensions/views/pageBaseView";
import { icon } from "../partials/icon";
import type { Emitter } from "../runtime/emitter";
import type { MachineTransition } from "../runtime/machine";
import type { EventTable } from "../runtime/mvc/gestures";
import type { NavigationOptions } from "../runtime/screens";
import { t } from "../runtime/text/translate";
import "./machinePage.css";

/** A check may fail within a moment. The user should still see that something was done. */
const shortestWait = 600;

/** A screen that a machine drives. Its controls send the event that they name in `data-event`. */
export abstract class MachinePage<
  Context,
  Event extends string,
  Options extends object = object,
  M extends Emitter | undefined = undefined,
> extends PageBaseView<Options & { machine: MachineTransition<Context, Event> }, M> {
  /** Drawn from the context at each opening. */
  override restart = true;
  /** A control with `waits` was tapped, and the machine has not come back to this screen's state yet. */
  isBusy = false;
  #stopWaiting: (() => void) | undefined;

  get context(): Context {
    return this.options.machine.context;
  }

  /** `value` is that of the control that was tapped. */
  send(event: Event, value?: string): void {
    this.options.machine.service.send(event, value);
  }

  can(event: Event): boolean {
    return this.options.machine.service.can(event);
  }

  override render(): void {
    this.#stopWaiting?.();
    this.isBusy = false;
    super.render();
  }

  /** Another state has asked for this screen while it is shown. What was typed stays. */
  override onReload({ machine }: NavigationOptions): void {
    if (!machine) return;
    Object.assign(this.options, { machine });
    this.machine = this.options.machine;
    this.update();
  }

  override close(): void {
    this.#stopWaiting?.();
    super.close();
  }

  override delegateEvents(): void {
    const own = this.events;
    this.events = { ...this.#controlEvents(), ...own };
    super.delegateEvents();
    this.events = own;
  }

  /** Only a screen that leads back has a title bar. */
  override template(): unknown {
    if (this.hasBackButton()) return super.template();
    return html`
      ${this.banners()}
      <section class="content alone">${this.content()}</section>
      ${this.footer()}
    `;
  }

  override hasBackButton(): boolean {
    return false;
  }

  #controlEvents(): EventTable {
    return {
      "tap [data-event]": (_, { dataset: { event, value, waits } }) => {
        if (this.isBusy) return;
        if (waits !== undefined) this.#wait();
        this.send(event as Event, value);
      },
    };
  }

  #wait(): void {
    const { service, currentState } = this.options.machine;
    const askedAt = Date.now();
    let timer: ReturnType<typeof setTimeout> | undefined;
    const unfollow = service.follow((transition) => {
      if (!this.isBusy || transition.currentState !== currentState) return;
      timer ??= setTimeout(() => this.#stopWaiting?.(), askedAt + shortestWait - Date.now());
    });
    this.#stopWaiting = () => {
      this.#stopWaiting = undefined;
      unfollow();
      clearTimeout(timer);
      this.isBusy = false;
      this.update();
    };
    this.isBusy = true;
    this.update();
  }
}

interface Choice<Event> {
  event: Event;
  title: string;
  text: string;
  drawing: SVGTemplateResult;
}

interface ActionOptions {
  isMain?: boolean;
  /** Handed to the screen's `send` with the event */
  value?: string;
  /** The button waits for the machine; `isBusy`: now. */
  waits?: boolean;
  isBusy?: boolean;
}

/** The controls of a `MachinePage`, for the events of its machine. */
export const controls = <Event extends string>() => ({
  /** One of the things that the user can do, in a box of its own. */
  choice: ({ event, title, text, drawing }: Choice<Event>) => html`
    <button class="card row choice" data-event=${event}>
      ${icon(drawing)}
      <span class="text"><span class="title">${title}</span><span class="subtitle">${text}</span></span>
      ${icon(chevronRight, { directed: true })}
    </button>
  `,

  action: (event: Event, label: string, { isMain, value, waits, isBusy }: ActionOptions = {}) => html`
    <button
      class="button ${isMain ? "primary" : "plain"}"
      data-event=${event}
      data-value=${value ?? nothing}
      data-waits=${waits ? "" : nothing}
      aria-busy=${isBusy ? "true" : nothing}
    >
      ${isBusy ? html`<span class="spinner spinnerInline" role="img" aria-label=${t("Please wait")}></span>` : nothing}
      ${label}
    </button>
  `,

  actions: (...content: unknown[]) => html`<footer class="actions">${content}</footer>`,
});
