import { build } from "vite";

/** The app for the web view, in `dist/`. */
export async function run() {
  await build({ logLevel: "warn" });
  console.log("The app is in dist/");
}
