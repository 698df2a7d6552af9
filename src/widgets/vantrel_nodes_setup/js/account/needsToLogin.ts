import { navigate } from "../../../../runtime/navigate";
import { markup, t } from "../../../../runtime/text/translate";
import type { SetupEvent } from "../../../../shared/machines/setup/events";
import { numbered, type Step } from "../../../../shared/stepLayout";
import { SetupPage } from "../setupPage";

/** The sign-in is on its way by the time that setup ends. */
const leavePause = 500;

/** For somebody who is behind a mesh and not signed in: a further node is added from the menu. */
export class NeedsToLogin extends SetupPage {
  step(): Step<SetupEvent> {
    return {
      leave: "back",
      title: t("Log in to expand your network"),
      body: numbered(
        t("Log in to the account you used to set up your mesh Wi-Fi system"),
        markup("Add a node by tapping <b>Set Up a New Product</b> in the main menu"),
      ),
      main: ["HOME", t("Go to login")],
      others: [["DISCONNECTCONFIGURED", t("Set up a new Wi-Fi network")]],
    };
  }

  override afterOpen(): void {
    this.sandbox.nativeCommunicationsManager.clearHeldSpinner();
  }

  override send(event: SetupEvent): void {
    if (event !== "HOME") {
      super.send(event);
      return;
    }
    navigate("vantrel_login/login2", { loginType: "cloud" });
    setTimeout(() => super.send(event), leavePause);
  }
}
