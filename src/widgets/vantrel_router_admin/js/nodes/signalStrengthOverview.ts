/*
 * Draws a fixed help page that sorts the signal between nodes into bands of dBm, strongest first,
 * each with its own icon. It reads no model and judges no measured value: the figures are plain
 * text in the template. For whole numbers the bands join without a gap, so -60 still counts as
 * good and -61 is already fair. A change to one limit therefore needs the matching change in the
 * neighbouring row.
 */
import weak from "icon:network_wifi_1_bar";
import fair from "icon:network_wifi_2_bar";
import good from "icon:network_wifi_3_bar";
import ethernet from "icon:settings_ethernet";
import excellent from "icon:signal_wifi_4_bar";
import { html } from "lit-html";
import { helpLink } from "../../../../extensions/ui/help";
import { PageBaseView } from "../../../../extensions/views/pageBaseView";
import { row } from "../../../../partials/row";
import { settings } from "../../../../runtime/settings";
import { t } from "../../../../runtime/text/translate";
import { getUrlForKbByArticle, linkToExternalWebsite } from "../../../../shared/sharedFunctions/webPages";

/**
 * Forces left-to-right order, because in a right-to-left language the minus signs and the two
 * numbers could change places. The lowest band goes through the translation instead, as its text
 * contains words.
 */
const range = (figures: string) => html`<span dir="ltr">${figures}</span>`;

/** Explains the signal figures of a node. */
export class SignalStrengthOverview extends PageBaseView {
  override viewName = "signalStrengthOverview";
  override headerText = "Signal Strength";

  override goToHelp(): void {
    linkToExternalWebsite(getUrlForKbByArticle(settings.signalStrengthArticle));
  }

  override content() {
    return html`
      <p class="explanation">${t("Signal strength is how well your node hears the signal from another node.")}</p>
      <h2 class="sectionTitle">RSSI (dBm)</h2>
      <div class="card">
        ${row({ drawing: excellent, title: t("Excellent"), value: range("0 to -50") })}
        ${row({ drawing: good, title: t("Good"), value: range("-51 to -60") })}
        ${row({
          drawing: fair,
          title: t("Fair"),
          value: range("-61 to -70"),
          subtitle: t(
            "Some people experience WiFi interruption at this range. Your home's internet speed or type of activity you're doing may contribute to the WiFi quality.",
          ),
        })}
        ${row({
          drawing: weak,
          title: t("Poor"),
          value: t("-71 and lower"),
          subtitle: t("Your node has signal, but WiFi may not be stable. Move it closer to another node."),
        })}
        ${row({ drawing: ethernet, title: t("Wired device") })}
      </div>
      <p class="explanation">${t("Signal strength updates every 10 minutes")}</p>
      ${helpLink(t("Signal strength tips"))}
    `;
  }
}
