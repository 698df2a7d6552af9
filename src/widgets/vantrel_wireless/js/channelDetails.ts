import arrowForward from "icon:arrow_forward";
import { html, nothing } from "lit-html";
import { lookupChannelDataByChannel } from "../../../corvex-lib/corvex-util/channels";
import type { Band } from "../../../corvex-lib/corvex-vrex/actions/wirelessap";
import { dfs } from "../../../extensions/models/wireless";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { icon } from "../../../partials/icon";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { routerIconOf } from "../../../shared/routerIcons";
import type { NodeResult } from "./channelUtil";

const marked = (channel: number, band: Band): string =>
  lookupChannelDataByChannel(channel, band).dfs ? `${channel} ${t("(DFS)")}` : String(channel);

const radioLine = ({ band, channel, optimizedChannel }: NodeResult["channels"][number]) => html`
  <tr>
    <th scope="row"><bdi>${band}</bdi></th>
    <td>
      ${t("Channel")} ${marked(channel, band)}
      ${
        optimizedChannel === undefined
          ? nothing
          : html`<strong>${icon(arrowForward, { label: t("changed to"), directed: true })} ${marked(optimizedChannel, band)}</strong>`
      }
    </td>
  </tr>
`;

const nodeRow = ({ deviceIcon, deviceName, channels }: NodeResult) => html`
  <li class="row">
    ${icon(routerIconOf(deviceIcon))}
    <div class="text"><bdi class="title">${deviceName}</bdi><table>${channels.map(radioLine)}</table></div>
  </li>
`;

/** The channels of every node, before and after the channel finder. */
export class ChannelDetails extends PageBaseView<OptionsOf<"vantrel_wireless/channelDetails">> {
  override viewName = "channelDetails";
  override headerText = "Channel Details";
  override restart = true;

  override content() {
    const { selectedChannels } = this.options;
    return html`
      ${selectedChannels.length > 0 ? html`<ul class="card">${selectedChannels.map(nodeRow)}</ul>` : nothing}
      ${dfs.get("isDFSSupported") ? html`<p class="explanation">${t("DFS = Dynamic Frequency Selection")}</p>` : nothing}
    `;
  }
}
