/*
 * Shows the LAN settings as a form over a draft of the shared model, and saves them to the router.
 * Each key typed in an address or in the number of users recalculates the DHCP range in the draft,
 * from which the page is drawn. A save passes the confirmations, is sent under one spinner, and
 * ends with a search for the router, whose address may have moved. The safe browsing machine gets
 * the model after a read and after a successful save, so that it knows the DNS servers in force.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { getMaxUsersForDHCPRange } from "../../../corvex-lib/corvex-util/lan";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { dnsModes, dnsServers, filterOf } from "../../../extensions/models/dnsMode";
import { type LanSettingsModel, lanSettingsModel } from "../../../extensions/models/lanSettingsModel";
import { linkAggregationModel } from "../../../extensions/models/routerAdminModel";
import { findRouter } from "../../../extensions/saving/findRouter";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { saveSpinners } from "../../../extensions/saving/saveSpinners";
import { SettingsPage } from "../../../extensions/views/settingsPage";
import { row } from "../../../partials/row";
import { t, text } from "../../../runtime/text/translate";
import { isOffered, safeBrowsingMachine } from "../../../shared/machines/safeBrowsingMachine";
import { confirmWifiRestart } from "../../../shared/wifiSave/confirmRestart";
import { followRouterAddress, preventDeleteValues, startPath, updateRange } from "./addressRange";
import { aggregatedPorts } from "./linkAggregation";

const dnsPaths = dnsServers.map((server) => `dhcpSettings.${server}` as const);
/**
 * A function, so that the support is asked for at each use and not once when the module loads.
 */
const hasLinkAggregation = () => vrex.isServiceSupported("/linkaggregation/LinkAggregation");

/** The router's address, its DHCP server and the DNS servers, in one form. */
export class LocalNetwork extends SettingsPage<LanSettingsModel> {
  override viewName = "localNetworkSettingsIndex";
  override headerText = "Local Network Settings";
  override confirmationMessage = text("Settings successfully saved");
  override model = this.draftOf(lanSettingsModel);
  override editOnly = true;
  override holdsPolling = true;
  /**
   * Ties a refusal by the router to the field it is about. The number in the error's name is the
   * position in `dnsServers` plus one, so the order of that list matters: `ErrorInvalidDNSServer2`
   * marks the second path.
   */
  protected override refusals = {
    ...Object.fromEntries(
      dnsPaths.map((path, index) => [
        `ErrorInvalidDNSServer${index + 1}`,
        { paths: [path], message: text("Invalid DNS") },
      ]),
    ),
    ErrorReservationsOverlap: {
      paths: ["ipAddress"],
      message: text("A reservation already exists for a device with this IP or MAC address."),
    },
  };

  override events = { "change .dhcpServer input": () => this.#toggleServer() };

  // The range follows each key: on iOS a tap on Save does not end the edit of a field.
  readonly #fieldEvents = {
    ipAddress: { input: () => followRouterAddress(this.model) },
    subnetMask: { input: () => this.#keepHead("subnetMask") },
    [startPath]: { input: () => this.#keepHead(startPath) },
    "dhcpSettings.maxUsers": { input: () => updateRange(this.model) },
  };

  override beforeRender(): void {
    this.form.setEvents(this.#fieldEvents);
  }

  override listen(): void {
    // The link aggregation is fetched without being awaited, so its row has to be drawn again when
    // the answer comes.
    this.listenTo(linkAggregationModel, "sync", () => this.update());
  }

  protected override async read(): Promise<void> {
    if (hasLinkAggregation()) void linkAggregationModel.fetch();
    // Unsaved edits outlive a new read, for instance on the return from an inner screen. Only a
    // model that was never read is fetched in spite of them.
    if (this.hasEdits && lanSettingsModel.isRead) return;
    lanSettingsModel.deleteCache();
    await super.read();
    // The page may have been closed while the read was under way.
    if (this.isOpen) safeBrowsingMachine.send("UPDATE", this.model);
  }

  override content() {
    const { isDHCPEnabled } = this.model.attributes;
    // The browser flips the checkbox by itself on a tap. `live` compares with the real state of
    // the element, not with the last value rendered, so the switch cannot drift away from the
    // model.
    const control = html`<input class="switch" type="checkbox" role="switch" .checked=${live(isDHCPEnabled)} />`;
    // A mesh router gets a heading without a switch, so its DHCP server cannot be turned off here.
    // With the server off, the disabled fieldset locks the DHCP and DNS inputs together.
    return html`
      <h2 class="sectionTitle">${t("Router Details")}</h2>
      <div class="card">${this.form.build(["ipAddress", "subnetMask"])}</div>
      ${
        this.sandbox.connectivity.isNodesRouter
          ? html`<h2 class="sectionTitle">${t("DHCP Server")}</h2>`
          : html`<div class="card">${row({ title: t("DHCP Server"), class: "dhcpServer", control })}</div>`
      }
      <fieldset class="group" ?disabled=${!isDHCPEnabled}>${this.#dhcp()} ${this.#dns()}</fieldset>
      ${hasLinkAggregation() ? linkAggregationRow() : nothing}
    `;
  }

  #dhcp() {
    const { firstClientIPAddress, lastClientIPAddress, maxUsersLimit } = this.model.attributes.dhcpSettings;
    const infoMessage = t("Enter a number between 1 and {maxUsers}", { maxUsers: maxUsersLimit });
    const range = { firstIPAddress: firstClientIPAddress, lastIPAddress: lastClientIPAddress };
    return html`
      <div class="card">
        ${this.form.build([startPath, "dhcpSettings.maxUsers"], { "dhcpSettings.maxUsers": { infoMessage } })}
        ${row({ title: t("IP address range"), subtitle: t("{firstIPAddress} to {lastIPAddress}", range) })}
        ${this.form.build(["dhcpSettings.leaseMinutes"])}
      </div>
    `;
  }

  /**
   * The server fields appear in manual mode only; in the other modes the row just names the mode.
   */
  #dns() {
    const { dnsMode } = this.model.attributes;
    const value = t(this.model.listBuilder.dnsMode.display.values[dnsMode]);
    return html`
      <div class="card">
        ${row({ title: t("DNS Settings"), value, view: "vantrel_local_network_settings/dnsMode" })}
        ${dnsMode === dnsModes.manual ? this.form.build(dnsPaths) : nothing}
      </div>
    `;
  }

  #keepHead(path: "subnetMask" | typeof startPath): void {
    const { model } = this;
    if (model.hasChanged(path))
      model.set(path, preventDeleteValues(String(model.previous(path)), model.get(path) ?? ""));
    updateRange(model);
  }

  #toggleServer(): void {
    // Both values are taken before the switch flips, so below `isDHCPEnabled` means the state that
    // is being left.
    const { isDHCPEnabled, dhcpSettings } = this.model.attributes;
    this.model.set("isDHCPEnabled", !isDHCPEnabled);
    // Going off, the fields are about to be locked and must be valid. Going on, the number of
    // users is worked out anew from the range and stored as text, like a typed one.
    if (isDHCPEnabled) this.#resetInvalidDhcpFields();
    else this.model.set("dhcpSettings.maxUsers", String(getMaxUsersForDHCPRange(dhcpSettings)));
    updateRange(this.model);
  }

  /** An error in a locked field would block the save, and could not be corrected. */
  #resetInvalidDhcpFields(): void {
    const { model } = this;
    for (const path of [
      startPath,
      "dhcpSettings.maxUsers",
      "dhcpSettings.leaseMinutes",
      ...dnsPaths,
    ] as const) {
      // `preValidate` returns an error or nothing, so valid edits stay in the draft, and only
      // invalid ones fall back to the stored value.
      if (!model.preValidate(path, model.getAt(path))) continue;
      model.setAt(path, lanSettingsModel.getAt(path) ?? "");
      if (path === startPath && model.get("ipAddress") !== lanSettingsModel.get("ipAddress"))
        followRouterAddress(model);
      // A message that is already on display does not go away just because the model has changed.
      this.form.formValidation.removeErrorMsg(path);
    }
  }

  /**
   * Refusing either question stops the save. The one about the filter comes first, and only for
   * servers entered by hand that match a filter on offer; servers that match none count as "off".
   */
  protected override async confirmSave(): Promise<boolean> {
    const { dnsMode, dhcpSettings } = this.model.attributes;
    const enablesFilter = dnsMode === dnsModes.manual && isOffered(filterOf(dhcpSettings) ?? "off");
    return (!enablesFilter || (await this.#confirmFilter())) && confirmWifiRestart();
  }

  #confirmFilter(): Promise<boolean> {
    return this.sandbox.dialog.alert({
      title: t("These DNS settings will enable the Safe Browsing feature"),
      message: t("You can toggle this feature on or off from the Safe Browsing page in the main menu"),
      buttonLabels: { cancel: t("Cancel"), confirm: t("Continue") },
    });
  }

  /** The spinner also covers the search, by which the rest of the app learns the router's new address. */
  protected override send(): Promise<SaveResult> {
    const { title, subtext } = saveSpinners.localNetwork;
    return this.sandbox.uiInterface.during({ title: t(title), subtext: t(subtext) }, async () => {
      // `runSave` shows no spinner of its own, as the surrounding one is already up. It gets
      // `findRouter` as well, since a router that moves may never answer the request.
      const result = await runSave(this.model, { spinner: false, findRouter });
      if (result.outcome === "saved") await findRouter();
      else console.log("The LAN settings were not saved", result.failure);
      return result;
    });
  }

  protected override afterSave({ outcome }: SaveResult): void {
    // After a refusal the draft holds servers that the router does not use, so the machine is not
    // told.
    if (outcome === "saved") safeBrowsingMachine.send("UPDATE", this.model);
  }
}

function linkAggregationRow() {
  // Until the first answer there is no subtitle, as "Disabled" would be a claim not yet known to
  // be true.
  const { isKnown, attributes } = linkAggregationModel;
  const state = attributes.isEnabled
    ? t("Enabled on ports {firstPort} and {secondPort}", aggregatedPorts())
    : t("Disabled");
  return html`
    <div class="card">
      ${row({ title: t("Link Aggregation"), subtitle: isKnown && state, view: "vantrel_local_network_settings/linkAggregation" })}
    </div>
  `;
}
