import type { Family } from "../src/corvex-lib/corvex-vrex/actionFamilies";

// Stands in for the client's lazy table in unit tests: an `import()` takes real time, which virtual time does not
// wait for.
const modules = import.meta.glob<Family>("./actions/**/*.ts", {
  base: "../src/corvex-lib/corvex-vrex",
  import: "actions",
  eager: true,
});

export const families = Object.fromEntries(
  Object.entries(modules).map(([file, family]) => [file, async () => family]),
);
