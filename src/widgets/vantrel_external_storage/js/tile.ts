import { nothing } from "lit-html";
import { vrex } from "../../../corvex-lib/corvex-vrex";
import { Lazy } from "../../../runtime/lazy";
import { DashboardTile } from "../../../shared/tile";

/** Stands on the dashboard while a drive is plugged in. Its body loads only for a router that has storage. */
export default class ExternalStorageTile extends DashboardTile {
  readonly #body = new Lazy(async () => new (await import("./tileBody")).TileBody(this));
  isOpen = false;

  override listen(): void {
    this.isOpen = true;
    this.#body.loaded?.listen();
  }

  override close(): void {
    this.isOpen = false;
    super.close();
  }

  override async fetch(): Promise<void> {
    if (vrex.isFeatureSupported("ExternalStorage") || vrex.isFeatureSupported("NodesExternalStorage"))
      await this.#body.use((body) => body.list.read());
  }

  override template() {
    const content = this.#body.loaded?.template();
    this.el.hidden = !content;
    return content ?? nothing;
  }
}
