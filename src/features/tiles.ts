import type { TileModule } from "../shared/tile";

const modules = import.meta.glob<TileModule>("../widgets/*/js/tile.ts");

/** The dashboard's tiles by their widget's name. They load without the widget. */
export const tiles: Readonly<Record<string, () => Promise<TileModule>>> = Object.fromEntries(
  Object.entries(modules).map(([path, load]) => [path.split("/")[2] ?? "", load]),
);
