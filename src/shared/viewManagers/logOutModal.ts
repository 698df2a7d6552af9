import { html } from "lit-html";
import { card, closeButton } from "../../extensions/ui/dialogs/template";
import { globalEvent } from "../../runtime/globalEvent";
import type { MachineTransition } from "../../runtime/machine";
import type { Sandbox } from "../../runtime/sandbox";
import { session } from "../../runtime/store";
import { t } from "../../runtime/text/translate";
import type { IceMachineContext, IceMachineEvent } from "../machines/iceMachine/context";

/** The next run of the app opens what the user chose before, such as the sign-in with the router's password. */
export async function askToLogOut(
  { dialog }: Sandbox,
  { context, service }: MachineTransition<IceMachineContext, IceMachineEvent>,
): Promise<void> {
  const agrees = await dialog.alert({
    title: t("Log out"),
    message: t("Are you sure you want to log out?"),
    buttonLabels: { cancel: t("Cancel"), confirm: t("Log out") },
    baseTemplate: (areas) => html`${closeButton()} ${card(areas)}`,
  });
  const { restartPath } = context;
  context.restartPath = undefined;
  if (agrees) {
    session.set("restartPath", restartPath || "/");
    globalEvent.emit("logout");
  } else if (service.currentState === "logout") service.send("BACK");
}
