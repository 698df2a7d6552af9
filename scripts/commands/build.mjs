import { build } from "vite";

/** The app for the web view, in `dist/`, and beside it the source maps for its crash reports. */
export async function run() {
  await build({ logLevel: "warn" });
  console.log("The app is in dist/, and its source maps in dist-maps/");
}
