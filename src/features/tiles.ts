import type { DashboardTile } from "../shared/tile";

type TileClass = { prototype: DashboardTile };

const classes = import.meta.glob<TileClass>("../widgets/*/js/tile.ts", { eager: true, import: "default" });

/** The dashboard's tiles by their widget's name. They come with the dashboard, the widgets when somebody needs them. */
export const tiles: Readonly<Record<string, TileClass>> = Object.fromEntries(
  Object.entries(classes).map(([path, Tile]) => [path.split("/")[2] ?? "", Tile]),
);
