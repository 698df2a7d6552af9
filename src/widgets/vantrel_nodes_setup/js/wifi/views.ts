import { html } from "lit-html";
import configuring from "../../../../assets/setup/configuring.svg?no-inline";
import wifiCreated from "../../../../assets/setup/wifi-created.svg?no-inline";
import { markup, t } from "../../../../runtime/text/translate";
import type { Step } from "../../../../shared/stepLayout";
import { productVars } from "../product";
import { withScreenDriven } from "../screenDriven/load";
import { plain, type SetupPage, view } from "../setupPage";
import { WaitingPage } from "../waitingPage";
import { ConnectToNewWifi } from "./connectToNewWifi";
import { RouterPassword } from "./routerPassword";
import { TmpWifiSetup } from "./tmpWifiSetup";
import { newWifiName } from "./wifiName";
import { WifiSettings } from "./wifiSettings";

class NewNodeConnect extends WaitingPage {
  step(): Step {
    return {
      title: productVars("SET_600").txtHeader,
      picture: configuring,
      progress: t("This could take up to a minute"),
    };
  }

  /** A resumed screen-driven setup opens the screen without a machine, while its child is joining. */
  override afterOpen(): void {
    super.afterOpen();
    const { sandbox } = this;
    const signal = this.untilClosed();
    const seconds = sandbox.tempVars?.timer?.getRemaining() ?? 0;
    withScreenDriven(this, ({ followChild }) => void followChild(sandbox, seconds * 1000, signal));
  }
}

/** The note keeps its room on both screens, so that the picture stands in the same place. */
const created = ({ context }: SetupPage, isWaiting: boolean): Step => ({
  title: markup("<i>{wifiName}</i> created", { wifiName: newWifiName(context) }),
  picture: wifiCreated,
  note: html`
    <p class="waiting" role="status">
      ${isWaiting ? html`<span class="spinner spinnerInline"></span> ${t("Please wait...")}` : ""}
    </p>
  `,
});

/** The new Wi-Fi, the router's password, and the phone's way onto a node's network */
export const wifiViews = {
  wifiSettings: view(WifiSettings),
  routerPassword: view(RouterPassword),
  tmpWifiSetup: view(TmpWifiSetup),
  connectToNewWifi: view(ConnectToNewWifi, "SET_321"),
  newNodeConnect: view(NewNodeConnect, "SET_600"),
  wifiCreated: plain((page) => created(page, false)),
  wifiCreatedWait: plain((page) => created(page, true)),
};
