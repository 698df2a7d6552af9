/*
 * Puts a failure before the user, either as text beside elements of a screen or as an alert. The
 * handler calls showEntry when the source has an entry for the failure, and openAlert is also
 * reached directly through the handler's openError. Both paths give back a Message, which the
 * handler keeps so that it can take the text away when a new attempt begins. Undefined means that
 * nothing was shown.
 */
import { html, nothing, render, type TemplateResult } from "lit-html";
import { errorCodeOf } from "../../corvex-lib/errorstring-mappings";
import { navigate } from "../../runtime/navigate";
import { getActiveView } from "../../runtime/screens";
import { markup, t } from "../../runtime/text/translate";
import { services } from "../services";
import type { ErrorHandler, ErrorSource } from "./errorHandler";
import type { ErrorEntry } from "./errorTable";
import { firstError, isWrite } from "./errorTexts";

/** A message on the screen. */
export interface Message {
  clear(): void;
}

/** What the handler needs of a screen. */
interface Target {
  el: HTMLElement;
  /** Wires up what can be tapped in the message. */
  onError?(): void;
}

const signInScreen = "vantrel_login/nodesLogin";

/** Shows what the source itself says about a failure. */
export function showEntry(entry: ErrorEntry, handler: ErrorHandler): Message | undefined {
  services().mintReport?.logEvent(`ErrorHandler: View:${JSON.stringify(handler.errors)}`);
  // Comes before targetOf, which looks up the active view for models and collections.
  if (!getActiveView()) navigate(signInScreen);
  const target = targetOf(handler.source);
  if (!target || !entry.message) return undefined;
  const text = markup(entry.message, entry.replacements);
  const message = entry.element
    ? showBeside(target.el, entry, text)
    : openAlert(t("An error has occurred."), text, handler);
  target.onError?.();
  services().uiInterface?.hideSpinner();
  target.el.querySelector("section.content")?.scrollTo?.(0, 0);
  return message;
}

/** Models speak through the screen that is shown, screens for themselves. */
function targetOf(source: ErrorSource | undefined): Target | undefined {
  const isModel = source?.type === "model" || source?.type === "collection";
  // A model or collection uses the active view even if it has an element of its own. Any other
  // source, a transaction included, is its own target if it has an element, and otherwise its view
  // is.
  const target = (isModel ? getActiveView()?.view : source?.el ? source : source?.view) as Target | undefined;
  return target?.el && target;
}

function showBeside(
  screen: HTMLElement,
  { element = "", attach = "before" }: ErrorEntry,
  text: TemplateResult,
) {
  // Every match gets its own copy, so two matching forms show the text twice. With no match the
  // list is empty and clear() removes nothing.
  const added = [...screen.querySelectorAll(element)].map((neighbour) => {
    const message = document.createElement("div");
    message.className = "errorHandlerMessage";
    message.setAttribute("role", "alert");
    render(text, message);
    // The value of attach is the name of the DOM method that is called: "after" runs
    // neighbour.after(message).
    neighbour[attach](message);
    return message;
  });
  return {
    clear: () => {
      for (const message of added) message.remove();
    },
  };
}

/** An alert with everything that helps the user, and whoever the user asks for help. */
export function openAlert(
  title: string,
  message: TemplateResult,
  handler: ErrorHandler,
): Message | undefined {
  const { errors, params, resp } = handler;
  // Skips members that went well: for ["OK", "ErrorX"] the code is looked up for "ErrorX".
  const code = errorCodeOf(firstError(errors) ?? "");
  const { dialog, sendFeedback } = services();
  if (!dialog) return undefined;
  const alert = new dialog.Alert({
    title,
    message: html`${message}
      ${isWrite(params.method) ? html`<br /><br />${t("Your data has not been saved. Please try again.")}` : nothing}
      ${window.DEBUG ? html`<br /><br />DEBUG MODE: response=${JSON.stringify(resp)}` : nothing}
      <br /><br /><button type="button" class="errorFeedBack link">${t("Send Feedback")}</button>
      ${code ? html`<div class="errorCode">${t("Error {errorCode}", { errorCode: code })}</div>` : nothing}`,
    buttonLabels: { cancel: t("OK") },
    // Only makes the handler forget the message, so that a later clear() does not act on an alert
    // already closed.
    cancelCallback: () => handler.closeError(),
    customEvents: [{ el: ".errorFeedBack", cb: () => sendFeedback?.openEmailForFeedback() }],
    classes: { main: "errorUnexpected" },
  });
  return alert.open();
}
