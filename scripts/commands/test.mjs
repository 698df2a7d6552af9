import { spawn } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { collectTexts } from "../texts.mjs";

/** Types, lint and texts count as one check each; the tests as many as they are. */
export async function run(args) {
  const folder = mkdtempSync(join(tmpdir(), "home-tests-"));
  const total = { passed: 0, failed: 0 };
  const count = (name, isGood, output = "") => {
    total[isGood ? "passed" : "failed"]++;
    console.log(`${isGood ? "✓" : "✗"} ${name}`);
    if (!isGood) console.log(output);
  };
  const suite = async (name, config) => {
    const report = join(folder, `${name}.json`);
    const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
    const { code, output } = await tool("vitest", ["run", "--config", config, ...reporters, ...args]);
    console.log(output.trim());
    try {
      const { numPassedTests, numTotalTests } = JSON.parse(readFileSync(report, "utf8"));
      total.passed += numPassedTests;
      total.failed += Math.max(numTotalTests - numPassedTests, code === 0 ? 0 : 1);
    } catch {
      count(name, false, "the tests did not run");
    }
  };

  const texts = collectTexts({ check: true });
  count(
    "texts",
    texts.isCurrent,
    "The translation table is behind the code: run `npm run texts` and commit it.",
  );
  const [types, lint, build] = await Promise.all([
    tool("tsc", ["--project", "."]),
    tool("biome", ["check", "."]),
    tool("vite", ["build", "--mode", "journeys", "--outDir", "dist-journeys", "--logLevel", "warn"]),
    suite("unit", "vitest.config.ts"),
  ]);
  count("types", types.code === 0, types.output);
  count("lint", lint.code === 0, lint.output);
  count("build", build.code === 0, build.output);
  if (build.code === 0) await suite("journeys", "e2e/vitest.config.ts");

  rmSync(folder, { recursive: true });
  console.log(`\n${total.passed} passed, ${total.failed} failed`);
  return total.failed === 0 ? 0 : 1;
}

function tool(name, args) {
  return new Promise((resolve) => {
    const child = spawn(join("node_modules", ".bin", name), args, {
      env: { ...process.env, FORCE_COLOR: "0", VITE_CONFIG_NATIVE_IGNORE_WARNING: "true" },
    });
    let output = "";
    for (const stream of [child.stdout, child.stderr]) stream.on("data", (part) => (output += part));
    child.on("close", (code) => resolve({ code, output }));
  });
}
