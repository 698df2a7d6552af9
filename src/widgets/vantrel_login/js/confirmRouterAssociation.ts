import { html } from "lit-html";
import newNetwork from "../../../assets/login/new-network.svg?no-inline";
import { unknownName } from "../../../extensions/connectivity/phone";
import { associatedNetworks } from "../../../extensions/models/account";
import { globalEvent } from "../../../runtime/globalEvent";
import { session } from "../../../runtime/store";
import { markup, t } from "../../../runtime/text/translate";
import type { Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

type Event = "ADD" | "SKIP";

/** The router at home belongs to nobody: it can join the account. */
export class ConfirmRouterAssociationView extends StepPage<Event> {
  override viewName = "confirmRouterAssociation";
  override restart = false;
  /** Who has no other network can only take this one. */
  #hasOthers = false;
  #ssid = "";

  readonly answers = {
    ADD: () => this.navigate("vantrel_login/routerAssociation"),
    SKIP: () => this.#skip(),
  };

  override beforeRender(): void {
    globalEvent.emit("finishStartup");
    this.#takeName(session.get("ssid"));
    if (!this.#ssid) void this.sandbox.connectivity.getSSID().then((ssid) => this.#takeName(ssid));
    associatedNetworks
      .fetch()
      .then(() => {
        this.#hasOthers = associatedNetworks.length > 0;
        this.update();
      })
      .catch(() => {});
  }

  step(): Step<Event> {
    return {
      title: t("We found a new network"),
      lines: [
        this.#ssid
          ? markup("Add {ssid} to your account?", { ssid: html`<bdi>${this.#ssid}</bdi>` })
          : t("Add this network to your account?"),
      ],
      picture: newNetwork,
      main: ["ADD", t("Add to account")],
      others: [this.#hasOthers && ["SKIP", t("Don't add")]],
    };
  }

  /** Some phones keep it to themselves. */
  #takeName(ssid: string | null | undefined): void {
    this.#ssid = ssid && ssid !== unknownName ? ssid : "";
    this.update();
  }

  #skip(): void {
    const { authentication } = this.sandbox;
    authentication.skipAssociate(true);
    void authentication.auto("cloud");
  }

  override backButtonCallback(): void {
    this.sandbox.authentication.logout();
  }
}
