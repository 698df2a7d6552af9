/*
 * Draws the Wi-Fi tile from the shared radio collection and the schedule. Both are read at the
 * same time and each causes a redraw when it arrives, so the template has to cope with either
 * still being unknown. A share button passes on the id of its radio, and the popup opens for that
 * one. Inside the iPhone's host the same popup also answers the `ShareWifi` event, after a read of
 * the radios if there are none yet.
 */
import share from "icon:ios_share";
import wifi from "icon:wifi";
import wifiOff from "icon:wifi_off";
import { html } from "lit-html";
import type { SchedulerEvent } from "../../../corvex-lib/corvex-util/schedule";
import { radioCollection } from "../../../extensions/models/wireless/radioCollection";
import { icon } from "../../../partials/icon";
import { tile, tileLine } from "../../../partials/tile";
import { host } from "../../../runtime/device";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { t } from "../../../runtime/text/translate";
import { showShareNetworkPopup } from "../../../shared/sharedFunctions/shareNetwork";
import { DashboardTile } from "../../../shared/tile";
import { readSchedule, scheduleText } from "../../../shared/wifiSave/schedule";
import { networksOf } from "./networks";

/** The home's networks on the dashboard, each with a button to share it. */
export default class WirelessTile extends DashboardTile {
  #schedule: SchedulerEvent | undefined;

  override events = {
    "tap .share": (_: Event, button: HTMLElement) => this.showShareNetwork(button.dataset["id"]),
  };

  override initialize(options: ViewOptions): void {
    super.initialize(options);
    if (!host()) return;
    // The iPhone's host draws a dashboard of its own. Its button for sharing leads here.
    document.addEventListener("ShareWifi", async () => {
      const { uiInterface, dialog, nativeCommunicationsManager } = this.sandbox;
      if (document.querySelector(".smartPopup")) uiInterface.hideSpinner();
      // It can be tapped before the first read has ended.
      if (radioCollection.length === 0)
        await uiInterface.during("", () => radioCollection.fetch({ isQuiet: true })).catch(() => {});
      if (radioCollection.length > 0) return this.showShareNetwork();
      await dialog.alert({
        message: t("Something went wrong. Please try again"),
        buttonLabels: { cancel: t("OK") },
      });
      // Waits for the answer to the dialog, which would otherwise vanish together with the web
      // view.
      nativeCommunicationsManager.hideWebview();
    });
    // Comes after the listener is in place, so that the host cannot offer its button before a tap
    // on it would be heard.
    this.sandbox.nativeCommunicationsManager.sendToNative("enableShareNetworkButton");
  }

  override listen(): void {
    this.listenTo(radioCollection, "collectionSync", () => this.update());
  }

  override async fetch(): Promise<void> {
    // The radios redraw the tile through `collectionSync` and the schedule does so itself, so
    // neither has to wait for the other to be shown.
    await Promise.all([radioCollection.fetch(), this.#readSchedule()]);
  }

  async #readSchedule(): Promise<void> {
    this.#schedule = await readSchedule();
    this.update();
  }

  showShareNetwork(id?: string): void {
    // Without an id, or with one that is no longer known, the first radio is meant. The collection
    // must not be empty here, which is why the event handler checks its length first.
    showShareNetworkPopup(this.sandbox, radioCollection.get(id) ?? radioCollection.at(0), radioCollection);
  }

  override template() {
    const isMesh = this.sandbox.connectivity.isNodesRouter;
    const isKnown = radioCollection.length > 0;
    const isOff = isKnown && radioCollection.areAllRadiosOff();
    const schedule = scheduleText(this.#schedule, "tile");
    // Resting covers two cases: radios that are switched off, and a schedule that blocks the Wi-Fi
    // right now. A schedule without a text for the tile does not count.
    const isResting = isOff || (schedule !== "" && this.#schedule?.isCurrentlyBlocked === true);
    // The first radio of a network may be off while others carry it.
    const carried = new Set(
      radioCollection
        .filter((radio) => radio.get("settings.isEnabled"))
        .map((radio) => radioCollection.leaderOf(radio) ?? radio),
    );
    // On a mesh with its first radio off and its second on, the second is replaced in `carried` by
    // its leader, the first. The network is therefore listed, under the leader's name and id.
    const networks = networksOf(radioCollection).filter((radio) => carried.has(radio));
    // The status says that it is loading until there are radios, and radios that are off come
    // before the schedule.
    return tile({
      drawing: isResting ? wifiOff : wifi,
      title: isMesh ? t("Wi-Fi") : t("Wi-Fi Network"),
      status: isKnown ? (isOff ? t("Your Wi-Fi is turned off") : schedule) : t("Loading..."),
      tone: isResting ? "off" : "on",
      view: "vantrel_wireless",
      lines: networks.map((radio) => {
        const name = radio.get("settings.ssid");
        // `bdi` isolates the direction of the name, so that one written from right to left does
        // not disturb the text around it.
        return tileLine({
          title: html`<bdi>${name}</bdi>`,
          note: isMesh ? undefined : radio.getRadioString(),
          view: "vantrel_wireless",
          action: html`
            <button class="iconButton share" data-id=${radio.get("radioID")} aria-label=${t("Share {name}", { name })}>
              ${icon(share)}
            </button>
          `,
        });
      }),
    });
  }
}
