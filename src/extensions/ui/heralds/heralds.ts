import close from "icon:close";
import { html, nothing, render } from "lit-html";
import { icon } from "../../../partials/icon";
import { host } from "../../../runtime/device";
import { globalEvent } from "../../../runtime/globalEvent";
import { delegate } from "../../../runtime/mvc/gestures";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { firmwareUpdateCheck } from "../../models/firmwareUpdateModel";
import { type Kind, kinds } from "./kinds";
import { heraldState } from "./state";

export type HeraldName = keyof typeof kinds;

export interface HeraldOptions {
  friendlyName?: string;
  /** Clears the herald on screen, whichever it is. */
  dismiss?: boolean;
}

/** How long the heralds last that only tell of a success. */
const successTime = 5000;

let active: Herald | undefined;

/** Shows a herald in place of the one before. */
export function manageDashboardHerald(name: HeraldName, options: HeraldOptions = {}): void {
  const kind: Kind = kinds[name];
  // An account that nobody confirms ends after two days. An update can wait.
  if (name === "firmwareUpdate" && active?.kind === kinds.validateAccount) return;
  if (options.dismiss) {
    if (active) active.clear();
    else sendToNative(kind.heraldName, { dismiss: true });
    return;
  }
  active?.el.remove();
  active = new Herald(kind, options);
  active.show();
}

/** Some heralds end when the dashboard is left. */
export function clearHeraldAfterClose(): void {
  if (active?.kind.removeAfterClose) active.clear();
}

/** The host names one of the herald's operations; nothing else may be called from there. */
export function answer(heraldName: string, operation: string | undefined): void {
  if (!active || active.kind.heraldName !== heraldName) return;
  if (operation === "clear") active.clear();
  else if (active.kind.follow && operation === (active.kind.operation ?? "customNavigate")) active.follow();
}

class Herald {
  readonly el = document.createElement("div");
  readonly kind: Kind;
  readonly #options: HeraldOptions;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(kind: Kind, options: HeraldOptions) {
    this.kind = kind;
    this.#options = options;
  }

  show(): void {
    const { heraldName, nativeMessage, isBrief } = this.kind;
    const data = nativeMessage ? { msg: nativeMessage(this.#options) } : { ...this.#options };
    if (!sendToNative(heraldName, data)) this.#render();
    if (isBrief) this.#timer = setTimeout(() => this.clear(), successTime);
  }

  clear(): void {
    clearTimeout(this.#timer);
    if (active === this) active = undefined;
    this.el.remove();
    globalEvent.emit("dismissherald");
    sendToNative(this.kind.heraldName, { dismiss: true });
    if (this.kind === kinds.validateAccount && firmwareUpdateCheck.hasUpdate)
      manageDashboardHerald("firmwareUpdate");
  }

  /** Does what the herald's link promises. */
  follow(): void {
    if (this.kind.operation === "displayMessage") this.clear();
    this.kind.follow?.();
  }

  #render(): void {
    const { className, text, detail, link, follow, isBrief } = this.kind;
    this.el.className = `herald dashboardHerald ${className}`;
    this.el.setAttribute("role", "status");
    const closeButton = html`<button class="iconButton close" aria-label=${t("Close")}>${icon(close)}</button>`;
    const words = text(this.#options);
    render(
      html`
        <div class="text">
          <h2>${follow && !link ? html`<button class="link">${words}</button>` : words}</h2>
          ${detail ? html`<p>${detail()}</p>` : nothing}
          ${link ? html`<button class="link">${link()}</button>` : nothing}
        </div>
        ${isBrief ? nothing : closeButton}
      `,
      this.el,
    );
    delegate(this.el, { "tap .close": () => this.clear(), "tap .link": () => this.follow() });
    heraldState.dashboard?.$("header")?.after(this.el);
  }
}

/** On iOS the host shows heralds itself, except during setup. */
function sendToNative(key: string | undefined, data: Record<string, unknown>): boolean {
  console.log(`sendToNative:herald: ${key}`);
  const bridge = host();
  const version = Number.parseInt(local.get("nativeVersion") ?? "0", 10);
  if (!bridge || !version || heraldState.sandbox?.connectivity?.isSetup) return false;
  bridge.receiveWebViewData({ type: "herald", key, data });
  return true;
}
