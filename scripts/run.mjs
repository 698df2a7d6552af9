// The way into every command: brings what is missing on a fresh clone, then runs it.
import { execFileSync, spawnSync } from "node:child_process";
import { existsSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { fileURLToPath } from "node:url";

/**
 * Each name is also that of a module in `commands/`, so a new command needs both.
 */
const commands = ["start", "test", "build", "bench", "screenshots", "texts", "format"];
const [, , command, ...args] = process.argv;
const root = dirname(dirname(fileURLToPath(import.meta.url)));
// The commands use paths relative to the root, and so work from any folder.
process.chdir(root);

if (!commands.includes(command)) {
  console.error(`Usage: npm run <${commands.join("|")}>`);
  process.exit(2);
}
// Comes before the import below, since some commands load packages such as Vite at their first
// line.
installPackages();
if (["test", "bench", "screenshots"].includes(command)) process.env.CHROMIUM = findChromium();
const { run } = await import(`./commands/${command}.mjs`);
// Some commands return nothing, which counts as success.
process.exitCode = (await run(args)) ?? 0;

function installPackages() {
  const installed = "node_modules/.package-lock.json";
  // npm writes this file when it installs. If `package-lock.json` has changed since, its time is
  // later and the packages are installed again.
  const isCurrent =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync("package-lock.json").mtimeMs;
  if (isCurrent) return;
  console.log("Installing packages…");
  execFileSync("npm", ["ci", "--no-audit", "--no-fund", "--loglevel=error"], { stdio: "inherit" });
}

/** The system's Chromium, else Debian's. */
function findChromium() {
  // `which` prints nothing for an unknown name, so the first one with a path wins, and `CHROMIUM`
  // goes before the usual names.
  const find = () =>
    [process.env.CHROMIUM, "chromium", "chromium-browser", "google-chrome"]
      .filter(Boolean)
      .map((name) => spawnSync("which", [name], { encoding: "utf8" }).stdout.trim())
      .find(Boolean);
  const present = find();
  if (present) return present;
  console.log("Installing Chromium…");
  // Root needs no `sudo`, and a small container may not have it.
  const asRoot = process.getuid?.() === 0 ? [] : ["sudo"];
  for (const step of [
    ["update", "-qq"],
    ["install", "-y", "-qq", "chromium"],
  ]) {
    const [program, ...rest] = [...asRoot, "apt-get", ...step];
    spawnSync(program, rest, {
      stdio: ["ignore", "ignore", "inherit"],
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    });
  }
  // The steps above do not report failure, so only a second search tells whether they worked.
  const installed = find();
  if (installed) return installed;
  console.error("Chromium is needed for this command. Install it, or set CHROMIUM to its path.");
  process.exit(1);
}
