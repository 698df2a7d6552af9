import check from "icon:check";
import { html, nothing } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import { unbroken } from "../../../partials/unbroken";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { routerIconOf } from "../../../shared/routerIcons";
import { results } from "../data/stringMap";
import { countOptimizedNodes, type NodeResult } from "./channelUtil";

const wizard = "vantrel_troubleshooting/confirmNotNetwork";

const nodeRow = ({ deviceIcon, deviceName }: NodeResult) => html`
  <li class="row">
    ${icon(routerIconOf(deviceIcon))}
    <span class="text"><bdi class="title">${deviceName}</bdi></span>
    <span class="dot"></span>
  </li>
`;

/** Tells which nodes the channel finder has changed. */
export class ChannelOptimizerResult extends PageBaseView<
  OptionsOf<"vantrel_wireless/channelOptimizerResult">
> {
  override viewName = "channelOptimizerResult";
  override headerText = "Channel Finder";
  override restart = true;

  override events = {
    "tap .done": () => this.#done(),
    "tap .details": () =>
      this.navigate("vantrel_wireless/channelDetails", { selectedChannels: this.options.selectedChannels }),
  };

  override content() {
    const { selectedChannels } = this.options;
    const count = countOptimizedNodes(selectedChannels);
    const { text, subText } = [results.sameResult, results.oneResult][count] ?? results.overOneResult;
    return html`
      <div class="disc large">${icon(check)}</div>
      <h2 class="claim">${unbroken(t(text))}</h2>
      ${
        count > 0
          ? html`
            <h3 class="sectionTitle">${t(subText)}</h3>
            <ul class="card">${selectedChannels.filter(({ isOptimized }) => isOptimized).map(nodeRow)}</ul>
          `
          : nothing
      }
    `;
  }

  override footer() {
    return html`
      <footer>
        <button class="button primary done">${t("Done")}</button>
        <button class="button plain details">${t("Technical details")}</button>
      </footer>
    `;
  }

  override backButtonCallback(): void {
    this.sandbox.history.back(this.options.isTroubleshooting ? wizard : undefined);
  }

  #done(): void {
    if (this.options.isTroubleshooting) this.backButtonCallback();
    else
      this.sandbox.history.back("vantrel_wireless/advancedSettings", { backButtonPath: "vantrel_wireless" });
  }
}
