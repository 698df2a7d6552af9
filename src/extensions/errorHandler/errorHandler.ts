import type { TemplateResult } from "lit-html";
import type { Application } from "../../runtime/application";
import { globalEvent } from "../../runtime/globalEvent";
import type { FailureFields, FailureKind } from "../../vrex-js/failure";
import { services, useSandbox } from "../services";
import type { ErrorTable } from "./errorTable";
import { errorTexts, firstError, isHarmless } from "./errorTexts";
import { type Message, openAlert, showEntry } from "./messages";
import { handleError } from "./reactions";
import type { TransactionRun } from "./repair";
import { markReported, runningSaves } from "./runningSaves";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    ErrorHandler: typeof ErrorHandler;
  }
}

declare module "../../runtime/globalEvent" {
  interface GlobalEvents {
    /** A request failed in a way that is not harmless. */
    errorHandler: [];
  }
}

/** Whose failures a handler serves: a model, a collection, a transaction or a screen. */
export interface ErrorSource {
  readonly type?: "model" | "collection" | "transaction";
  errorHandlerConfig?: ErrorTable;
  el?: HTMLElement;
  /** The screen that shows the messages of a source without an element. */
  view?: object;
}

/** The failed request. Its body stays out: it may hold passwords, and this enters reports. */
export interface FailedRequest {
  url?: string;
  method?: string;
  source?: string;
  run?: TransactionRun;
}

/** A failure of the clients has a kind; one that the iOS host reports has only its fields. */
export type FailureResponse = FailureFields & { kind?: FailureKind };

/** Decides what the user is told about a failed request, and what the app does about it. */
export class ErrorHandler {
  source: ErrorSource | undefined;
  /** True: nothing is shown, and nothing is done. */
  ignore = false;
  /** The texts of the last failure. */
  errors: string[] = [];
  resp: FailureResponse = {};
  params: FailedRequest = {};
  #message: Message | undefined;

  constructor(options: { source?: ErrorSource; ignore?: boolean } = {}) {
    this.setOptions(options);
  }

  setOptions(options: { source?: ErrorSource; ignore?: boolean }): void {
    Object.assign(this, options);
  }

  /** The entry point for a failure. Gives the repeated run when it mended a transaction. */
  readonly receive = (
    resp: FailureResponse | undefined,
    source?: ErrorSource,
    params: FailedRequest = {},
  ): Promise<unknown> | undefined => {
    this.source = source ?? this.source;
    this.params = params;
    this.resp = (Array.isArray(resp) ? resp[0] : resp) ?? {};
    this.errors = errorTexts(this.resp);
    // The path of a verification holds its token.
    const path = params.url?.replace(/(\/verifications\/)[^/]+/, "$1xxx");
    console.error("ERRORHANDLER: ERROR:", params.method ?? "", path ?? params.source ?? "", this.errors);
    if (isHarmless(this.resp, params.url)) return undefined;
    globalEvent.emit("errorHandler");
    return this.showError();
  };

  showError(): Promise<unknown> | undefined {
    const { connectivity } = services();
    const isOurDoing = connectivity?.isInterrupted || this.resp.kind === "interrupted";
    const awaitsReadBack = this.resp.kind === "lost" && runningSaves.size > 0;
    const isSilent = isOurDoing || awaitsReadBack || this.ignore || connectivity?.inErrorState;
    if (isSilent || this.errors.length === 0) return undefined;
    this.clear();
    const entry = this.source?.errorHandlerConfig?.[firstError(this.errors) ?? ""];
    if (!entry) return handleError(this);
    if (!entry.ignore) this.#message = showEntry(entry, this);
    if (this.#message) markReported();
    return undefined;
  }

  openError(title: string, message: TemplateResult): void {
    this.clear();
    this.#message = openAlert(title, message, this);
  }

  /** The user has closed the alert. */
  closeError(): void {
    this.#message = undefined;
  }

  /** Takes the message off the screen: a new attempt begins. */
  clear(): void {
    this.#message?.clear();
    this.#message = undefined;
  }
}

export const errorHandler = {
  initialize(app: Application): void {
    useSandbox(app);
    app.sandbox.ErrorHandler = ErrorHandler;
    const ofNativeHost = new ErrorHandler();
    document.addEventListener("handleNativeError", (event) => {
      const { response, action } = event as Event & { response?: FailureResponse; action?: string };
      ofNativeHost.receive(response, undefined, { source: action });
    });
  },
};
