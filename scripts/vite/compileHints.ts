import type { Plugin } from "vite";

/**
 * Marks the entry and the named files, most of which every start runs. Chromium then compiles them on another core
 * while they load, instead of function by function on the page's own thread. Other browsers see a comment.
 */
export function compileHints(names: readonly string[]): Plugin {
  return {
    name: "compile-hints",
    generateBundle: {
      // The hint counts only in the first line, and Vite puts its list of preloads there.
      order: "post",
      handler(_options, bundle) {
        for (const file of Object.values(bundle)) {
          if (file.type !== "chunk" || !(file.isEntry || names.includes(file.name))) continue;
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
          const map = bundle[`${file.fileName}.map`];
          // A semicolon stands for a line.
          if (map?.type === "asset") map.source = `${map.source}`.replace('"mappings":"', "$&;");
        }
      },
    },
  };
}
