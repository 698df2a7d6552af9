import { afterEach, expect, test, vi } from "vitest";
import { LiveChart } from "./liveChart";
import { chartLevelWithStatistic, readSample } from "./reading";

afterEach(() => vi.useRealTimers());

const legend = ["a", "b", "c"].map((id) => ({
  deviceID: id,
  name: id,
  locationID: `0x0002${id}`,
  color: `color-${id}`,
}));
const near = (id: string, d = 1) => ({ d_id: `0x0002${id.toUpperCase()}`, d, s: 45 });
const flat = [{ id: "no-motion", level: 0, color: "cccccc" }];

test("an intensity has the level of the first bound that holds it", () => {
  expect([0, 1, 19, 19.5, 60, 100, 101, -3, undefined].map(chartLevelWithStatistic)).toEqual([
    0, 1, 1, 2, 4, 7, 0, 0, 0,
  ]);
});

test.each([
  [
    "a located one",
    { d: 1, l: [near("x"), near("b"), near("c", 0)] },
    3,
    true,
    [{ id: "b", level: 3, color: "color-b" }],
    ["b"],
  ],
  [
    "the same with two devices",
    { d: 1, l: [near("b")] },
    2,
    true,
    [{ id: "b", level: 3, color: "33333375" }],
    [],
  ],
  ["one that the home does not confirm", { d: 0, l: [near("b")] }, 3, false, flat, ["b"]],
  ["one at a device that is not shown", { d: 1, l: [near("x")] }, 3, false, flat, []],
  [
    "motion on older firmware",
    { d: 1, s: 100 },
    0,
    true,
    [{ id: "overall", level: 7, color: "33333375" }],
    [],
  ],
  [
    "none on older firmware",
    { d: 0, s: 100 },
    0,
    false,
    [{ id: "overall", level: 0, color: "33333375" }],
    [],
  ],
])("a sample: %s", (_, sample, devices, isMotion, waves, lit) => {
  expect(readSample(sample, legend.slice(0, devices))).toEqual({ isMotion, waves, lit });
});

test("a wave glides to its new height, survives a short stop, and then leaves no frame request", () => {
  vi.useFakeTimers();
  const chart = new LiveChart();
  const show = (level: number, time: number) => {
    chart.show(level < 0 ? [] : [{ id: "a", level, color: "3eabd6" }]);
    vi.advanceTimersByTime(time);
    const heights = [...(chart.el.querySelector("path")?.getAttribute("d") ?? "").matchAll(/,([\d.]+)/g)];
    return Math.max(...heights.map(([, y]) => Math.abs(Number(y) - 85)));
  };
  expect(show(1, 100)).toSatisfy((height: number) => height > 10 && height <= 12);
  expect(show(7, 250)).toSatisfy((height: number) => height > 36 && height <= 48);
  expect(show(7, 300)).toBeGreaterThan(76);

  show(-1, 200);
  show(7, 600);
  expect(vi.getTimerCount()).toBe(1);
  show(-1, 600);
  expect(vi.getTimerCount()).toBe(0);
});
