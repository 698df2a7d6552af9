import { screenExists } from "../../../features/screens";
import { tiles } from "../../../features/tiles";
import { create } from "../../../runtime/create";
import { reportFailure } from "../../../runtime/failures";
import type { Sandbox } from "../../../runtime/sandbox";
import type { DashboardTile, TileModule } from "../../../shared/tile";

interface Situation {
  isNodesRouter: boolean;
  isCloud: boolean;
  hasNativeDashboard: boolean;
}

/** The widgets that have a tile, from top to bottom. */
export function tileList({ isNodesRouter, isCloud, hasNativeDashboard }: Situation): string[] {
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
  ];
}

const modules = new Map<string, Promise<TileModule>>();

function load(widget: string): Promise<TileModule> | undefined {
  const module = modules.get(widget) ?? tiles[widget]?.();
  if (module) modules.set(widget, module);
  return module;
}

/** The tiles are on their way while the app still finds out which of them the dashboard shows. */
export function preloadTiles(): void {
  import("./kept").catch(() => {});
  for (const widget of Object.keys(tiles).filter(hasScreen)) load(widget)?.catch(() => {});
}

/** One that fails leaves the others in place. */
export async function makeTiles(
  widgets: readonly string[],
  sandbox: Sandbox,
): Promise<Map<string, DashboardTile>> {
  const make = async (widget: string) => {
    try {
      const module = await load(widget);
      if (!module) return [];
      const tile = create(module.default, { sandbox });
      tile.el.classList.add("tile", widget);
      return [[widget, tile] as const];
    } catch (error) {
      reportFailure(`the tile of ${widget} is missing`, error);
      return [];
    }
  };
  const made = await Promise.all(widgets.filter(hasScreen).map(make));
  return new Map(made.flat());
}

const hasScreen = (widget: string) => screenExists(widget) || screenExists(`${widget}/index`);
