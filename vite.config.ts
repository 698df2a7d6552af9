import { defineConfig } from "vite";
import { icons } from "./scripts/vite/icons.ts";
import { locales } from "./scripts/vite/locales.ts";
import { simulatedHome } from "./simulator/vite.ts";

export default defineConfig({
  base: "./",
  build: { target: ["chrome100", "safari15.4"], modulePreload: { polyfill: false } },
  plugins: [icons(), locales(), simulatedHome()],
});
