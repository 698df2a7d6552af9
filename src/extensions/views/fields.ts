import type { View } from "../../runtime/mvc/view";
import { t } from "../../runtime/text/translate";

/** While a field has the focus, a tap elsewhere only blurs it and must not navigate. */
export const fieldHasFocus = (): boolean => document.activeElement instanceof HTMLInputElement;

/** Shows the message for an unexpected error beside an element of the view, usually its form. */
export function showUnexpectedErrorMessage(
  view: View | undefined,
  selector = ".form",
  placement: InsertPosition = "beforebegin",
): void {
  view?.$(".unexpectedError")?.remove();
  const message = document.createElement("p");
  message.className = "errorMsg unexpectedError";
  message.setAttribute("role", "alert");
  message.textContent = t("Sorry. We have encountered an unexpected error.");
  view?.$(selector)?.insertAdjacentElement(placement, message);
}
