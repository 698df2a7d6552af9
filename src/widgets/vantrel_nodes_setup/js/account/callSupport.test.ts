/*
 * Opens the support screen directly on phones with different locales. A region with a support line
 * gets its own number to dial, and the other phones get the list of regions.
 */
import { expect, test } from "vitest";
import { orders } from "../../../../../simulator/orders";
import { startApp } from "../../../../../testing/startApp";
import { supportNumbers } from "../../../../shared/supportNumbers";

const screen = "vantrel_nodes_setup/callSupport";

test.each([
  ["en-US", "United States", supportNumbers.US],
  ["en-CA", "Canada", supportNumbers.Canada],
])("a phone set to %s dials the line of its region", async (locale, name, { phones }) => {
  const app = await startApp({ arrange: (world) => orders.phoneHas(world, { locale }), screen });
  await app.sees(`Your region is ${name}`);
  // The last entry is the one that the screen's own lookup picks. An empty list fails the test
  // here.
  const phone = phones.at(-1) ?? expect.unreachable();
  await app.tap(phone.displayNumber);
  expect(JSON.stringify(app.world.phone.browser)).toContain(`a call to ${phone.number}`);
});

// The first locale has no region part, and the second names a region without a support line. Both
// lookups find nothing.
test.each(["en", "en-AQ"])("a phone set to %s is offered the list of regions", async (locale) => {
  const app = await startApp({ arrange: (world) => orders.phoneHas(world, { locale }), screen });
  await app.sees("Give us a call!");
  await app.seesNo("Your region is");
});
