import { expect, test, vi } from "vitest";
import { setup } from "../../corvex-lib/corvex-util/logging";
import { getCurrentTraces } from "./traces";

test("traces tell what was kept under their key, without secrets, and only once", () => {
  const logged = vi.spyOn(console, "warn").mockImplementation(() => {});
  const key = "[ setupHelper ] ";
  setup(key, true)("warn", "joining", { ssid: "Home", password: "sail-away" });
  setup("[ other ] ", true)("warn", "elsewhere");
  setup(key)("warn", "not kept");
  const traces = getCurrentTraces(key, { step: 3 });
  expect(traces).toMatch(/^joining {"ssid":"Home","password":"x+"}\nCurrent Traces {"step":3,"stack":"Error/);
  expect(getCurrentTraces(key)).toMatch(/^Current Traces/);
  expect(logged).toHaveBeenCalledWith("[ setupHelper ] not kept");
});
