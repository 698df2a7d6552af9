/*
 * Gives an account without a network two ways on, adding an existing router or setting up a new
 * one, and a way to log out. `step` lays out the choices and `answers` holds what each of them
 * does, so a new choice needs its name in `Event`, an entry in `answers` and a place in `step`.
 */
import noHome from "../../../assets/login/no-network.svg?no-inline";
import { t } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { option, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

type Event = "ADD" | "SETUP" | "LOGOUT";

/** The account has no network yet. */
export class NoAssociatedNetworksView extends StepPage<Event> {
  override viewName = "noAssociatedNetworks";
  override bypassResumeLogic = true;

  readonly answers = {
    ADD: () => this.navigate("vantrel_login/asociateNetwork"),
    SETUP: () => setupMachine.send("START"),
    LOGOUT: () => {
      // The logout is not awaited and nothing in this class hides the spinner afterwards, short of
      // the page being opened again.
      this.sandbox.uiInterface.showSpinner();
      this.sandbox.authentication.logout();
    },
  };

  step(): Step<Event> {
    return {
      leave: undefined,
      title: t("You haven't added a router or mesh WiFi system to your account."),
      lines: [[t("Let's fix that."), " ", t("What do you want to do?")]],
      picture: noHome,
      body: [
        option("ADD", t("Add an existing router or mesh WiFi system")),
        option("SETUP", t("Set up a new router or mesh WiFi system")),
      ],
      others: [["LOGOUT", t("Log out")]],
    };
  }

  override afterOpen(): void {
    this.sandbox.uiInterface.hideSpinner();
    this.sandbox.nativeCommunicationsManager.clearWebViewNavigation();
  }

  /** There is nothing to go back to. */
  override backButtonCallback(): void {}
}
