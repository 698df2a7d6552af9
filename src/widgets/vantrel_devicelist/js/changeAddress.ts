import type { UiInterface } from "../../../extensions/uiInterface";
import { t, text } from "../../../runtime/text/translate";

export const reserving = { title: text("Reserving"), done: text("Reserved") };
export const releasing = { title: text("Removing"), done: text("Removed") };

/**
 * Waits for the router, which is away for a while when its addresses change. True when it did what was asked; the
 * device tells the user of a failure itself.
 */
export async function changeAddress(
  uiInterface: UiInterface,
  { title, done }: typeof reserving,
  action: () => Promise<unknown>,
): Promise<boolean> {
  uiInterface.showSpinner(t(title), { message: t("This could take up to a minute") });
  // Else it would go when the router is back, and nobody would see the end.
  uiInterface.holdSpinner = true;
  const isDone = await action().then(
    () => true,
    () => false,
  );
  uiInterface.holdSpinner = false;
  if (isDone) uiInterface.finishSpinner(t(done), { message: "", autoClose: 5000 });
  else uiInterface.hideSpinner();
  return isDone;
}
