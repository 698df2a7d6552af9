/*
 * Runs a loader over one made-up widget and looks at which paths reach the shared screen manager,
 * and when. The manager outlives a test, so it is cleared after each.
 */
import { afterEach, expect, test, vi } from "vitest";
import { device } from "./device";
import { applicationSandbox } from "./sandbox";
import { manager, type ViewListEntry } from "./screens";
import { WidgetLoader } from "./widgets";

const view = { viewType: "page" } as ViewListEntry;

afterEach(() => manager.clear());

test("a widget's later views come with the first of them, once, and its default view has two names", async () => {
  const laterViews = vi.fn(async () => ({ default: { second: view, third: view } }));
  const definition = { viewList: { defaultView: "first", views: { first: view } }, laterViews };
  const modules = { "../widgets/example/main.ts": async () => ({ default: definition }) };
  const loader = new WidgetLoader(modules, applicationSandbox(device));

  await loader.loadScreen("example", "example");
  expect(laterViews).not.toHaveBeenCalled();
  expect(manager.get("example/first")).toBe(manager.get("example"));

  // Both calls find their path absent and may each fetch the later views; registering skips paths
  // that exist, so neither replaces the other's entries.
  await Promise.all([
    loader.loadScreen("example", "example/second"),
    loader.loadScreen("example", "example/third"),
  ]);
  const second = manager.get("example/second");
  // The path is registered by now, so this call must leave its entry the same object.
  await loader.loadScreen("example", "example/second");
  expect([...manager.keys()].sort()).toEqual(["example", "example/first", "example/second", "example/third"]);
  expect(manager.get("example/second")).toBe(second);
});
