import warning from "icon:warning";
import { html } from "lit-html";
import { dfs } from "../../../extensions/models/wireless";
import type { DialogOptions } from "../../../extensions/ui/dialogs/dialog";
import { withLink } from "../../../partials/withLink";
import { settings } from "../../../runtime/settings";
import { markupText, t } from "../../../runtime/text/translate";
import { linkToExternalWebsite } from "../../../shared/sharedFunctions/webPages";
import { FeatureSwitch } from "./featureSwitch";

const restartNotice = () => html`
  <p>${t("Your Wi-Fi will restart if you change this setting. Devices will reconnect in a few minutes when Wi-Fi is ready again.")}</p>
  <p>${t("Do you want to continue?")}</p>
`;

const openArticle = () =>
  linkToExternalWebsite(`${settings.website}/support-article?articleNum=${settings.dfsArticle}`);

const information = (): DialogOptions => ({
  dialogIcon: warning,
  title: t("Important Information About DFS"),
  classes: { main: "vantrel_wireless dfsInformation" },
  message: html`
    <h3>${t("Node Support")}</h3>
    <p>
      ${withLink(markupText("Do not turn on DFS unless all your nodes <span>support it</span>. This feature makes changes to your Wi-Fi that will cause connectivity problems for unsupported nodes."), openArticle)}
    </p>
    <h3>${t("Device Support")}</h3>
    <p>${t("Some devices cannot use DFS channels and will be limited to the router's 2.4 GHz band when the router is on a DFS channel.")}</p>
    <h3>${t("Wi-Fi Restart")}</h3>
    ${restartNotice()}
  `,
});

/** Whether the router may use the 5 GHz channels that it shares with radars. */
export class DfsPage extends FeatureSwitch<typeof dfs> {
  override viewName = "dfs";
  override headerText = "DFS";
  override model = this.draftOf(dfs);

  protected get isOn(): boolean {
    return this.model.get("isDFSEnabled");
  }

  protected question(): DialogOptions {
    return this.isOn
      ? { title: t("Dynamic Frequency Selection (DFS)"), message: restartNotice() }
      : information();
  }

  protected saveSwitch(isOn: boolean): Promise<boolean> {
    return this.saveValue("isDFSEnabled", isOn);
  }

  override content() {
    return html`
      ${this.switchRow(t("Dynamic Frequency Selection (DFS)"))}
      <p class="explanation">
        ${t("If this feature is on, your router may use 5GHz channels that are shared with radar systems. When a radar is detected on your operating channel, the router will search for an unoccupied DFS channel. During this time, you may lose Wi-Fi connectivity. This is more likely to happen if you live within 20 miles (35 kms) of an airport. Another limitation is that some devices do not support DFS channels and can only use your 2.4GHz network when the router is using a DFS channel.")}
      </p>
    `;
  }
}
