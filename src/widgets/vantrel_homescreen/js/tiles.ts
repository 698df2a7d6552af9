import { tiles } from "../../../features/tiles";
import { create } from "../../../runtime/create";
import { reportFailure } from "../../../runtime/failures";
import type { Sandbox } from "../../../runtime/sandbox";
import type { DashboardTile } from "../../../shared/tile";

interface TileConditions {
  isNodesRouter: boolean;
  isCloud: boolean;
  hasNativeDashboard: boolean;
}

/** The widgets that have a tile, from top to bottom. */
export function tileList({ isNodesRouter, isCloud, hasNativeDashboard }: TileConditions): string[] {
  // The host's dashboard has the Wi-Fi tile answer its button for sharing.
  if (hasNativeDashboard) return ["vantrel_wireless"];
  return [
    ...(isNodesRouter ? ["vantrel_router_admin"] : []),
    "vantrel_wireless",
    "vantrel_guest_access",
    "vantrel_monitoring",
    "vantrel_parental_controls",
    "vantrel_bridgemode",
    "vantrel_troubleshooting",
    ...(isCloud ? ["vantrel_tallyo"] : []),
    "vantrel_external_storage",
  ];
}

/** One that fails leaves the others in place. */
export function makeTiles(widgets: readonly string[], sandbox: Sandbox): Map<string, DashboardTile> {
  const made = new Map<string, DashboardTile>();
  for (const widget of widgets) {
    const Tile = tiles[widget];
    if (!Tile) continue;
    try {
      const tile = create(Tile, { sandbox });
      tile.el.classList.add("card", "tile", widget);
      made.set(widget, tile);
    } catch (error) {
      reportFailure(`the tile of ${widget} is missing`, error);
    }
  }
  return made;
}
