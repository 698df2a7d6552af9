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
  /** Serial number of the router that the question is about */
  #router: string | undefined;

  readonly answers = {
    ADD: () => this.navigate("vantrel_login/routerAssociation"),
    SKIP: () => this.#skip(),
  };

  override beforeRender(): void {
    const { connectivity, discoveredRouters } = this.sandbox;
    globalEvent.emit("finishStartup");
    this.#router = discoveredRouters.getLocalSerialNumber();
    this.#hasOthers = Boolean(connectivity.getCredentials().networkId);
    this.#takeName(session.get("ssid"));
    if (!this.#ssid) void connectivity.getSSID().then((ssid) => this.#takeName(ssid));
    associatedNetworks
      .fetch()
      .then(() => {
        this.#hasOthers = associatedNetworks.length > 0;
        this.update();
      })
      .catch(() => {});
  }

  override listen(): void {
    this.#followPhone();
    this.listenTo(globalEvent, "networkChange", () => this.#followPhone());
  }

  /** Drawn afresh, it would ask about whichever router is at hand. */
  override onResume(): void {}

  /**
   * A guest who has gone home must not take the router there for the one in question. Who has no other network waits
   * for a router that restarts.
   */
  #followPhone(): void {
    const router = this.sandbox.discoveredRouters.getLocalSerialNumber();
    if (router !== this.#router && (router || this.#hasOthers)) globalEvent.emit("restartApp");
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
    if (this.#hasOthers) this.#skip();
    else this.sandbox.authentication.logout();
  }
}
