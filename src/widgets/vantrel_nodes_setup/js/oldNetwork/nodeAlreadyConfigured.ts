/*
 * Tells the user that the node is already set up and offers to sign in or to add a node to the
 * current network. It opens with the sign-in alone, then asks the phone for its network name and
 * redraws with the second button if there is one. The answers navigate directly.
 */
import { unknownName } from "../../../../extensions/connectivity/phone";
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigate } from "../../../../runtime/navigate";
import { t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { StepPage } from "../../../../shared/stepPage";
import { productVars } from "../product";

type Event = "logIn" | "addNode";

/** Says that a node is set up already, and leads to the sign-in. */
export class NodeAlreadyConfigured extends StepPage<Event> {
  #ssid = "";

  readonly answers = {
    logIn: () => this.#logIn(),
    addNode: () => navigate("vantrel_login/login2", { nthNode: true, loginType: "cloud" }),
  };

  step(): Step<Event> {
    const ssid = this.#ssid;
    return {
      title: t("This node is already set up"),
      picture: productVars("SET_109").imgProduct,
      main: ["logIn", t("Log in")],
      others: [ssid !== "" && ["addNode", t("Add a new node to {ssid}", { ssid })]],
    };
  }

  override beforeRender(): void {
    // Clears the name from an earlier showing, as the phone may have changed networks since.
    this.#ssid = "";
  }

  override async afterOpen(): Promise<void> {
    globalEvent.emit("setupFinished");
    // A failed lookup counts as no name, so the page simply stays without the second button.
    const ssid = await this.sandbox.connectivity.getSSID().catch(() => "");
    // The phone's placeholder for an unknown name is dropped too, or the button would offer to add
    // a node to it.
    this.#ssid = ssid && ssid !== unknownName ? ssid : "";
    this.update();
  }

  #logIn(): void {
    const { connectivity } = this.sandbox;
    // Both parts are needed: stored credentials with a login type but no live login still lead to
    // the sign-in page.
    const isSignedIn = connectivity.getCredentials().loginType && connectivity.loggedIn;
    if (isSignedIn) navigate("vantrel_homescreen", { replace: true });
    else navigate("vantrel_login/login2", { loginType: "cloud", replace: true });
  }
}
