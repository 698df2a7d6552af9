/*
 * Checks that a translated child name loses the invisible isolates around its number before it is
 * stored.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { type Device, deviceManager } from "../../../corvex-lib/device-manager";
import { useTable } from "../../../runtime/text/translate";
import type { SetupContext } from "../setup/context";
import { parts } from "./parts";

test("a node's Arabic name goes to the router without direction marks", () => {
  useTable((english) => (english === "Child node {0}" ? "عقدة فرعية \u2068{0}\u2069" : undefined));
  onTestFinished(() => useTable());
  // Two nodes less the router give 1, so the child's name is chosen and not the router's.
  vi.spyOn(deviceManager.nodes, "getAll").mockReturnValue([{}, {}] as Device[]);
  const context = { device: { isChild: true } } as SetupContext;
  parts.actions.autosetLocation(context);
  expect(context.device.deviceLocation).toBe("عقدة فرعية 1");
});
