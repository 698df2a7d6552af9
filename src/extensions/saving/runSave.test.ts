/*
 * Runs `runSave` on a fake clock with hand-made writes. The first test holds a write open to watch
 * the spinner and the patience setting, and the second feeds in failures and read-backs to check
 * the outcome, the search for the router and the message.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { vrex } from "../../corvex-lib/corvex-vrex";
import { Failure } from "../../vrex-js/failure";
import { runSave } from "./runSave";
import { saveSpinners } from "./saveSpinners";

/**
 * Undefined when no wait dialog is showing, which is how the tests check that the spinner has
 * gone.
 */
const spinner = () => document.querySelector(".waitDialog.showing h2")?.textContent;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ["info", "error"] as const) vi.spyOn(console, level).mockImplementation(() => {});
});
afterEach(() => vi.useRealTimers());

const restarting = "Restarting your Wi-Fi...This could take up to a minute";
const configuring = "Configuring Guest Access...This could take up to a minute";

it.each([
  ["networks", restarting, restarting, 25_000],
  ["guestAccess", configuring, restarting, 10_000],
] as const)(
  "%s: the spinner says what happens, and ends with the save",
  async (what, first, later, patience) => {
    // Replaced by the promise's resolver once `save` is called, so the test decides when the write
    // ends.
    let end = () => {};
    const save = () => new Promise<void>((resolve) => (end = resolve));
    const saving = runSave({ save, readBack: vi.fn() }, { spinner: saveSpinners[what] });
    // Only `networks` brings a patience of its own, 25 seconds. The guest access save leaves the
    // option at 10 seconds.
    expect([spinner(), vrex.getOptions().timeoutDelayWirelessCheck]).toEqual([first, patience]);
    // The moment at which a `laterTitle` replaces the title. `networks` has none and keeps its
    // text.
    await vi.advanceTimersByTimeAsync(10_000);
    expect(spinner()).toBe(later);
    end();
    expect(await saving).toMatchObject({ outcome: "saved", message: "" });
    // The earlier patience must be back after the save.
    expect([spinner(), vrex.getOptions().timeoutDelayWirelessCheck]).toEqual([undefined, 10_000]);
  },
);

const lost = new Failure("lost");

it.each<[string, Error, (boolean | Failure)[], string, isSearched: boolean]>([
  [
    "cut off after the answer",
    new Failure("interrupted", { result: "failed_to_reconnect_to_router" }),
    [],
    "saved",
    false,
  ],
  ["refused", new Failure("refused", { result: "ErrorInvalidSSID" }), [], "refused", false],
  ["broken by a fault of ours", new TypeError("a fault"), [], "refused", false],
  ["lost, and on the router", lost, [true], "saved", false],
  ["lost, and not on the router", lost, [false], "refused", false],
  ["lost, and on the router once that is found", lost, [lost, lost, true], "saved", true],
  ["lost with its router", lost, [], "unknown", true],
])("a write that is %s", async (_, failure, reads, outcome, isSearched) => {
  const readBack = async () => {
    // Each read takes the next entry, and a used-up list means a router that stays out of reach.
    // With two losses and then true, the third read settles the save after two pauses of 3
    // seconds.
    const answer = reads.shift() ?? lost;
    if (answer instanceof Failure) throw answer;
    return answer;
  };
  const findRouter = vi.fn();
  const saving = runSave({ save: () => Promise.reject(failure), readBack }, { findRouter });
  // Longer than the 90 seconds for which a read-back is repeated by default, so that the search
  // for a lost router ends too.
  await vi.advanceTimersByTimeAsync(100_000);
  const result = await saving;
  expect([result.outcome, findRouter.mock.calls.length > 0, spinner()]).toEqual([
    outcome,
    isSearched,
    undefined,
  ]);
  expect(result.message.includes("has not been saved")).toBe(outcome === "refused");
  expect(result.message.includes("can't tell")).toBe(outcome === "unknown");
});
