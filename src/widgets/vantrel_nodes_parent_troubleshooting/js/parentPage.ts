/*
 * Waits for an offline parent node to answer again, then routes the user by how the wait ended and
 * who is signed in. checkParentNode reads the credentials, hands isOnline to reconnectCheck, and
 * afterwards opens the contact screen, signs in to the network, steps back or opens the network
 * list. The node from the screen options is kept in parent, which supplies the picture, the texts
 * and, where it names one, the network id.
 */
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { associatedNetworks } from "../../../extensions/models/account";
import { getPictureByModelNumber } from "../../../extensions/productConfig/pictures";
import { ProductConfig } from "../../../extensions/productConfig/productConfig";
import { getTemplateVars } from "../../../extensions/productConfig/templateVars";
import { messageOf } from "../../../runtime/failures";
import { globalEvent } from "../../../runtime/globalEvent";
import { t } from "../../../runtime/text/translate";
import { getNodeHardwareVersion, getNodeModelNumber } from "../../../shared/sharedFunctions/nodes";
import { announceNode } from "../../../shared/troubleshooting/nodeHeralds";
import { reconnectCheck } from "../../../shared/troubleshooting/reconnectCheck";
import { WizardPage } from "../../../shared/troubleshooting/wizardPage";
import type { OfflineParent } from "../screens";

const networkPath = "networkAccountAssociation.network";

/** What both screens of the wizard share: the offline parent, and the wait for it. */
export abstract class ParentPage<Event extends string> extends WizardPage<
  Event,
  { additionalData?: OfflineParent }
> {
  override holdsPolling = true;
  /**
   * Starts with an empty device, so the getters below can read its fields before a screen has
   * passed a node.
   */
  protected parent: OfflineParent = { networkDevice: {} };

  override beforeRender(): void {
    const { additionalData } = this.options;
    // The object is replaced as a whole, so path and backButton change together with the device.
    // Options without a device leave all of it untouched.
    if (additionalData?.networkDevice) this.parent = additionalData;
  }

  /** The node tree names no network: it shows the signed-in one. */
  protected get networkId(): string | undefined {
    return this.parent.networkDevice.networkId ?? this.sandbox.connectivity.getCredentials().networkId;
  }

  protected get picture(): string {
    return getPictureByModelNumber(getNodeModelNumber(this.parent.networkDevice));
  }

  protected texts() {
    const { networkDevice } = this.parent;
    const product = new ProductConfig();
    product.init(getNodeModelNumber(networkDevice), getNodeHardwareVersion(networkDevice));
    // A model that this app does not know counts as a single router, which has no texts here.
    if (product.modelType === "router") product.init(getNodeModelNumber());
    return getTemplateVars({ screenId: "PNO_000" }, product);
  }

  protected isOnline(): Promise<boolean> {
    const isLocal = this.sandbox.connectivity.getCredentials().loginType === "local";
    // With a local login the node itself is asked. Every other login type goes by the status that
    // the cloud reports.
    return isLocal ? answersAtHome() : this.#answersThroughCloud();
  }

  /** Waits for the parent to come back, and leads on from there. */
  protected async checkParentNode(title = this.texts().txtWaiting): Promise<void> {
    const { authentication, connectivity } = this.sandbox;
    const { loginType, networkId } = connectivity.getCredentials();
    const isLocal = loginType === "local";
    // An account is signed in before one of its networks is chosen.
    const hasNetwork = Boolean(authentication.loggedIn && (isLocal || networkId));
    const isBack = await reconnectCheck({
      titles: { waiting: title, trying: t("Trying to reconnect...") },
      picture: this.picture,
      isOnline: () => this.isOnline(),
      confirms: hasNetwork,
      signal: this.untilClosed(),
    });
    // The page may have gone while the wait was running. Going on would then navigate or sign in
    // from a screen that the user has left.
    if (!this.isShown) return;
    // The order of the cases counts. A failed wait comes first, then a missing network calls for
    // the sign-in, and only after that does the login type decide. A cloud login with a chosen
    // network ends at the network list, while a local one goes back to path, or to the home screen
    // if none was given.
    if (!isBack)
      this.navigate("vantrel_nodes_parent_troubleshooting/contactISP", { additionalData: this.parent });
    else if (!hasNetwork) await this.#signIn();
    else if (isLocal) this.sandbox.history.back(this.parent.path ?? "vantrel_homescreen");
    else this.navigate("vantrel_login/networkSelect", { replace: true });
  }

  #network() {
    // Gives undefined when the list holds no such network. The cloud check then counts the parent
    // as offline, and the sign-in goes on without a serial number.
    return associatedNetworks.find((network) => network.getAt(`${networkPath}.networkId`) === this.networkId);
  }

  async #answersThroughCloud(): Promise<boolean> {
    // Dropped before the fetch, so that each check works with a new list instead of the one from
    // the check before.
    associatedNetworks.deleteCache();
    await associatedNetworks.fetch({ isQuiet: true });
    const network = this.#network();
    return (
      network !== undefined &&
      (await this.sandbox.connectivity.getRouterStatus(network, true)).status === "online"
    );
  }

  async #signIn(): Promise<void> {
    const { authentication, connectivity, uiInterface } = this.sandbox;
    const { networkId = "" } = this;
    const serialNumber = this.#network()?.getAt(`${networkPath}.routerSerialNumber`) as string | undefined;
    globalEvent.emit("notifications.removePayloadFromStack", networkId);
    try {
      await uiInterface.during(
        { title: t("Getting router settings..."), label: "troubleShootingUtil" },
        async () => {
          // The credentials come first, because the steps after them work with the chosen network.
          // fromCache is cleared before finish runs, and the node is announced only when all of
          // these have succeeded.
          await connectivity.setCredentials({ networkId, serialNumber });
          await connectivity.checkIfBehindRouter();
          authentication.fromCache = false;
          await authentication.finish(true);
        },
      );
      announceNode("heralds:successNodeBackOnline", this.parent.networkDevice.friendlyName ?? "");
    } catch (failure) {
      // The failure ends here: the caller sees a normal return, and the user stays on this page
      // with a message.
      console.warn("the sign-in to the network that is back failed", messageOf(failure));
      uiInterface.hideSpinner();
      this.showFailMsg(t("We couldn't get your router's settings. Please try again."));
    }
  }
}

async function answersAtHome(): Promise<boolean> {
  // What the answer says is ignored, since any reply proves that the node is there. A rejected
  // send rejects this function too, so it never returns false. A cached answer would make a silent
  // node look present.
  await vrex.send("/core/IsAdminPasswordDefault", {}, { noCaching: true, noRetries: true });
  return true;
}
