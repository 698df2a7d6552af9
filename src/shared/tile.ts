import { afterTap } from "../runtime/idle";
import type { EventTable } from "../runtime/mvc/gestures";
import { View } from "../runtime/mvc/view";
import { navigateUnchecked } from "../runtime/navigate";

const stopPropagation = (event: Event) => event.stopPropagation();

/**
 * A feature's place on the dashboard: how it stands, at a glance, and the way to its screen. A widget's
 * `js/tile.ts` exports its tile's class as the default; the widget itself need not have loaded. The dashboard makes
 * the tile once, with its own sandbox, and opens and closes it with itself.
 *
 * A tile draws at once whatever its models hold, without a spinner, with the parts in `src/partials/tile.ts`.
 */
export class DashboardTile extends View {
  /** The place to subscribe with `listenTo`: subscriptions end each time the dashboard is left. */
  listen?(): void;
  /** Reads what the tile shows. The dashboard says when: a tile never reads by itself. */
  fetch?(): unknown;

  open(): void {
    this.stopListening();
    this.follow(true);
    this.listen?.();
    this.update();
  }

  close(): void {
    this.follow(false);
    this.stopListening();
  }

  override delegateEvents(): void {
    const own = this.events;
    this.events = { ...own, ...this.#standardEvents() };
    super.delegateEvents();
    this.events = own;
    // The dashboard around it hears taps too. This listener comes last: a stopped event is not delegated.
    this.el.removeEventListener("click", stopPropagation);
    this.el.addEventListener("click", stopPropagation);
  }

  #standardEvents(): EventTable {
    return {
      "tap .navigate": (event, { dataset }) =>
        afterTap(event, () => navigateUnchecked(dataset["view"] ?? "")),
    };
  }
}
