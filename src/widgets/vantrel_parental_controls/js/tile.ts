import family from "icon:family_restroom";
import { tile } from "../../../partials/tile";
import { Lazy } from "../../../runtime/lazy";
import { t } from "../../../runtime/text/translate";
import { DashboardTile } from "../../../shared/tile";
import { featureName } from "./product";

/** The controlled devices on the dashboard. All but the head loads when the dashboard asks for data. */
export default class ParentalControlsTile extends DashboardTile {
  readonly #body = new Lazy(async () => new (await import("./tileBody")).TileBody(this));
  isOpen = false;

  override listen(): void {
    this.isOpen = true;
    this.#body.loaded?.open();
  }

  override close(): void {
    this.isOpen = false;
    this.#body.loaded?.close();
    super.close();
  }

  override fetch(): Promise<void> {
    return this.#body.use((body) => body.fetch());
  }

  override template() {
    const head = { drawing: family, title: featureName(), view: "vantrel_parental_controls" } as const;
    return this.#body.loaded?.template(head) ?? tile({ ...head, status: t("Loading...") });
  }
}
