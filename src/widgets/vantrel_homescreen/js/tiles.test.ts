/*
 * Checks tileList by the length and the ends of its result. The seven fixed tiles grow to nine
 * when both the node and the cloud condition hold; a native dashboard overrides these and leaves
 * one.
 */
import { expect, test } from "vitest";
import { tileList } from "./tiles";

test.each([
  { home: "a single router at home", count: 7, first: "vantrel_wireless", last: "vantrel_external_storage" },
  { home: "a mesh by account", isNodesRouter: true, isCloud: true, count: 9, first: "vantrel_router_admin" },
  { home: "behind a host with its own dashboard", isCloud: true, hasNativeDashboard: true, count: 1 },
])("$home has $count tiles", ({ count, first = "vantrel_wireless", last, ...home }) => {
  // The row's own conditions come last, so they replace the false defaults.
  const tiles = tileList({ isNodesRouter: false, isCloud: false, hasNativeDashboard: false, ...home });
  expect(tiles).toHaveLength(count);
  expect(tiles[0]).toBe(first);
  if (last) expect(tiles.at(-1)).toBe(last);
});
