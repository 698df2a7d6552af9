import { defineConfig } from "vitest/config";
import { icons } from "./scripts/vite/icons.ts";
import { locales } from "./scripts/vite/locales.ts";

export default defineConfig({
  plugins: [icons(), locales()],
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
    restoreMocks: true,
  },
});
