import { readFileSync } from "node:fs";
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
    const pathOf = (key = "") => viewPath(name, key, viewList.defaultView);
    const declared = Object.keys(tables[`../widgets/${name}/screens.ts`] ?? {});

    expect(declared.filter((path) => path.split("/")[0] !== name)).toEqual([]);
    expect(new Set(declared.map((path) => pathOf(path.split("/")[1])))).toEqual(new Set(keys.map(pathOf)));
  },
);

test("the tables of screens load no code of their widgets", () => {
  const loaded = Object.keys(tables).flatMap((file) =>
    [...(sources[file] ?? "").matchAll(/^import (?!type )[^;]*"([^"]+)";/gm)]
      .filter(([, source]) => !/runtime\/(screenPaths|settings)$/.test(source ?? ""))
      .map(([line]) => `${file}: ${line}`),
  );
  expect(loaded).toEqual([]);
});

test("a path written into a template leads to a screen", () => {
  const planned = readFileSync("src/runtime/plannedPaths.ts", "utf8").match(/vantrel_[\w/]+/g) ?? [];
  const known = new Set([...Object.values(tables).flatMap(Object.keys), ...planned]);
  const dead = Object.entries(sources).flatMap(([file, source]) =>
    // A name in capitals is a machine's event. Outside a widget only a whole path can be judged.
    [...source.matchAll(/data-(?:view|path)="([a-z][\w/]*)"/g)]
      .map(([, link = ""]) => (link.startsWith("vantrel_") ? link : `${widgetOf(file)}/${link}`))
      .filter((path) => !path.startsWith("/") && !known.has(path)),
  );
  expect(dead).toEqual([]);
});
