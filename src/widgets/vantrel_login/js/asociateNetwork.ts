/*
 * Searches the network the phone is on for a router and picks the page that follows. The main
 * button sends FIND to routerSetup, which runs #find under a waiting text. #find opens nothing
 * itself: it returns a function, and routerSetup calls that once the wait has settled. An
 * unconfigured router leads to setup, one with an owner to a message, and one without to the page
 * that offers to add it.
 */
import { html } from "lit-html";
import { associatedNetworks } from "../../../extensions/models/account";
import { settings } from "../../../runtime/settings";
import { t, text } from "../../../runtime/text/translate";
import { setupMachine } from "../../../shared/machines/setupMachine";
import { numbered, type Step } from "../../../shared/stepLayout";
import { StepPage } from "../../../shared/stepPage";

const steps = [
  text("Power on your router or mesh WiFi system."),
  text("Connect to its Wi-Fi name."),
  text("Tap the button below."),
];

/** Looks for a router at home that no account owns yet. */
export class AsociateNetworkView extends StepPage<"FIND"> {
  override viewName = "asociateNetwork";
  override bypassResumeLogic = true;

  readonly answers = { FIND: () => this.routerSetup() };

  step(): Step<"FIND"> {
    return {
      title: t("Add an existing router or mesh WiFi system"),
      body: numbered(...steps.map((step) => t(step))),
      main: ["FIND", t("Find My Router")],
    };
  }

  async routerSetup(): Promise<void> {
    const { uiInterface } = this.sandbox;
    const texts = { title: t("Looking for your router"), message: t("Please wait...") };
    const nothingFound = () => this.#explain(t("We can't detect your router."));
    // A rejection in #find becomes the same nothingFound function, so next can be called without a
    // check. Failures of refreshIP, checkIfConfigured and checkIfOwned do not get here, as #find
    // turns them into answers.
    const next = await uiInterface.during(texts, () => this.#find()).catch(() => nothingFound);
    next();
  }

  /** Gives what comes next for the router that was found. */
  async #find(): Promise<() => void> {
    const { connectivity, discoveredRouters } = this.sandbox;
    await connectivity.getExistingCredentials();
    // The phone may have joined the router's Wi-Fi a moment ago.
    await discoveredRouters.search({ useCache: false });
    // Only when both calls succeed does the router count as unconfigured. A rejection of either
    // gives false and leads on to the question of ownership.
    const isUnconfigured = await connectivity
      .refreshIP()
      .then(() => connectivity.checkIfConfigured())
      .then(
        () => true,
        () => false,
      );
    if (isUnconfigured) {
      await connectivity.getDeviceInfo();
      return connectivity.isNode() ? () => setupMachine.send("START") : () => this.navigate("vantrel_setup");
    }
    await connectivity.checkForVrexRouter();
    // Without the cloud nothing can join an account.
    await associatedNetworks.fetch({ isQuiet: true });
    // A failed request counts as no owner: owned is then undefined, and the page that offers the
    // router opens.
    const owned = await connectivity.checkIfOwned().catch(() => undefined);
    return owned?.output.isOwnedNetwork
      ? () =>
          this.#explain(
            t(
              "Your router belongs to another account. Log in with that account, or with the router password.",
            ),
          )
      : () => this.navigate("vantrel_login/confirmRouterAssociation");
  }

  #explain(reason: string): void {
    void this.sandbox.dialog.alert({
      title: t("Oops, something went wrong."),
      message: html`
        <p>${reason}</p>
        <p>${t("Want to talk?")} <a href="tel:${settings.supportPhone}">${t("Call us")}</a></p>
      `,
      buttonLabels: { cancel: t("Close") },
    });
  }
}
