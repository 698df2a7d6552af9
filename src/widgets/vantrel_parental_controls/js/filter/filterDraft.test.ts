/*
 * Checks the app's own presets, taken with no lists from a router, and the editing rules of
 * `FilterDraft`: what a change of preset remembers, when a draft counts as edited, and how the
 * malicious IDs move as one. Nothing is drawn or sent, so no app has to be started.
 */
import { expect, test } from "vitest";
import { categories } from "./categories";
import { FilterDraft } from "./filterDraft";
import { type Preset, presetsWith } from "./presets";

const [off, child, preTeen, teen, adult] = presetsWith([]) as [Preset, Preset, Preset, Preset, Preset];
const malicious = [82, 94, 95, 74, 75, 79, 78, 92];

test("each preset blocks what the next older one does, and only categories that have a row", () => {
  const ids = categories.flatMap((group) => group.categories.map(({ categoryID }) => categoryID));
  expect(new Set([...ids, ...malicious, 90]).size).toBe(79);
  const lists = [off, adult, teen, preTeen, child].map((preset) => preset.urlBlockedCategoryIDs);
  // From the second length on, the eight malicious IDs are included: Adult 0 + 8, Teen 13 + 8,
  // Pre-Teen 24 + 8, Child 36 + 8.
  expect(lists.map((list) => list.length)).toEqual([0, 8, 21, 32, 44]);
  for (const [index, list] of lists.entries()) {
    expect(lists[index + 1] ?? [...ids, ...malicious]).toEqual(expect.arrayContaining([...list]));
  }
});

test("a preset keeps its changes while another is looked at, and drops them when it is selected again", () => {
  const draft = new FilterDraft("default description", []);
  draft.select(child);
  draft.setBlocked([33], true);
  // Child is neither the saved preset nor remembered yet, so its own list returns, without 33.
  draft.select(child);
  expect(draft.blocks(33)).toBe(false);

  draft.setBlocked([33], true);
  draft.select(teen);
  expect(draft.blocks(33)).toBe(false);
  draft.select(child);
  expect(draft.blocks(33)).toBe(true);
  draft.select(off);
  expect(draft.hasEdits).toBe(false);
});

test("the saved preset keeps the device's own list, and its order is no edit", () => {
  const draft = new FilterDraft("Teen", [33, 1]);
  draft.select(teen);
  draft.select(adult);
  draft.select(teen);
  draft.setBlocked([33], false);
  expect(draft.hasEdits).toBe(true);
  // 33 returns at the end: the draft holds [1, 33], the saved list [33, 1].
  draft.setBlocked([33], true);
  expect([draft.urlBlockedCategoryIDs, draft.hasEdits]).toEqual([[1, 33], false]);
});

test.each([
  [
    [1, 82],
    [1, ...malicious],
  ],
  [[1, 94, 95], [1]],
])("the malicious sites in %j follow their first number", (held, shown) => {
  expect(new FilterDraft("Teen", held).urlBlockedCategoryIDs).toEqual(shown);
});
