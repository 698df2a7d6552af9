import type { View } from "../../runtime/mvc/view";
import { t } from "../../runtime/text/translate";

/** A tap that is meant to leave a field must not leave the screen. */
export const fieldHasFocus = (): boolean => document.activeElement instanceof HTMLInputElement;

/** Says beside an element of the view, usually its form, that something went wrong that nobody expected. */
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
