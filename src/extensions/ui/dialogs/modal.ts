import type { EventTable } from "../../../runtime/mvc/gestures";
import { navigate, navigateUnchecked } from "../../../runtime/navigate";
import { open as openWebPage } from "../../utils/inAppBrowser";
import { generateUUID } from "../../utils/shared";
import { Dialog, type DialogOptions } from "./dialog";
import { kinds } from "./kinds";

export interface ModalOptions extends DialogOptions {
  /** Handed on to the report screen. */
  model?: unknown;
  /** Whether `useRouterPassword` logs out or in. */
  loggedIn?: boolean;
  logIn?(): void;
  logOut?(): void;
  /** In place of what a `confirm` element does otherwise. */
  confirm?(event: Event): void;
}

/**
 * A dialog whose content leads on to other places. Elements of these classes do so, also within a text:
 * `confirm`, `sendFeedback` (the log report), `callUs` (contact support), `useRouterPassword`. They may carry
 * `data-url`, a web page, and `data-view` with `data-path`, a screen.
 */
export class Modal extends Dialog<ModalOptions> {
  protected readonly kind = kinds.Modal;

  override confirm(event: Event, element?: HTMLElement): void {
    if (this.options.confirm) {
      this.options.confirm(event);
      return;
    }
    super.confirm(event);
    follow(element);
  }

  report(element: HTMLElement): void {
    this.clear();
    navigateUnchecked(element.dataset["view"] ?? "vantrel_router_admin/report", {
      issueType: "failureMsg",
      requestId: generateUUID(),
      model: this.options.model,
    });
  }

  callUS(element: HTMLElement): void {
    this.clear();
    if (!follow(element)) navigate("vantrel_router_admin/chooseRegion");
  }

  /** An element of several classes does all that they say, in this order. */
  protected override events(): EventTable {
    const { loggedIn, logIn, logOut } = this.options;
    const hooks: Record<string, (event: Event, element: HTMLElement) => void> = {
      cancel: () => this.cancel(),
      confirm: (event, element) => this.confirm(event, element),
      sendFeedback: (_, element) => this.report(element),
      callUs: (_, element) => this.callUS(element),
      useRouterPassword: () => (loggedIn ? logOut : logIn)?.(),
    };
    const run = (event: Event, element: HTMLElement) => {
      for (const [name, hook] of Object.entries(hooks)) {
        if (element.classList.contains(name)) hook(event, element);
      }
    };
    return {
      ...super.events(),
      ...Object.fromEntries(Object.keys(hooks).map((name) => [`tap .${name}`, run])),
    };
  }
}

/** Opens the web page and the screen that the element names. */
function follow(element: HTMLElement | undefined): boolean {
  const { url, view, path } = element?.dataset ?? {};
  if (url) openWebPage(url);
  if (view === undefined || !path) return false;
  navigateUnchecked(path);
  return true;
}
