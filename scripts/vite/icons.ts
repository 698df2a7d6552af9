import { readFile } from "node:fs/promises";
import { createRequire } from "node:module";
import type { Plugin } from "vite";

const prefix = "icon:";
const find = createRequire(import.meta.url);

/** Every icon is one path, so all share a template: each template of its own would be parsed at its first use. */
const outline = `${prefix}outline`;
const outlineSource = `import { svg } from "lit-html";\nexport default (d) => svg\`<path d=\${d}></path>\`;`;

/** `import wifi from "icon:wifi"`: one icon of the set as a lit template, so that only those used are bundled. */
export function icons(): Plugin {
  return {
    name: "icons",
    resolveId: (id) => (id.startsWith(prefix) ? `\0${id}` : undefined),
    async load(id) {
      if (!id.startsWith(`\0${prefix}`)) return undefined;
      if (id === `\0${outline}`) return outlineSource;
      const name = id.slice(prefix.length + 1);
      const source = await readFile(find.resolve(`@material-symbols/svg-400/rounded/${name}.svg`), "utf8");
      const [, path] = /^<svg[^>]*><path d="([^"]*)"\/><\/svg>$/.exec(source.trim()) ?? [];
      if (!path) this.error(`The icon ${name} is not a single path.`);
      return `import outline from "${outline}";\nexport default outline("${path}");`;
    },
  };
}
