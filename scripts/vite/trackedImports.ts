import type { Plugin } from "vite";

/** For tests: hands each `import()` of the app to `testing/webView.ts`, which holds the clock while code loads. */
export function trackedImports(): Plugin {
  return {
    name: "tracked-imports",
    enforce: "post",
    transform(code, id) {
      if (!/\/src\/|^\0virtual:/.test(id) || id.includes("/node_modules/")) return undefined;
      const tracked = code.replace(
        /\bimport\("[^"]+"\)/g,
        "Promise.resolve(globalThis.trackImport?.($&) ?? $&)",
      );
      // No line moves, so the source map stays.
      return tracked === code ? undefined : { code: tracked, map: null };
    },
  };
}
