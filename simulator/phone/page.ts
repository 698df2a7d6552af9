import type { NativeShell } from "../../src/runtime/globals";
import type { PageSetup, PhoneMessage, Traffic } from "./wire";

declare global {
  interface Window {
    /** For journeys: resolves when the phone has taken every call made so far. */
    pingPhone?(): Promise<unknown>;
    /** For journeys: the traffic so far, once the tasks that are due have run */
    phoneTraffic?(): Promise<Traffic>;
  }
}

/**
 * Runs in the app's page before the app's own script and puts there what a native shell would. It travels as its
 * own source text, so it may use nothing from outside itself.
 */
export function installPhone({ page, device, appVersion, services, hasHost, paths }: PageSetup): void {
  type Callbacks = { onSuccess: (answer: unknown) => void; onFailure: (error: unknown) => void };
  const underWay = new Map<number, Callbacks>();
  let calls = 0;
  let messages = 0;

  // The oldest web view that the app supports lacks what came later.
  for (const name of ["toReversed", "toSorted", "toSpliced", "with"]) {
    Reflect.deleteProperty(Array.prototype, name);
  }
  // The shell's page may have no secure origin, and lacks this then.
  Reflect.deleteProperty(Crypto.prototype, "randomUUID");

  const socket = new WebSocket(location.origin.replace("http", "ws") + paths.phone + page);
  const early: string[] = [];
  socket.onopen = () => {
    for (const call of early) socket.send(call);
  };
  // The browser's back and forward buttons may bring back a page whose socket is closed.
  addEventListener("pageshow", ({ persisted }) => persisted && location.reload());
  const tell = (service: string, action: string, ...args: readonly unknown[]) => {
    const id = ++calls;
    const call = JSON.stringify({ id, service, action, args });
    if (socket.readyState === WebSocket.CONNECTING) early.push(call);
    else socket.send(call);
    return id;
  };
  const exec: NativeShell["exec"] = (onSuccess, onFailure, service, action, args) => {
    underWay.set(tell(service, action, ...args), { onSuccess, onFailure });
  };

  const settle = (message: Extract<PhoneMessage, { call: number }>) => {
    const callbacks = underWay.get(message.call);
    if (!("more" in message)) underWay.delete(message.call);
    if ("error" in message) callbacks?.onFailure(message.error);
    else callbacks?.onSuccess(message.answer);
  };

  let hearHost: (name: string, fields: Record<string, unknown>) => void = () => {};
  const raise = (name: string, fields: Record<string, unknown> = {}) =>
    document.dispatchEvent(Object.assign(new Event(name), fields));

  socket.onmessage = ({ data }) => {
    messages++;
    const message = JSON.parse(data) as PhoneMessage;
    if ("call" in message) settle(message);
    else if ("keyboard" in message) drawKeyboard(message.keyboard);
    else if ("browser" in message) drawBrowser(message.browser, message.fields, message.buttons);
    else if ("closed" in message) {
      sessionStorage.clear();
      location.replace(paths.closed);
    } else if (message.from === "host") hearHost(message.event, message.fields);
    else raise(message.event, message.fields);
  };

  window.pingPhone = () => new Promise((resolve, reject) => exec(resolve, reject, "Page", "ping", []));
  window.phoneTraffic = () => new Promise((resolve) => setTimeout(() => resolve({ page, calls, messages })));
  window.device = device;
  window.nativeShell = { services, appVersion, exec };
  if (hasHost) {
    const message = (action: string) => (data: unknown) => tell("Bridge", action, data);
    window.Bridge = {
      bindListener: (listener) => {
        hearHost = listener;
        tell("Bridge", "bindListener");
      },
      navigateNativeView: message("navigateNativeView"),
      manageWebview: message("manageWebview"),
      webViewStatusListener: message("webViewStatusListener"),
      receiveWebViewData: message("receiveWebViewData"),
      clearWebViewData: message("clearWebViewData"),
    };
  }

  // The glass of the phone: what lies over the app's page, also over its dialogs, and what fingers and keys do.
  const frame =
    "position:fixed;inset:auto 0 0;width:auto;max-width:none;max-height:none;margin:0;border:0;background:#d1d5db;";

  let keyboard: HTMLElement | undefined;
  const drawKeyboard = (height: number) => {
    keyboard?.remove();
    keyboard = undefined;
    if (height === 0) return;
    keyboard = document.createElement("div");
    keyboard.style.cssText = `${frame}height:${height}px`;
    keyboard.popover = "manual";
    // A finger on a key leaves the focus where it is.
    keyboard.addEventListener("mousedown", (event) => event.preventDefault());
    document.documentElement.append(keyboard);
    keyboard.showPopover();
  };

  let browser: HTMLDialogElement | undefined;
  const drawBrowser = (shown: string, fields: string[] = [], buttons: string[] = []) => {
    browser?.remove();
    browser = undefined;
    if (shown === "") return;
    browser = document.createElement("dialog");
    browser.style.cssText = `${frame}top:0;height:auto;padding:24px;background:#fff;color:#111;font:16px sans-serif;white-space:pre-wrap`;
    const close = document.createElement("button");
    close.textContent = "Close";
    close.style.cssText = "padding:12px 20px;border-radius:8px;background:#e5e7eb";
    close.onclick = () => tell("Page", "closeBrowser");
    const text = document.createElement("p");
    text.textContent = `The phone shows ${shown}`;
    text.style.marginTop = "16px";
    const inputs = fields.map((placeholder) =>
      Object.assign(document.createElement("input"), { placeholder }),
    );
    const typed = () => Object.fromEntries(inputs.map(({ placeholder, value }) => [placeholder, value]));
    const taps = buttons.map((textContent) =>
      Object.assign(document.createElement("button"), {
        textContent,
        onclick: () => tell("Page", "useBrowser", textContent, typed()),
      }),
    );
    for (const { style } of [...inputs, ...taps])
      style.cssText =
        "display:block;width:100%;margin-top:12px;padding:12px;border:1px solid #6b7280;border-radius:8px";
    browser.append(close, text, ...inputs, ...taps);
    browser.oncancel = (event) => event.preventDefault();
    document.documentElement.append(browser);
    browser.showModal();
  };

  const isText = (target: EventTarget | null) =>
    target instanceof HTMLTextAreaElement ||
    (target instanceof HTMLInputElement && !/^(checkbox|radio|button|submit|range|file)$/.test(target.type));
  document.addEventListener("focusin", ({ target }) => isText(target) && tell("Page", "focus", true));
  document.addEventListener("focusout", ({ target, relatedTarget }) => {
    if (isText(target) && !isText(relatedTarget)) tell("Page", "focus", false);
  });

  // A desktop keyboard has no back key; Escape stands in for it, unless the app has its own use for it.
  document.addEventListener("keydown", ({ key, defaultPrevented }) => {
    if (key === "Escape" && !defaultPrevented && !hasHost) tell("Page", "back");
  });
  document.addEventListener("DOMContentLoaded", () => raise("deviceready"), { once: true });
}
