import { execFileSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { TestProject } from "vitest/node";

declare module "vitest" {
  interface ProvidedContext {
    /** The folder of the built app */
    dist: string;
  }
}

/** Under Vitest's own NODE_ENV this would be a development build. */
export const buildApp = (mode: string, dist: string) =>
  execFileSync(
    "node_modules/.bin/vite",
    ["build", "--mode", mode, "--outDir", dist, "--emptyOutDir", "--logLevel", "warn"],
    { env: { ...process.env, NODE_ENV: "production" } },
  );

/** Builds the app before the journeys, into a folder of this run's own: several runs can go on at once. */
export default function build(project: TestProject): () => void {
  const dist = mkdtempSync(join(tmpdir(), "home-app-"));
  buildApp("journeys", dist);
  project.provide("dist", dist);
  return () => rmSync(dist, { recursive: true });
}
