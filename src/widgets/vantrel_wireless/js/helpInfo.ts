import { html } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { helpItem, showContent } from "../../../shared/sharedFunctions/helpItems";

const item = (title: string, ...paragraphs: string[]) =>
  helpItem({ title, content: paragraphs.map((paragraph) => html`<p>${paragraph}</p>`) });

const securityType = () =>
  item(
    t("Security type"),
    t(
      "The security type decides how your Wi-Fi is encrypted. Keep the default unless one of your devices cannot connect with it.",
    ),
  );

const wifiMode = () =>
  helpItem({
    title: t("Wi-Fi mode"),
    content: html`
      <p>${t("The Wi-Fi mode decides which Wi-Fi standards devices may use to connect. Mixed is the default because it lets old and new devices join.")}</p>
      <p>${t("Modes:")}</p>
      <ul class="bullets">
        <li>${t("Mixed (default)")}</li>
        <li>${t("802.11g Only (2.4 GHz only)")}</li>
        <li>${t("802.11n Only")}</li>
        <li>${t("802.11ac Only (5 GHz only)")}</li>
      </ul>
    `,
  });

const radioItems = () => [
  item(
    t("Channel width"),
    t(
      "A wider channel is faster, but picks up more interference. Keep Auto, and your router uses the best width for each device.",
    ),
  ),
  item(
    t("Channel"),
    t("Keep the channel on Auto, and your router picks the one with the least interference."),
  ),
  item(
    t("Broadcast SSID"),
    t(
      "Broadcasting your Wi-Fi name lets devices find your network. Hiding it does not increase security, and disables WPS.",
    ),
  ),
  item(
    t("Turn Wi-Fi On/Off"),
    t("Turning Wi-Fi off helps when you only use cables, or when another access point provides your Wi-Fi."),
  ),
];

const wpsSteps = () =>
  helpItem({
    title: t("Connect a device with WPS"),
    content: html`
      <ol class="numbered">
        <li>${t("In Wi-Fi Settings, tap Connect a Device With WPS.")}</li>
        <li>${t("Tap Connect.")}</li>
        <li>${t("Within two minutes, push the WPS button on your device.")}</li>
      </ol>
    `,
  });

const channelFinder = () =>
  item(
    t("Channel Finder"),
    t("Channel Finder checks the channels around every node. Your Wi-Fi is off while it works."),
    t("Channels are changed only when it finds better ones."),
  );

/** Explains the Wi-Fi settings of a mesh or of a single router. */
export class HelpInfo extends PageBaseView<OptionsOf<"vantrel_wireless/helpInfo">> {
  override viewName = "helpInfo";
  override headerText = "Help";
  override restart = true;
  override events = { "tap .itemHeader": (_: Event, header: HTMLElement) => showContent(header) };

  override content() {
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    const advanced = [securityType(), wifiMode(), isMesh ? channelFinder() : radioItems()];
    return html`
      <div class="card padded prose">
        <h2>${t("Wi-Fi Settings")}</h2>
        <p>
          ${
            isMesh
              ? t("Manage the name and password of your Wi-Fi. Changes apply to all your nodes.")
              : t("Manage the name and password of each of your router's Wi-Fi networks.")
          }
        </p>
      </div>
      <div class="card">
        ${[helpItem({ title: t("Advanced Settings"), content: advanced }), ...(isMesh ? [] : [wpsSteps()])]}
      </div>
    `;
  }

  override afterRender(): void {
    const isAsked =
      this.options.helpOption === "advancedSettings" && !this.sandbox.connectivity.isNodesRouter;
    this.$(".helpItem")?.toggleAttribute("open", isAsked);
  }
}
