import modemUnplug from "../../../assets/setup/modem-unplug.svg";
import restart from "../../../assets/setup/restart.svg";
import { CustomMenu, hamburger } from "../../../extensions/ui/menu/customMenu";
import { create } from "../../../runtime/create";
import { globalEvent } from "../../../runtime/globalEvent";
import { delegate } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { ParentPage } from "./parentPage";

type Event = "YES" | "NO" | "CHECKMODEM" | "CHECKNODE";
type StepName = "question" | "restartModem" | "restartNode";

/** Asks about the parent's light, then has the user restart the modem or the node. */
export class ParentOffline extends ParentPage<Event> {
  override viewName = "parentOffline";
  #currentStep: StepName = "question";

  readonly answers = {
    YES: () => this.#show("restartModem"),
    NO: () => this.#show("restartNode"),
    CHECKMODEM: () => this.checkParentNode(t("Waiting for modem")),
    CHECKNODE: () => this.checkParentNode(),
  };

  override beforeRender(): void {
    super.beforeRender();
    this.#currentStep = "question";
    this.slideUp();
    globalEvent.emit("menu:off");
  }

  override afterOpen(): void {
    const { networkDevice, backButton } = this.parent;
    if (networkDevice.friendlyName === undefined && !networkDevice.networkId) this.leaveForDashboard();
    else if (!backButton) this.#addCustomMenu();
  }

  override setBackButton(): void {
    super.setBackButton(() => void this.#back());
  }

  step(): Step<Event> {
    const texts = this.texts();
    const done = t("I've Done This");
    if (this.#currentStep === "restartModem") {
      return {
        title: texts.txtRestartModem,
        lines: [texts.txtRestartModemBody],
        picture: modemUnplug,
        main: ["CHECKMODEM", done],
      };
    }
    if (this.#currentStep === "restartNode") {
      return {
        title: texts.txtRestart,
        lines: [texts.txtRestartBody],
        picture: restart,
        main: ["CHECKNODE", done],
      };
    }
    const { networkDevice, backButton } = this.parent;
    return {
      headerStart: backButton ? undefined : hamburger(),
      title: t("{friendlyName} is offline", { friendlyName: networkDevice.friendlyName ?? t("Your Router") }),
      lines: [texts.txtBody],
      picture: `${this.picture}#redLight`,
      main: ["YES", t("Yes")],
      others: [["NO", t("No")]],
    };
  }

  #show(step: StepName): void {
    this.#currentStep = step;
    this.update();
  }

  #addCustomMenu(): void {
    const menu = create(CustomMenu, {
      sandbox: this.sandbox,
      frame: document.getElementById("startWidget"),
      page: this.el,
      customMenuData: {
        routerName: this.parent.networkDevice.friendlyName ?? t("Your Router"),
        networkId: this.networkId,
      },
    });
    this.whenClosed(delegate(this.el, { "tap .menu--hamburger": () => menu.triggerToggleMenu() }));
    this.whenClosed(() => menu.remove());
  }

  async #back(): Promise<void> {
    if (this.#currentStep !== "question") return this.#show("question");
    const { connectivity, history, uiInterface } = this.sandbox;
    globalEvent.emit("menu:on");
    if (this.parent.path) return history.back(this.parent.path);
    if (connectivity.getCredentials().networkId === this.networkId)
      globalEvent.emit("uiInterruptionFinished");
    // The search takes long at home, where the offline router does not answer.
    await uiInterface.during(t("Finding your networks..."), () => connectivity.refreshIP()).catch(() => {});
    if (this.isShown) history.back("vantrel_login/networkSelectPage");
  }
}
