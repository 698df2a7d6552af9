import { defineConfig } from "vite";
import { compileHints } from "./scripts/vite/compileHints.ts";
import { icons } from "./scripts/vite/icons.ts";
import { locales } from "./scripts/vite/locales.ts";
import { sourceMaps } from "./scripts/vite/sourceMaps.ts";
import { simulatedHome } from "./simulator/vite.ts";

/** The schemas of the answers that every start reads. Any other family is a file of its own. */
const startFamilies = new RegExp(
  `corvex-vrex/actions/(${[
    "core|devicelist|diagnostics|firewall|firmwareupdate|guestnetwork|homekit|locale|lvvp|macfilter",
    "networkconnections|networksecurity|ownednetwork|parentalcontrol|powertable|qos|router|routerleds",
    "storage|wirelessap|wirelessscheduler|nodes/(diagnostics|healthcheck|networkconnections|setup|smartmode|storage)",
  ].join("|")})\\.ts`,
);

/**
 * The files that the app needs one after the other. Each takes its modules with all that they import, unless a file
 * before it has them. Left alone the bundler makes a file for each set of users, and a slow phone spends more time on
 * fetching fifty files than on running them.
 */
const stages = {
  dashboard: new RegExp(
    `vantrel_homescreen/main|authentication/automatic\\.ts|corvex-vrex/actionFamilies|${startFamilies.source}`,
  ),
  // From the last known state to the router's own answers
  signedIn:
    /vantrel_homescreen\/js\/live|authentication\/(local|finish)\.ts|connectivity\/tracker|ratings\/bookkeeping|discoveredRouters\/body/,
  cloud: /authentication\/(cloud|networks)\.ts|account\/management\.ts|twoStepVerification\/devices\.ts/,
};

export default defineConfig({
  base: "./",
  build: {
    // Safari knows class fields since 15, but for one corner case of theirs the compiler would write all of them in
    // old style until 16: a slow phone then needs a quarter longer to its dashboard.
    target: ["chrome100", "safari16"],
    cssTarget: ["chrome100", "safari15.4"],
    // The files ship inside the app: a list of what each widget needs would cost the first script 2 KB, and save little.
    modulePreload: false,
    // The notices that it misses are in `public/shared/moreLicenses.md`.
    license: { fileName: "shared/licenses.md" },
    rolldownOptions: {
      // Every family of actions loads by itself, but for those whose schemas another module shares.
      checks: { ineffectiveDynamicImport: false },
      output: {
        // No cache needs hashes either; the list of them would cost as much.
        entryFileNames: "assets/[name].js",
        // Every widget begins with a `main.ts`, which would say nothing in a crash report.
        chunkFileNames: ({ name, facadeModuleId }) =>
          `assets/${facadeModuleId?.match(/widgets\/(\w+)\/main\.ts$/)?.[1] ?? name}.js`,
        assetFileNames: "assets/[name][extname]",
        codeSplitting: {
          groups: [
            { name: "app", tags: ["$initial"] },
            ...Object.entries(stages).map(([name, test]) => ({ name, test })),
          ],
        },
      },
    },
  },
  plugins: [icons(), locales(), compileHints(["dashboard", "signedIn"]), sourceMaps(), simulatedHome()],
});
