import { defineConfig, type Plugin } from "vitest/config";
import { icons } from "./scripts/vite/icons.ts";
import { locales } from "./scripts/vite/locales.ts";
import { trackedImports } from "./scripts/vite/trackedImports.ts";

/** A module that lists files changes without being edited. Vitest knows that only of a glob without a type. */
const uncachedGlobs: Plugin = {
  name: "uncached-globs",
  configureVitest({ experimental_defineCacheKeyGenerator: defineKey }) {
    defineKey(({ sourceCode }) => (sourceCode.includes("import.meta.glob") ? false : undefined));
  },
};

export default defineConfig({
  plugins: [icons(), locales(), trackedImports(), uncachedGlobs],
  test: {
    alias: [
      // Its build for Node would open real sockets.
      { find: /^pusher-js$/, replacement: "pusher-js/dist/web/pusher.js" },
      { find: /^\.\/actionFamilies$/, replacement: `${import.meta.dirname}/testing/actionFamilies.ts` },
    ],
    environment: "jsdom",
    setupFiles: ["simulator/failOnStrayedSecrets.ts"],
    include: ["{src,simulator,scripts,testing}/**/*.test.ts"],
    // The first start in a test file loads the whole app, and the machine may be busy.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // Each start of the app makes many short-lived objects: with room for them the collector runs less often.
    execArgv: ["--max-semi-space-size=64"],
    restoreMocks: true,
    // Compiling the app takes longer than most test files: keep the result between runs.
    experimental: { fsModuleCache: true },
  },
});
