import { html } from "lit-html";
import picture from "../../../assets/appleHome/home.svg";
import { readState } from "../../../partials/readState";
import { row } from "../../../partials/row";
import { appleHome } from "../../../plugins/apple-home";
import type { EventTable } from "../../../runtime/mvc/gestures";
import { t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";
import { homesUnreadable } from "./linking";
import { messages, reportMessage } from "./messages";

declare module "../../../runtime/sandbox" {
  interface Sandbox {
    /** The Apple Home that the user has just picked. The linking screen takes it once. */
    selectedHome?: string | undefined;
  }
}

export class ChooseHome extends StepPage {
  override viewName = "chooseHome";
  readonly answers = {};
  override events: EventTable = {
    "tap .home": (_, { dataset }) => {
      this.sandbox.selectedHome = dataset["id"];
      this.navigate("vantrel_homekit");
    },
  };
  #homes: readonly string[] = [];
  #hasFailed = false;

  override afterOpen(): void {
    void this.#buildHomeList();
  }

  async #buildHomeList(): Promise<void> {
    try {
      const homes = await this.sandbox.uiInterface.during(
        t("Please wait..."),
        appleHome.getListOfHomeManagerHomes,
      );
      this.#homes = homes ?? [];
      this.#hasFailed = false;
    } catch {
      this.#hasFailed = true;
      reportMessage(messages.appleHome, homesUnreadable);
    }
    this.update();
  }

  step(): Step {
    const rows = this.#homes.map((home) => row({ title: home, id: home, class: "home", arrow: true }));
    return {
      title: t("Which home?"),
      lines: [
        t("You have multiple homes set up in the Apple Home app. Choose one to connect to your router."),
      ],
      picture,
      body: this.#hasFailed
        ? readState(t(messages.appleHome.text), () => this.#buildHomeList())
        : html`<div class="card">${rows}</div>`,
    };
  }
}
