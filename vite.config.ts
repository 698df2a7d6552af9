import { defineConfig } from "vite";
import { icons } from "./scripts/vite/icons.ts";

export default defineConfig({
  base: "./",
  build: { target: ["chrome100", "safari15.4"], modulePreload: { polyfill: false } },
  plugins: [icons()],
});
