import { writeFileSync } from "node:fs";
import { build, runnerImport } from "vite";

/** The figures of the built app, as a table. A word after the command picks rows: `npm run bench -- start`. */
export async function run([only]) {
  await build({ logLevel: "warn" });
  // With the developers' screens, one of which has a form of 40 fields
  await build({ mode: "journeys", build: { outDir: "dist-journeys" }, logLevel: "warn" });
  writeFileSync("dist-journeys/empty.html", "<!doctype html><title>Empty</title><body>");
  const { module } = await runnerImport("./bench/main.ts");
  return (await module.bench(only)) ? 0 : 1;
}
