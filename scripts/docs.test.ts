// @vitest-environment node
import { readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { orders } from "../simulator/orders";
import { scenes } from "../simulator/scenes";
import { World } from "../simulator/world";

// The names come from the code, so a new one fails here until its page has it in backticks. The
// failure lists those that are missing.
test.each([
  ["order", "simulator/README.md", () => Object.keys(orders)],
  ["scene", "simulator/README.md", () => Object.keys(scenes)],
  ["plugin", "docs/native-shell.md", pluginsOfBothPhones],
])("every %s is named in %s", (_, file, names) => {
  const page = readFileSync(file, "utf8");
  expect(names().filter((name) => !page.includes(`\`${name}\``))).toEqual([]);
});

/**
 * A new `World` has one phone's plugins; the scene changes the second world in place to get the
 * other's.
 */
function pluginsOfBothPhones(): string[] {
  const [android, iPhone] = [new World(), new World()];
  scenes.iPhone(iPhone);
  return [...android.phone.services, ...iPhone.phone.services];
}
