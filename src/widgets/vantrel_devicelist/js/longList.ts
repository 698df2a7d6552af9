import { html } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { repeat } from "lit-html/directives/repeat.js";
import type { DeviceModel } from "../../../extensions/models/devicelist/deviceModel";
import { PageBaseView } from "../../../extensions/views/pageBaseView";
import { keepPlace } from "./keepPlace";

/** Rows that a slow phone draws without a pause */
const stepRows = 12;

/**
 * A screen with as many devices as the home has. They are drawn in steps, the first ones while the screen slides in.
 * Rows belong to their devices: news change them in place, under the person's eyes and finger.
 */
export class LongListPage<Options extends object = object> extends PageBaseView<Options> {
  #room = 0;
  #isWhole = true;
  #drawing: ReturnType<typeof setTimeout> | undefined;

  override render(): void {
    this.#room = 0;
    super.render();
  }

  override afterOpen(): void {
    this.drawSoon();
  }

  override updateNow(): void {
    keepPlace(this.$(".content"), "li", () => super.updateNow());
    if (!this.#isWhole) this.drawSoon();
  }

  /** In a task of its own: whoever has news has worked on it long enough. */
  protected drawSoon(): void {
    this.#drawing ??= setTimeout(this.#draw);
  }

  /** Of several lists one below the other, what is to be drawn by now */
  protected drawn(lists: readonly (readonly DeviceModel[])[]): DeviceModel[][] {
    let room = this.#room;
    this.#isWhole = true;
    return lists.map((devices) => {
      const part = devices.slice(0, room);
      room -= part.length;
      this.#isWhole &&= part.length === devices.length;
      return part;
    });
  }

  /** Draws a device anew only when something in it has changed, or in what else the row shows. */
  protected rows<More>(
    devices: readonly DeviceModel[],
    row: (device: DeviceModel, more?: More) => unknown,
    more?: (device: DeviceModel) => More,
  ) {
    const draw = (device: DeviceModel) => {
      const shown = more?.(device);
      return html`<li class="deviceEntry">${guard([device.attributes, shown], () => row(device, shown))}</li>`;
    };
    return repeat(devices, ({ id }) => id, draw);
  }

  readonly #draw = (): void => {
    this.#drawing = undefined;
    if (!this.isOpen) return;
    if (!this.#isWhole) this.#room += stepRows;
    this.updateNow();
  };
}
