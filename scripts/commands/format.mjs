/*
 * Lets Biome rewrite the whole project, and returns its exit status.
 */
import { spawnSync } from "node:child_process";

export async function run() {
  return spawnSync("npx", ["biome", "check", "--write", "."], { stdio: "inherit" }).status;
}
