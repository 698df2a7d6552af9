import { html, nothing } from "lit-html";
import { guard } from "lit-html/directives/guard.js";
import { repeat } from "lit-html/directives/repeat.js";
import type { DeviceModel } from "../extensions/models/devicelist/deviceModel";
import { PageBaseView } from "../extensions/views/pageBaseView";
import type { PageOptions } from "../runtime/screens";
import { distances, keepPlace } from "./keepPlace";

/** Rows that a slow phone draws without a pause */
const stepRows = 5;

/**
 * A screen with as many devices as the home has. Every device has its place in the list, but only the rows near the
 * screen are drawn, in steps: a crowded home opens, scrolls and closes as fast as any other.
 */
export class LongListPage<Options extends object = object> extends PageBaseView<Options> {
  /** The devices whose rows are drawn */
  readonly #drawn = new Set<string | undefined>();
  /** How much room the emptied rows take */
  readonly #heights = new Map<string | undefined, number>();
  #drawing: ReturnType<typeof setTimeout> | undefined;

  override initialize(options: Options & PageOptions): void {
    super.initialize(options);
    window.addEventListener("resize", () => this.drawSoon());
  }

  override render(): void {
    this.#drawn.clear();
    super.render();
  }

  override afterRender(): void {
    this.$(".content")?.addEventListener("scroll", () => this.drawSoon(), { passive: true });
    this.drawSoon();
  }

  override afterOpen(): void {
    this.drawSoon();
  }

  override updateNow(): void {
    // Without a drawn row there is no place to keep, and measuring would force a layout.
    const area = this.#drawn.size > 0 ? this.$(".content") : null;
    keepPlace(area, ".deviceEntry", () => super.updateNow());
  }

  /** Draws in a task of its own, so that the caller's task stays short. */
  protected drawSoon(): void {
    this.#drawing ??= setTimeout(this.#draw);
  }

  /** Draws a device anew only when something in it has changed, or in what else the row shows. */
  protected rows<More>(
    devices: readonly DeviceModel[],
    row: (device: DeviceModel, more?: More) => unknown,
    more?: (device: DeviceModel) => More,
  ) {
    const draw = (device: DeviceModel) => {
      const shown = more?.(device);
      return guard([device.attributes, shown], () => row(device, shown));
    };
    const entry = (device: DeviceModel) => {
      const isDrawn = this.#drawn.has(device.id);
      const height = isDrawn ? undefined : this.#heights.get(device.id);
      return html`<li class="deviceEntry" data-id=${device.id} .style=${height ? `height: ${height}px` : ""}>${isDrawn ? draw(device) : nothing}</li>`;
    };
    return repeat(devices, ({ id }) => id, entry);
  }

  /** A hidden screen is drawn ahead where it keeps its layout. */
  get #isLaidOut(): boolean {
    return this.isOpen || Boolean(this.$(".content")?.clientHeight);
  }

  readonly #draw = (): void => {
    this.#drawing = undefined;
    if (!this.#isLaidOut) return;
    this.updateNow();
    // Measuring lays the new rows out, which is work enough for a task of its own.
    setTimeout(() => this.#chooseRows() && this.drawSoon());
  };

  /** True when rows are missing near the screen. Those far from it are emptied with the next drawing. */
  #chooseRows(): boolean {
    const area = this.$(".content");
    if (!area || !this.#isLaidOut) return false;
    const screen = area.clientHeight;
    const rows = distances(area, ".deviceEntry").map((place) => ({ ...place, id: place.row.dataset["id"] }));
    const missing = rows.filter(({ id, distance }) => distance <= 0.75 * screen && !this.#drawn.has(id));
    missing.sort((a, b) => a.distance - b.distance);
    for (const { id } of missing.slice(0, stepRows)) this.#drawn.add(id);
    for (const { row, id, distance, height } of rows) {
      const isFar = distance > screen && !row.contains(document.activeElement);
      if (isFar && this.#drawn.delete(id)) this.#heights.set(id, height);
    }
    return missing.length > 0;
  }
}
