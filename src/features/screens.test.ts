/*
 * Compares the screen tables with the code in both directions: each widget's table must name
 * exactly the views that its definition holds, and each path written into a template must stand in
 * some table. The tables and the source texts load at once, the widgets only inside their own
 * test.
 */
import { expect, test } from "vitest";
import { viewPath } from "../runtime/screens";
import type { WidgetDefinition } from "../runtime/widgets";

const tables = import.meta.glob<object>("../widgets/*/screens.ts", { eager: true, import: "default" });
const widgets = import.meta.glob<WidgetDefinition>(
  ["../widgets/*/main.ts", "!../widgets/vantrel_router/main.ts"],
  { import: "default" },
);
const sources = import.meta.glob<string>(["../**/*.ts", "!../**/*.test.ts"], {
  eager: true,
  query: "?raw",
  import: "default",
});

const widgetOf = (file: string) => /widgets\/(\w+)/.exec(file)?.[1] ?? "";

test.each(Object.entries(widgets).map(([file, load]) => [widgetOf(file), load] as const))(
  "%s declares exactly the screens that it has",
  { timeout: 60_000 },
  async (name, load) => {
    const { viewList, laterViews, lazyViews } = await load();
    const keys = Object.keys({ ...viewList.views, ...lazyViews, ...(await laterViews?.())?.default });
    // A path without a slash has no second part and counts as an empty key. Both sides pass
    // through here, so they are compared in one spelling.
    const pathOf = (key = "") => viewPath(name, key, viewList.defaultView);
    const declared = Object.keys(tables[`../widgets/${name}/screens.ts`] ?? {});

    // The comparison below looks only at the part after the slash, so a wrong widget name must be
    // caught here.
    expect(declared.filter((path) => path.split("/")[0] !== name)).toEqual([]);
    expect(new Set(declared.map((path) => pathOf(path.split("/")[1])))).toEqual(new Set(keys.map(pathOf)));
  },
);

test("a path written into a template leads to a screen", () => {
  const known = new Set(Object.values(tables).flatMap(Object.keys));
  const dead = Object.entries(sources).flatMap(([file, source]) =>
    // A name in capitals is a machine's event. Outside a widget only a whole path can be judged.
    [...source.matchAll(/data-(?:view|path)="([a-z][\w/]*)"/g)]
      .map(([, link = ""]) => (link.startsWith("vantrel_") ? link : `${widgetOf(file)}/${link}`))
      .filter((path) => !path.startsWith("/") && !known.has(path)),
  );
  expect(dead).toEqual([]);
});
