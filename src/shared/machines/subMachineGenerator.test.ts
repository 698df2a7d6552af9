/*
 * Runs a small child machine under a mocked parent and checks what is copied between their
 * contexts and which event the parent receives. Fake timers let the test pass the delay before the
 * child starts.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { machineHandle } from "../../runtime/machine";
import { subMachineGenerator } from "./subMachineGenerator";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * `region` is set on the way and `mode` differs from the parent's, so both directions of copying
 * can be seen. The endings fall back to `idle`, which allows another run.
 */
const createChild = () =>
  machineHandle(
    {
      id: "child",
      initial: "idle",
      states: {
        idle: { on: { START: { target: "asking" } } },
        asking: {
          set: { region: "Europe" },
          on: { finished: { target: "finished" }, error: { target: "error" }, back: { target: "back" } },
        },
        finished: { emit: "finished", always: { target: "idle" } },
        error: { emit: "error", always: { target: "idle" } },
        back: { emit: "back", always: { target: "idle" } },
      },
    },
    { context: { region: "", mode: "own" } },
  );

it.each([
  { ending: "finished", event: "FINISHED", context: { mode: "parent's", region: "Europe" } },
  { ending: "error", event: "ERROR", context: { mode: "parent's", region: "Europe" } },
  { ending: "back", event: "BACK", context: { mode: "parent's" } },
])("hands a child's $ending to the parent once", ({ ending, event, context }) => {
  const child = createChild();
  const parent = { send: vi.fn(), context: { mode: "parent's" } };
  subMachineGenerator(child, parent, parent.context);
  // The child may not move before the 10 ms are over.
  expect(child.currentState).toBe("idle");
  vi.advanceTimersByTime(10);
  child.send(ending);

  // A second run, started directly, ends in an error. Were the subscriptions still in place, the
  // parent would receive an extra "ERROR".
  child.send("START");
  child.send("error");
  expect(parent.send.mock.calls).toEqual([[event]]);
  expect(parent.context).toEqual(context);
});
