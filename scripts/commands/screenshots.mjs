import { spawnSync } from "node:child_process";

/** Renews the README's pictures in docs/screenshots. */
export async function run() {
  const args = ["run", "--config", "e2e/screenshots/vitest.config.ts"];
  return spawnSync("node_modules/.bin/vitest", args, { stdio: "inherit" }).status ?? 1;
}
