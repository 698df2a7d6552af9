import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import type { Plugin } from "vite";

const prefix = "icon:";
const find = createRequire(import.meta.url);

/** `import wifi from "icon:wifi"`: one icon of the set as a lit template, so that only those used are bundled. */
export function icons(): Plugin {
  return {
    name: "icons",
    resolveId: (id) => (id.startsWith(prefix) ? `\0${id}` : undefined),
    async load(id) {
      if (!id.startsWith(`\0${prefix}`)) return undefined;
      const name = id.slice(prefix.length + 1);
      const source = await readFile(find.resolve(`@material-symbols/svg-400/rounded/${name}.svg`), "utf8");
      const drawing = source.match(/<svg[^>]*>(.*)<\/svg>/s)?.[1] ?? "";
      return `import { svg } from "lit-html";\nexport default svg${"`"}${drawing}${"`"};`;
    },
  };
}
