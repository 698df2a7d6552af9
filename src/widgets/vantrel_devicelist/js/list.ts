/*
 * Draws the connected devices, the guests if there are any, and a row with the number of offline
 * ones that leads to their own screen. Opening the screen, pulling it down and the Refresh timer
 * all go through getDeviceChanges, which asks the router by way of the shared deviceCollection.
 * The collection's collectionSync event then leads to drawSoon, so drawing follows the collection
 * and not the caller. Polling of the nodes outlives a single request, which is why pausing and
 * closing both stop it.
 */
import { html, nothing } from "lit-html";
import { devicelist } from "../../../extensions/models/devicelist";
import { helpLink } from "../../../extensions/ui/help";
import { Refresh, refreshButton } from "../../../extensions/ui/refresh";
import { refreshOnPull } from "../../../extensions/ui/refreshOnPull";
import { row } from "../../../partials/row";
import { globalEvent } from "../../../runtime/globalEvent";
import type { OptionsOf } from "../../../runtime/screenPaths";
import { t } from "../../../runtime/text/translate";
import { LongListPage } from "../../../shared/longList";
import { deviceRow } from "./deviceRow";

const { deviceCollection } = devicelist;
/** News would make the screen stutter while it slides in. */
const slideTime = 400;

/** Who is online. Devices that were here before are one tap away. */
export class DeviceList extends LongListPage<OptionsOf<"vantrel_devicelist">> {
  override viewName = "devicelist";
  override headerText = "Devices";

  override events = {
    "tap .device": (_: Event, { dataset }: HTMLElement) =>
      this.navigate("vantrel_devicelist/detail", { model: deviceCollection.get(dataset["id"]) }),
  };

  override headerAction() {
    return refreshButton();
  }

  override afterRender(): void {
    super.afterRender();
    if (deviceCollection.length === 0) deviceCollection.once("collectionSync", () => this.drawSoon());
    const { errorHandler } = deviceCollection;
    new Refresh().init({
      view: this,
      refreshID: "devicelist",
      refreshConfig: {
        nextSendTimeout: 5000,
        send: [{ method: () => this.getDeviceChanges(), errorHandler }],
      },
    });
  }

  override content() {
    // Waiting is shown only while the collection is empty and the first fetch is not done. After
    // that an empty collection falls through to the normal page, with a count of 0 and the line
    // that no device is connected.
    const { online, guest, allOffline } = devicelist.sortedDevices;
    // The router itself is always in the list: an empty one was never read.
    if (deviceCollection.length === 0 && !deviceCollection.isFirstFetchDone) {
      return html`<div class="waiting" role="status"><span class="spinner"></span> ${t("Asking the router…")}</div>`;
    }
    return html`
      ${section(t("Connected Devices"), online.length)}
      ${
        online.length === 0
          ? html`<p class="card empty">${t("No device is connected right now.")}</p>`
          : html`<ul class="card online">${this.rows(online, deviceRow)}</ul>`
      }
      ${
        guest.length === 0
          ? nothing
          : html`
              ${section(t("Connected Guest Devices"), guest.length)}
              <ul class="card guest">${this.rows(guest, deviceRow)}</ul>
            `
      }
      ${
        allOffline.length === 0
          ? nothing
          : html`
              <div class="card offline">
                ${row({ title: html`${t("Offline Devices")} (${allOffline.length})`, view: "vantrel_devicelist/offline" })}
              </div>
            `
      }
      ${helpLink(t("Learn more about Device List"))}
    `;
  }

  override afterOpen(): void {
    super.afterOpen();
    refreshOnPull(this, () => this.getDeviceChanges());
    // With nothing to show, the read starts at once. Otherwise the known devices are on screen
    // already and the request waits 400 ms; by then the person may have left, hence the look at
    // isOpen.
    if (deviceCollection.length === 0) void this.#readFirst();
    else setTimeout(() => this.isOpen && this.getDeviceChanges().catch(() => {}), slideTime);
  }

  /** Nothing is known that could be shown meanwhile. */
  async #readFirst(): Promise<void> {
    const { device, uiInterface } = this.sandbox;
    // The failure is swallowed here so that the await below always gets past it and the page is
    // drawn again.
    const read = () => this.getDeviceChanges().catch(() => {});
    await (device.os === "ios" ? uiInterface.during("", read) : read());
    // A first read that failed brings no news of its own.
    this.drawSoon();
  }

  override listen(): void {
    this.listenTo(deviceCollection, "collectionSync", () => this.drawSoon());
    this.listenTo(globalEvent, "connectivity:clear", () => this.retry());
    this.listenTo(globalEvent, "onPause", () => deviceCollection.stopNodesConnectionPolling());
    this.listenTo(globalEvent, "onResume", () => this.onResume());
  }

  override finishOpen(): void {
    if (!this.options.isComingFromMotionManageDevices) return;
    // The flag counts for one opening only. It is cleared in a copy, so the object the caller
    // handed over stays as it was.
    this.options = { ...this.options, isComingFromMotionManageDevices: false };
    this.setBackButton(() => this.sandbox.history.back("vantrel_monitoring/manageDevices"));
  }

  override afterClose(): void {
    deviceCollection.stopNodesConnectionPolling();
  }

  override onResume(): void {
    if (this.sandbox.connectivity.isNodesRouter) deviceCollection.startNodesConnectionPolling();
  }

  /** The router is in reach again. */
  retry(): void {
    void deviceCollection.fetch().catch(() => {});
  }

  /** Asks the router anew; in a mesh also who is connected to which node, and goes on asking that. */
  async getDeviceChanges(): Promise<void> {
    // A failed request rejects, so each caller has to deal with it: the timer through
    // errorHandler, the others with a catch of their own.
    if (!this.sandbox.connectivity.isNodesRouter) await deviceCollection.forceUpdate();
    else await deviceCollection.forceNodesUpdate();
    // The screen may have closed during the await. The stop in afterClose then came too early for
    // polling that started later, so it is stopped once more.
    if (!this.isOpen) deviceCollection.stopNodesConnectionPolling();
  }
}

const section = (title: string, count: number) => html`<h2 class="sectionTitle">${title} (${count})</h2>`;
