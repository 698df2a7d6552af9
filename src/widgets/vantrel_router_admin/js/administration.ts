/*
 * Shows the settings of the router as a whole and saves its two switches on the spot; the other
 * settings have pages of their own. The page keeps little state: content draws from shared models,
 * listen redraws when one of them changes, and fetch only asks the models to load. Which rows
 * appear depends on whether the router is a mesh and on the services it supports. A switch under
 * way is the exception: its value lies in #saving and covers the model's until the save has ended.
 */
import { html, nothing } from "lit-html";
import { live } from "lit-html/directives/live.js";
import { getCountriesList } from "../../../corvex-lib/corvex-util/powerTable";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { hasLine } from "../../../corvex-lib/corvex-vrex/line";
import { hasNotComeBack, reboot } from "../../../extensions/connectivity/reboot";
import { startUp } from "../../../extensions/models/coreTransactions";
import { deviceCollection } from "../../../extensions/models/devicelist/deviceCollection";
import { nodesCollection } from "../../../extensions/models/devicelist/nodes";
import {
  firmwareUpdateCheck,
  GetFirmwareUpdateSettingsModel,
} from "../../../extensions/models/firmwareUpdateModel";
import {
  homekitServiceModel,
  powerTableModel,
  timeZoneModel,
} from "../../../extensions/models/routerAdminModel";
import { runSave, type SaveResult } from "../../../extensions/saving/runSave";
import { refreshOnPull } from "../../../extensions/ui/refreshOnPull";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { shown } from "../../../runtime/screens";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { getRouterTimeZoneInfo } from "../../../shared/timeZone/regions";
import { FirmwareOffer } from "./firmware";
import { nodeCount } from "./nodes/nodeCount";
import { readNodes, repairNodes } from "./nodes/readNodes";
import { routerRow } from "./nodes/routerRow";

const has = (service: string) => vrex.isServiceSupported(service);
const backButtonPath = "vantrel_router_admin";

type Switch = "autoUpdate" | "homeKit";

/** What concerns the router as a whole: its firmware, its password, its place in the world, its restart. */
export class Administration extends PageBaseView<OptionsOf<"vantrel_router_admin">> {
  override viewName = "routerAdminIndex";
  override headerText = "Network Administration";
  override confirmationMessage = "Done";
  override shouldReinitialize = "forward" as const;
  readonly #firmware = new FirmwareOffer(this);
  /**
   * Fields are set in the order they are written, so #firmware has to stand above this one.
   */
  override callable = this.#firmware.callable;
  /** The values of the switches whose save is under way */
  readonly #saving = new Map<Switch, boolean>();
  #isTimeZoneSaved = false;

  /**
   * The selectors match the class names given to the rows and switches below. Renaming one side
   * alone leaves the control without an effect. Switching updates off sends "Manual", even if the
   * router was at "AutomaticallyCheck" before.
   */
  override events = {
    "change .autoUpdate": () =>
      this.#flip("autoUpdate", (isOn) =>
        this.#firmware.controller.setAutoUpdate(isOn ? "AutomaticallyCheckAndInstall" : "Manual"),
      ),
    "change .homeKit": () => this.#flip("homeKit", saveHomeKit),
    "tap .timeZone": () => this.navigate("vantrel_router_admin/timeZoneSettings", { backButtonPath }),
    "tap .region": () => this.navigate("vantrel_router_admin/powerTableSettings", { backButtonPath }),
    "tap .restart": () => this.#restart(),
  };

  override beforeRender(): void {
    local.remove("redirectToWiFiReady");
  }

  override afterOpen(): void {
    // The mark needs both: the user comes straight from the time zone page, and a change was noted
    // there.
    const isFromTimeZone = shown.last === "vantrel_router_admin/timeZoneSettings";
    this.#isTimeZoneSaved = isFromTimeZone && this.sandbox.unsavedChanges?.timezoneChanged === true;
    // Emptied after it has been read, so the same change is not reported at the next opening.
    this.sandbox.unsavedChanges = {};
    this.update();
    this.fetch();
    // Not awaited, so the page stands while the nodes are read. The repair follows the reading and
    // is for a mesh only.
    void readNodes().then(() => this.#isMesh && repairNodes());
    refreshOnPull(this, () => this.#refresh());
  }

  override listen(): void {
    const update = () => this.update();
    // firmwareUpdateCheck is listened to as well, but it is not among #settings and so is not
    // loaded by fetch.
    for (const model of [...this.#settings, firmwareUpdateCheck]) {
      for (const name of ["change", "sync"]) this.listenTo(model, name, update);
    }
    for (const list of [deviceCollection, nodesCollection]) this.listenTo(list, "collectionSync", update);
    this.listenTo(globalEvent, "postSetupWaitingForChildren", update);
  }

  override finishOpen(): void {
    // The flag is taken out of the options once used, so that opening the page again with what
    // remains does not redirect the back button a second time.
    const { isComingFromMotionManageDevices, ...options } = this.options;
    this.options = options;
    if (isComingFromMotionManageDevices) {
      this.setBackButton(() => this.sandbox.history.back("vantrel_monitoring/manageDevices"));
    }
  }

  /**
   * Nothing is returned or awaited here. The requests run side by side, and one that fails does
   * not hold up the others.
   */
  override fetch(): void {
    // The models tell the user of a failure.
    for (const model of this.#settings) model.fetch().catch(() => {});
    // If the status cannot be read, the firmware row stays as it was, enabled or not.
    vrex.send("/router/GetWANStatus").then(
      ({ output }) => {
        this.#firmware.isDisabled = !hasLine(output);
        this.update();
      },
      () => {},
    );
  }

  /**
   * The EasyLink condition is reversed: its presence removes the update switch. The restart button
   * is missing only on a mesh without Setup3; a single router has it in any case.
   */
  override content() {
    const isMesh = this.#isMesh;
    return html`
      ${isMesh ? nothing : this.#firmware.row()}
      <div class="card">
        ${isMesh ? this.#nodesRow() : this.#routerRow()}
        ${has("/easylink/EasyLink") ? nothing : this.#switch("autoUpdate", t("Automatic Firmware Update"))}
      </div>
      <div class="card">
        ${row({
          title: has("/core/Core3") ? t("Change Router Password and Hint") : t("Change Router Password"),
          view: "vantrel_router_admin/routerPassword",
        })}
        ${this.#timeZoneRow()} ${regionRow()}
        ${row({ title: isMesh ? t("IP Details") : t("Router IP Details"), view: "vantrel_router_admin/advanced" })}
      </div>
      ${this.#hasHomeKit ? this.#homeKitSection() : nothing}
      <div class="card">
        ${row({ title: t("Diagnostics"), view: "vantrel_router_admin/diagnostics" })}
        ${has("/diagnostics/ScheduledReboot") ? row({ title: t("Scheduled Restart"), view: "vantrel_router_admin/scheduledRestart" }) : nothing}
      </div>
      ${isMesh && !has("/nodes/setup/Setup3") ? nothing : html`<button class="button restart">${t("Restart Network")}</button>`}
    `;
  }

  /** Reads past the cache. */
  async #refresh(): Promise<void> {
    // The caches go first, as fetch could otherwise be answered from them.
    for (const model of this.#settings) model.deleteCache();
    this.fetch();
    // The returned promise covers the start-up data and the nodes, but not the requests begun by
    // fetch, whose results arrive through the listeners.
    await Promise.all([startUp.fetch(), readNodes()]);
  }

  get #isMesh(): boolean {
    return this.sandbox.connectivity.isNodesRouter;
  }

  get #hasHomeKit(): boolean {
    return this.#isMesh && has("/homekit/HomeKit");
  }

  /**
   * Worked out at every reading, so fetch, #refresh and listen follow the services and the mode of
   * that moment. A model whose service is missing is never asked for.
   */
  get #settings() {
    return [
      GetFirmwareUpdateSettingsModel,
      timeZoneModel,
      ...(has("/powertable/PowerTable") ? [powerTableModel] : []),
      ...(this.#hasHomeKit ? [homekitServiceModel] : []),
    ];
  }

  #nodesRow() {
    return row({
      title: t("Nodes"),
      value: nodeCount(nodesCollection.length),
      view: "vantrel_router_admin/nodes",
    });
  }

  #routerRow() {
    // Only the online device that is the authority gets the row. Until the collection holds one,
    // there is none.
    const model = deviceCollection.find(({ attributes }) => attributes.isAuthority && attributes.isOnline);
    if (!model) return nothing;
    return routerRow(model.attributes, {
      open: () => this.navigate("vantrel_router_admin/routerDetails", { model }),
    });
  }

  #timeZoneRow() {
    const { location, time } = getRouterTimeZoneInfo(timeZoneModel.attributes);
    return row({
      title: t("Time Zone"),
      subtitle: this.#isTimeZoneSaved && html`<span class="savedMark" role="status">${t("Saved")}</span>`,
      value: html`${location} <small>${time}</small>`,
      class: "timeZone",
      arrow: true,
    });
  }

  #homeKitSection() {
    return html`
      <div class="card">${this.#switch("homeKit", t("HomeKit Integration"))}</div>
      <p class="explanation">
        ${t("Allow the Apple HomeKit app to communicate with your router so we can make your smart home more secure.")}
      </p>
    `;
  }

  /**
   * The value being saved comes before the model's, and an unknown setting is drawn off and
   * disabled. live compares with the checkbox itself, which a tap changes without the template
   * knowing. Say the model is off, the user taps it on and the save fails: the template gives
   * false as before, and without live the box would stay on.
   */
  #switch(name: Switch, title: string) {
    const { isKnown, isOn } = switches[name]();
    return row({
      title,
      control: html`
        <input class="switch ${name}" type="checkbox" role="switch" .checked=${live(this.#saving.get(name) ?? (isKnown && isOn))} ?disabled=${!isKnown} />
      `,
    });
  }

  /** A switch saves at once, and goes back unless the router has accepted the value. */
  async #flip(name: Switch, save: (isOn: boolean) => Promise<SaveResult>): Promise<void> {
    // A second tap during a save starts nothing. The update at the end sets the checkbox back to
    // the value on its way.
    if (!this.#saving.has(name)) {
      // Reckoned from the model and not from the checkbox, so the order is the opposite of what
      // the router last reported.
      const isOn = !switches[name]().isOn;
      this.#saving.set(name, isOn);
      this.hideFailMsg();
      const { message } = await save(isOn);
      // Removed before the update below, which then draws the model's value: the new one if the
      // model has taken it, otherwise the old one.
      this.#saving.delete(name);
      // The save may outlast the page, and a message for a closed page is dropped.
      if (message && this.isOpen) this.showFailMsg(message);
    }
    this.update();
  }

  async #restart(): Promise<void> {
    const { connectivity } = this.sandbox;
    try {
      // The nodes are read again only if reboot reports true; any other result leaves the page as
      // it is.
      if (await reboot(this)) await readNodes();
    } catch (failure) {
      const isLocal = connectivity.getCredentials().loginType === "local";
      // Only a router that has not come back, and only under a local sign-in, counts as a lost
      // connection. Other failures end here and are not thrown on.
      if (hasNotComeBack(failure) && isLocal) connectivity.sideEffectFailToReconnect();
    }
  }
}

/**
 * Functions and not plain values, so that each drawing and each tap reads the models as they are
 * then.
 */
const switches = {
  autoUpdate: () => ({
    isKnown: GetFirmwareUpdateSettingsModel.isKnown,
    isOn: GetFirmwareUpdateSettingsModel.get("updatePolicy") === "AutomaticallyCheckAndInstall",
  }),
  homeKit: () => ({ isKnown: homekitServiceModel.isKnown, isOn: homekitServiceModel.get("isEnabled") }),
};

/**
 * The value is set on a draft and not on the shared model, and the message in the result is what
 * #flip shows on failure.
 */
function saveHomeKit(isEnabled: boolean): Promise<SaveResult> {
  const draft = homekitServiceModel.draft();
  draft.set("isEnabled", isEnabled);
  return runSave(draft, { spinner: false });
}

function regionRow() {
  const { isPowerTableSelectable, country, supportedCountries } = powerTableModel.attributes;
  // Stands before the lookup, so an answer with nothing but isPowerTableSelectable: false does not
  // reach getCountriesList without its countries.
  if (!has("/powertable/PowerTable") || !isPowerTableSelectable) return nothing;
  // A country that is not in the list leaves region undefined, and the row then shows the router's
  // own value for it.
  const region = getCountriesList(supportedCountries).find((entry) => entry.country === country);
  return row({
    title: t("Transmit Region"),
    value: t(region?.text ?? country),
    class: "region",
    arrow: true,
  });
}
