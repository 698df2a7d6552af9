import { mkdir, rm, writeFile } from "node:fs/promises";
import { basename, join } from "node:path";
import type { Plugin } from "vite";

/** Lays a release's source maps beside it: they resolve its crash reports, and nobody's phone needs them. */
export function sourceMaps(): Plugin {
  return {
    name: "source-maps",
    apply: (_, { command, mode }) => command === "build" && mode === "production",
    config: () => ({ build: { sourcemap: "hidden" } }),
    generateBundle: {
      order: "post",
      async handler({ dir }, bundle) {
        const folder = `${dir}-maps`;
        await rm(folder, { recursive: true, force: true });
        await mkdir(folder);
        for (const [path, file] of Object.entries(bundle)) {
          if (file.type !== "asset" || !path.endsWith(".map")) continue;
          await writeFile(join(folder, basename(path)), file.source);
          delete bundle[path];
        }
      },
    },
  };
}
