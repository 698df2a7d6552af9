/*
 * Runs the project's checks as child processes and boils them down to one exit code, 0 if all is
 * well. The arguments are split at the first option: with paths, `runSome` lets Vitest write
 * straight to the terminal; without, `runAll` collects each tool's output and adds up a total.
 * `tool` resolves with the exit code even when a check fails, so one failure does not keep the
 * others from running.
 */
import { spawn } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, relative } from "node:path";
import { collectTexts } from "../texts.mjs";

const configs = { unit: "vitest.config.ts", journeys: "e2e/vitest.config.ts" };

/**
 * Without paths: types, lint, unit tests and journeys. With paths: only the tests in these files and folders.
 * Everything from the first option on goes to Vitest: `npm test -- e2e/wifi -t guests`.
 */
export async function run(args) {
  const firstOption = args.findIndex((arg) => arg.startsWith("-"));
  const options = firstOption < 0 ? [] : args.slice(firstOption);
  // `relative` turns `./e2e/wifi` into `e2e/wifi`, the form whose beginning `runSome` looks at to
  // choose a configuration.
  const paths = args.slice(0, args.length - options.length).map((path) => relative(".", path));
  return paths.length > 0 ? runSome(paths, options) : runAll(options);
}

async function runSome(paths, options) {
  let isGood = true;
  for (const [name, config] of Object.entries(configs)) {
    const own = paths.filter((path) => path.startsWith("e2e") === (name === "journeys"));
    // Without a path Vitest would run everything in this configuration.
    if (own.length === 0) continue;
    const { code } = await tool("vitest", ["run", "--config", config, ...own, ...options], "inherit");
    isGood &&= code === 0;
  }
  return isGood ? 0 : 1;
}

/** Types, lint and texts count as one check each; the tests as many as they are. */
async function runAll(options) {
  const folder = mkdtempSync(join(tmpdir(), "home-tests-"));
  const total = { passed: 0, failed: 0 };
  const count = (name, isGood, output = "") => {
    total[isGood ? "passed" : "failed"]++;
    console.log(`${isGood ? "✓" : "✗"} ${name}`);
    if (!isGood) console.log(output);
  };
  const suite = async (name) => {
    const report = join(folder, `${name}.json`);
    const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
    const { code, output } = await tool("vitest", [
      "run",
      "--config",
      configs[name],
      ...reporters,
      ...options,
    ]);
    console.log(output.trim());
    try {
      const { numPassedTests, numTotalTests } = JSON.parse(readFileSync(report, "utf8"));
      total.passed += numPassedTests;
      // Of 10 tests with 8 passed, 2 count as failed. If all 10 passed but Vitest still ended with
      // an error, that counts as 1, so the total cannot look good.
      total.failed += Math.max(numTotalTests - numPassedTests, code === 0 ? 0 : 1);
    } catch {
      // A report that is missing or unreadable becomes one failed check.
      count(name, false, "the tests did not run");
    }
  };

  // A developer's run renews the translation table; CI checks that it was committed.
  if (process.env.CI) {
    const { isCurrent } = collectTexts({ check: true });
    count("texts", isCurrent, "The translation table is behind the code: run `npm run texts` and commit it.");
  } else if (!collectTexts().isCurrent) {
    console.log("The translation table was renewed: commit src/locales/langDB.json.");
  }
  // These three share the time, and each prints its result only when it is complete. The journeys
  // start after them.
  const [types, lint] = await Promise.all([
    tool("tsc", ["--project", "."]),
    tool("biome", ["check", "."]),
    suite("unit"),
  ]);
  count("types", types.code === 0, types.output);
  count("lint", lint.code === 0, lint.output);
  await suite("journeys");

  rmSync(folder, { recursive: true });
  console.log(`\n${total.passed} passed, ${total.failed} failed`);
  return total.failed === 0 ? 0 : 1;
}

function tool(name, args, stdio = "pipe") {
  return new Promise((resolve) => {
    const child = spawn(join("node_modules", ".bin", name), args, {
      stdio,
      env: { ...process.env, NO_COLOR: "1", VITE_CONFIG_NATIVE_IGNORE_WARNING: "true" },
    });
    let output = "";
    // With "inherit" the child has no streams here, hence the `?.`, and `output` stays empty.
    for (const stream of [child.stdout, child.stderr]) stream?.on("data", (part) => (output += part));
    // "close" comes after the streams have ended, "exit" may come before: the output would lack
    // its end.
    child.on("close", (code) => resolve({ code, output }));
  });
}
