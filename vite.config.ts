import { defineConfig } from "vite";
import { icons } from "./scripts/vite/icons.ts";
import { locales } from "./scripts/vite/locales.ts";
import { simulatedHome } from "./simulator/vite.ts";

const startFamilies = new RegExp(
  `corvex-vrex/actions/(${[
    "core|devicelist|diagnostics|firewall|firmwareupdate|guestnetwork|homekit|locale|lvvp|macfilter",
    "networkconnections|networksecurity|ownednetwork|parentalcontrol|powertable|qos|router|routerleds",
    "wirelessap|wirelessscheduler|nodes/(diagnostics|healthcheck|networkconnections|setup|smartmode)",
  ].join("|")})\\.ts`,
);

/** The numbering plans weigh 40 KB: whatever imports them stays out of the shared files. */
const phoneNumbers = /libphonenumber-js|\/phoneNumber(?:Form)?\.(?:ts|css)/;

/** Only homes that sense motion need its code. Every cloud sign-in needs its settings. */
const motion = /extensions\/motion\/(?!motionSettings)|sharedMotion|vantrel_monitoring/;

export default defineConfig({
  base: "./",
  build: {
    // Safari knows class fields since 15, but for one corner case of theirs the compiler would write all of them in
    // old style until 16: a slow phone then needs a quarter longer to its dashboard.
    target: ["chrome100", "safari16"],
    cssTarget: ["chrome100", "safari15.4"],
    modulePreload: { polyfill: false },
    rolldownOptions: {
      output: {
        // What several screens share comes in a few pieces. Left alone the bundler makes a file for each set of
        // users, and a slow phone spends more time on fetching fifty files than on running them.
        codeSplitting: {
          groups: [
            { name: "app", tags: ["$initial"], priority: 4 },
            { name: "icons", test: /icon:/, minShareCount: 2, priority: 3 },
            // The schemas of the answers that every start reads. Any other family is a file of its own.
            { name: "schemas", test: startFamilies, priority: 3 },
            // With all that it needs, and nothing that it does without
            { name: "dashboard", test: /vantrel_homescreen\/main|authentication\/automatic/, priority: 2 },
            {
              name: "models",
              test: (id) => /\/src\/(?:extensions\/models|corvex-lib)\//.test(id) && !phoneNumbers.test(id),
              minShareCount: 2,
              priority: 1,
            },
            { name: "luxon", test: /node_modules\/luxon\//, priority: 1 },
            {
              name: "common",
              test: (id) => !phoneNumbers.test(id) && !motion.test(id),
              minShareCount: 2,
              priority: 0,
            },
          ],
        },
      },
    },
  },
  plugins: [icons(), locales(), simulatedHome()],
});
