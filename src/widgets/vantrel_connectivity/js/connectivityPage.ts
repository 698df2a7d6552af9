import chevronRight from "icon:chevron_right";
import { html, nothing, type SVGTemplateResult } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import type { MachineTransition } from "../../../runtime/machine";
import { t } from "../../../runtime/text/translate";
import type { IceMachineContext } from "../../../shared/machines/iceMachine/context";

/** A tried connection may fail within a moment. The user should still see that something was done. */
const shortestWait = 600;

/** A screen of the internet-connection machine. Its controls send the event that they name in `data-event`. */
export abstract class ConnectivityPage extends PageBaseView<{
  machine: MachineTransition<IceMachineContext>;
}> {
  override restart = true;
  /** The user has asked to look again, and the machine does. */
  isBusy = false;
  #askedAt = 0;

  override events = {
    "tap [data-event]": (_: Event, { dataset }: HTMLElement) => {
      if (this.isBusy) return;
      const { event = "", path, waits } = dataset;
      if (path) this.context.restartPath = path;
      this.#setBusy(waits !== undefined);
      this.send(event);
    },
  };

  send(event: string): void {
    this.options.machine.service.send(event);
  }

  get context(): IceMachineContext {
    return this.options.machine.context;
  }

  get routerName(): string {
    const { device, credentials } = this.context;
    return device.routerName || credentials.routerFriendlyName || "";
  }

  override beforeRender(): void {
    this.isBusy = false;
  }

  override listen(): void {
    this.listenTo(this.sandbox.globalEvent, "iceMachineConnectivity", ({ currentState }) => {
      if (this.isBusy && this.entry.path.endsWith(`/${currentState}`)) this.#rest();
    });
  }

  /** The screen stands on its own: a title bar belongs to those that lead back. */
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

  #rest(): void {
    const left = this.#askedAt + shortestWait - Date.now();
    setTimeout(() => this.#setBusy(false), left);
  }

  #setBusy(isBusy: boolean): void {
    this.isBusy = isBusy;
    this.#askedAt = Date.now();
    this.update();
  }
}

interface Choice {
  event: string;
  title: string;
  text: string;
  drawing: SVGTemplateResult;
}

/** One of the things that the user can do, in a box of its own. */
export const choice = ({ event, title, text, drawing }: Choice) => html`
  <button class="card row choice" data-event=${event}>
    ${icon(drawing)}
    <span class="text"><span class="title">${title}</span><span class="subtitle">${text}</span></span>
    ${icon(chevronRight, { directed: true })}
  </button>
`;

interface ActionOptions {
  isMain?: boolean;
  /** The view path that opens after the log-out */
  path?: string;
  /** The button waits for the machine; `isBusy`: now. */
  waits?: boolean;
  isBusy?: boolean;
}

export const action = (
  event: string,
  label: string,
  { isMain, path, waits, isBusy }: ActionOptions = {},
) => html`
  <button
    class="button ${isMain ? "primary" : "plain"}"
    data-event=${event}
    data-path=${path ?? nothing}
    data-waits=${waits ? "" : nothing}
    aria-busy=${isBusy ? "true" : nothing}
  >
    ${isBusy ? html`<span class="spinner spinnerInline" role="img" aria-label=${t("Please wait")}></span>` : nothing}
    ${label}
  </button>
`;

export const actions = (...content: unknown[]) => html`<footer class="actions">${content}</footer>`;
