/*
 * Lets the user choose between an automatic and a fixed IPv4 address for the tunnel, and shows the
 * address fields for the fixed one. Choices go straight into the draft it was given. The number of
 * DNS fields follows the servers already set and grows by one with each tap on the add button,
 * which disappears when all are shown.
 */
import { html, nothing } from "lit-html";
import { dnsServers } from "../../../extensions/models/dnsMode";
import type { WanSettingsModel } from "../../../extensions/models/WANSettingsModel";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { choice } from "../../../partials/choice";
import { t } from "../../../runtime/text/translate";
import { selectOne } from "./typeLists";

const group = "tpSettings.staticSettings";

/** The address from which a PPTP connection is dialled */
export class PptpAddress extends SettingsPage<WanSettingsModel> {
  override viewName = "pptpIPView";
  override headerText = "IP Address";
  override editOnly = true;
  #dnsFields = 1;

  override events = {
    "tap .addDns": () => {
      this.#dnsFields++;
      this.update();
    },
  };

  /** A server that is set is shown: the save would write it unseen. */
  override beforeRender(): void {
    // With only the second server set, the last index is 1 and two fields appear, the first one
    // empty. With none set, -1 + 1 gives 0, and the maximum keeps one field.
    this.#dnsFields = Math.max(
      1,
      dnsServers.findLastIndex((server) => this.model.get(`${group}.${server}`)) + 1,
    );
  }

  override content() {
    const isStatic = this.model.get("tpSettings.useStaticSettings") === true;
    const option = (title: string, value: boolean) =>
      choice({
        title,
        isSelected: isStatic === value,
        // Only the flag changes here. Addresses typed before stay in the draft when the user
        // switches to automatic.
        select: () => this.model.set("tpSettings.useStaticSettings", value),
      });
    return html`
      ${selectOne()}
      <div class="card">
        ${option(t("Obtain an IPv4 automatically (DHCP)"), false)} ${option(t("Specify an IPv4 address"), true)}
      </div>
      ${isStatic ? this.#fields() : nothing}
    `;
  }

  #fields() {
    const names = ["ipAddress", "subnetMask", "gateway", ...dnsServers.slice(0, this.#dnsFields)] as const;
    return html`
      <div class="card">${this.form.build(names.map((name) => `${group}.${name}` as const))}</div>
      ${this.#dnsFields < dnsServers.length ? html`<button class="button plain addDns">${t("Add DNS")}</button>` : nothing}
    `;
  }
}
