/*
 * Compares the sorted paths of rows and declared screens, so a missing, surplus or doubled row
 * fails the test.
 */
import { expect, test } from "vitest";
import { tours } from "./table";

const declared = import.meta.glob<object>("../../src/widgets/*/screens.ts", {
  eager: true,
  import: "default",
});

test("every screen has one row", () => {
  const rows = Object.values(tours).flatMap((tour) => Object.keys(tour.rows));
  expect(rows.sort()).toEqual(Object.values(declared).flatMap(Object.keys).sort());
});
