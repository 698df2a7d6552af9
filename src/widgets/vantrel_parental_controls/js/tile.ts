import family from "icon:family_restroom";
import { tile } from "../../../partials/tile";
import { whenIdle } from "../../../runtime/idle";
import { Lazy } from "../../../runtime/lazy";
import type { ViewOptions } from "../../../runtime/mvc/view";
import { local } from "../../../runtime/store";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { featureName } from "./product";

/** Pixels, with all devices */
const lastHeight = "parentalControlsTileHeight";

/** The controlled devices on the dashboard. All but the head loads when the dashboard asks for data. */
export default class ParentalControlsTile extends DashboardTile {
  readonly #body = new Lazy(async () => new (await import("./tileBody")).TileBody(this));
  isOpen = false;

  override initialize(options: ViewOptions): void {
    super.initialize(options);
    // The tiles below stay where they are when the devices come.
    this.el.style.minHeight = `${local.get(lastHeight) ?? 0}px`;
  }

  override listen(): void {
    this.isOpen = true;
    this.#body.loaded?.open();
  }

  override close(): void {
    this.isOpen = false;
    this.#body.loaded?.close();
    super.close();
  }

  override async fetch(): Promise<void> {
    try {
      await this.#body.use((body) => body.fetch());
    } finally {
      whenIdle(() => {
        this.el.style.minHeight = "";
        const { offsetHeight } = this.el;
        if (offsetHeight > 0) local.set(lastHeight, offsetHeight);
      });
    }
  }

  override template() {
    const head = { drawing: family, title: featureName(), view: "vantrel_parental_controls" } as const;
    return this.#body.loaded?.template(head) ?? tile({ ...head, status: t("Loading...") });
  }
}
