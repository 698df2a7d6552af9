import { html, nothing } from "lit-html";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { helpItem, showContent } from "../../../shared/sharedFunctions/helpItems";

const ruleHelp = (title: string, purpose: string) =>
  helpItem({
    title,
    content: html`
      <p>${purpose}</p>
      <ul class="bullets">
        <li>${t("To add a rule, tap the plus sign, fill in the fields and save.")}</li>
        <li>${t("A rule works only while its switch is on.")}</li>
        <li>${t("To delete rules from the list, tap Edit and remove the ones you no longer need.")}</li>
        <li>${t("You can also open a rule, tap Delete and confirm.")}</li>
      </ul>
    `,
  });

const internetSettings = () =>
  helpItem({
    id: "internetSettingsOption",
    title: t("Internet Settings"),
    content: t(
      "Here you choose how your router connects to your internet provider: the connection type, the maximum transmission unit (MTU) and MAC address cloning. You rarely need to change these, unless your provider asks you to.",
    ),
  });

const portSettings = () =>
  helpItem({
    id: "portSettingsOption",
    title: t("Port Settings"),
    content: html`
      <p>${t("Your router blocks connections that start on the internet. Forwarding and triggering rules let some of them through, for a game console, a camera or a server at home.")}</p>
      ${ruleHelp(t("Single port forwarding"), t("Sends what arrives on one port to one device in your network."))}
      ${ruleHelp(t("Port range forwarding"), t("Sends what arrives on a range of ports to one device in your network."))}
      ${ruleHelp(t("Port range triggering"), t("Opens a range of ports for a device only while it sends on another range."))}
    `,
  });

const macFilters = () =>
  helpItem({
    id: "macFilteringOption",
    title: t("Wi-Fi MAC Filters"),
    content: t(
      "A MAC filter either allows only the listed MAC addresses on your Wi-Fi, or denies them. It does not make your Wi-Fi more secure, because a MAC address is easy to imitate. A strong Wi-Fi password does.",
    ),
  });

const localNetwork = () =>
  helpItem({
    id: "localNetworkSettingsOption",
    title: t("Local Network Settings"),
    content: html`
      <h3>${t("Link Aggregation")}</h3>
      <h4>${t("What do you need?")}</h4>
      <p>${t("Two Ethernet cables and a device that supports link aggregation, such as a storage server or a switch.")}</p>
      <h4>${t("How do I do this?")}</h4>
      <ul class="bullets">
        <li>${t("Connect both cables from the router's aggregation ports to the device.")}</li>
        <li>${t("Turn on link aggregation in that device's own settings too.")}</li>
      </ul>
    `,
  });

/** Explains the advanced settings, with the section of the screen that led here unfolded. */
export class HelpInfo extends PageBaseView<OptionsOf<"vantrel_advanced_settings/helpInfo">> {
  override viewName = "helpInfo";
  override headerText = "Help";
  override restart = true;
  override events = { "tap .itemHeader": (_: Event, header: HTMLElement) => showContent(header) };

  override content() {
    return html`
      <h2 class="sectionTitle">${t("Advanced Settings")}</h2>
      <div class="card">
        ${internetSettings()} ${portSettings()} ${macFilters()}
        ${this.sandbox.connectivity.isNodesRouter ? nothing : localNetwork()}
      </div>
    `;
  }

  override afterOpen(): void {
    const { helpOption = "" } = this.options;
    const unfolded = ["portSettings", "macFiltering"].includes(helpOption) && `${helpOption}Option`;
    for (const item of this.$$<HTMLDetailsElement>("details")) item.open = item.id === unfolded;
  }
}
