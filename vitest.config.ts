import { defineConfig } from "vitest/config";
import { icons } from "./scripts/vite/icons.ts";

export default defineConfig({
  plugins: [icons()],
  test: {
    environment: "jsdom",
    include: ["{src,simulator,scripts}/**/*.test.ts"],
    restoreMocks: true,
  },
});
