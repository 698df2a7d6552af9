/*
 * Checks the state machine through small machines, each described by a table of states and an
 * object with its context, actions, guards and requests. Tests send events or advance fake time,
 * then compare the lines written by actions and followers, the context, or the state reached.
 * Delays and requests run on fake timers, so every test starts with them installed, and machines
 * that wait for promises need the asynchronous way of advancing.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { type MachineHandle, machineHandle } from "./machine";

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** Writes down what a machine does. */
function diary() {
  const lines: string[] = [];
  // Gives an action that writes a fixed line; `void` drops the new length that `push` returns.
  const note = (line: string) => () => void lines.push(line);
  // Following writes a line at once for the current state, so the expected lists begin with it,
  // before any event is sent.
  const follow = <Context>(machine: MachineHandle<Context>) =>
    machine.follow(({ currentState }) => lines.push(`rests in ${currentState}`));
  return { lines, note, follow };
}

it("handles one event at a time, runs exit, row and entry actions in order, and then announces", () => {
  const { lines, note, follow } = diary();
  const machine = machineHandle(
    {
      id: "door",
      initial: "closed",
      states: {
        closed: { exit: ["unlatch"], on: { OPEN: { target: "open", actions: ["push"] } } },
        open: { entry: ["greet"], on: { CLOSE: { target: "closed" } } },
      },
    },
    {
      context: {},
      actions: {
        unlatch: (_context, _data, door) => {
          lines.push("unlatch");
          // Sent in the middle of the move to `open`, this event has to wait until that move is
          // complete and announced. Handled at once it would find no row in `closed`, and the door
          // would end up open.
          door.send("CLOSE");
        },
        push: note("push"),
        greet: note("greet"),
      },
    },
  );
  follow(machine);
  machine.send("OPEN");
  expect(lines).toEqual(["rests in closed", "unlatch", "push", "greet", "rests in open", "rests in closed"]);
});

it("passes through states by the fields written on the way, and announces only where it rests", () => {
  const { lines, note, follow } = diary();
  // UP writes floor 1, and entering `between` sets `isMoving`. The guards then see floor 1:
  // `isSecond` fails and `isFirst` holds, so the lift goes to `first` although `hum` raises the
  // floor to 2 on the way.
  const context = { floor: 0, isMoving: false };
  const machine = machineHandle(
    {
      id: "lift",
      initial: "ground",
      states: {
        ground: { on: { UP: { target: "between", set: { floor: 1 } } } },
        between: {
          set: { isMoving: true },
          entry: ["hum"],
          always: [
            { target: "second", guard: "isSecond" },
            { target: "first", guard: "isFirst" },
          ],
        },
        first: { entry: ["arrive"] },
        second: {},
      },
    },
    {
      context,
      actions: {
        // Too late for the guards, which have decided already.
        hum: (lift) => {
          lift.floor = 2;
          lines.push("hum");
        },
        arrive: note("arrive"),
      },
      guards: {
        // Asking for `isMoving` too proves that the state's own `set` is written before its guards
        // are asked.
        isFirst: ({ floor, isMoving }) => isMoving && floor === 1,
        isSecond: ({ floor, isMoving }) => isMoving && floor === 2,
      },
    },
  );
  follow(machine);
  machine.send("UP");
  expect(lines).toEqual(["rests in ground", "hum", "arrive", "rests in first"]);
  // The machine works on the very object it was given, not on a copy. Other tests rely on this
  // when they change the context from outside.
  expect(machine.context).toBe(context);
  // A guard asked from outside reads the context as it is now, with the floor 2 that `hum` left.
  expect(machine.guard("isSecond")).toBe(true);
});

it("takes the first row whose guard holds; an event that nothing takes is announced and changes nothing", () => {
  const { lines, follow } = diary();
  const context = { coins: 1, sold: [] as string[] };
  const machine = machineHandle(
    {
      id: "kiosk",
      initial: "idle",
      states: {
        idle: { on: { BUY: [{ target: "sold", guard: "isPaid" }, { actions: ["complain"] }] } },
        sold: { entry: ["hand over"] },
      },
      on: { RESET: { target: "idle", set: { coins: 0, sold: [] } } },
    },
    {
      context,
      actions: {
        complain: () => void lines.push("complain"),
        "hand over": ({ sold }) => void sold.push("tea"),
      },
      guards: { isPaid: ({ coins }) => coins >= 2 },
    },
  );
  follow(machine);
  // One coin is too few, so the second row is taken. It has no target: the machine complains,
  // stays in `idle` and announces that state again.
  machine.send("BUY");
  // No row takes this event, so it only adds another announcement of `idle`.
  machine.send("SING");
  context.coins = 2;
  machine.send("BUY");
  machine.send("RESET");
  // Leaves out the line that following wrote at the start.
  expect(lines.slice(1)).toEqual([
    "complain",
    "rests in idle",
    "rests in idle",
    "rests in sold",
    "rests in idle",
  ]);
  // The context now holds the list that the first reset gave it. If that were the array in the
  // table itself, this push would change the table, and the next reset would bring the thing back.
  context.sold.push("a thing that the next reset must not bring back");
  machine.send("RESET");
  expect(context).toEqual({ coins: 0, sold: [] });
});

it("ends a delay with its state, and starts it anew when the state is entered again", async () => {
  const machine = machineHandle(
    {
      id: "timer",
      initial: "waiting",
      states: {
        waiting: { after: { 1000: { target: "over" } }, on: { AGAIN: { target: "waiting" } } },
        over: {},
        stopped: {},
      },
      on: { STOP: { target: "stopped" } },
    },
    { context: {} },
  );
  await vi.advanceTimersByTimeAsync(700);
  // Entering `waiting` again restarts its 1000 ms. After 700 + 700 ms the first delay would have
  // ended, but the new one still has 300 ms to go.
  machine.send("AGAIN");
  await vi.advanceTimersByTimeAsync(700);
  expect(machine.currentState).toBe("waiting");
  machine.send("STOP");
  // Far longer than the 300 ms that were left, so a delay that outlived its state would show as
  // `over`.
  await vi.advanceTimersByTimeAsync(5000);
  expect(machine.currentState).toBe("stopped");
});

it.each([
  { name: "an answer", settle: "resolve", leaves: false, says: "got 5", state: "happy" },
  { name: "a failure", settle: "reject", leaves: false, says: "got 5", state: "sad" },
  { name: "an answer that comes too late", settle: "resolve", leaves: true, says: undefined, state: "away" },
  { name: "a failure that comes too late", settle: "reject", leaves: true, says: undefined, state: "away" },
] as const)("takes $name of a state's request", async ({ settle, leaves, says, state }) => {
  const lines: string[] = [];
  const asked = vi.fn();
  const machine = machineHandle(
    {
      id: "asking",
      initial: "idle",
      states: {
        idle: { on: { ASK: { target: "asking" } } },
        asking: {
          entry: ["prepare"],
          request: "question",
          done: { target: "happy", actions: ["hear"] },
          failed: { target: "sad", actions: ["hear"] },
          on: { LEAVE: { target: "away" } },
        },
        happy: {},
        sad: {},
        away: {},
      },
    },
    {
      context: { isReady: false },
      actions: {
        prepare: (context) => {
          // The request has to see this as true, which proves that entry actions run before the
          // request is made.
          context.isReady = true;
        },
        // Both rows use this action, so the data is the answer in one case and the reason of the
        // failure in the other.
        hear: (_context, data) => void lines.push(`got ${data}`),
      },
      requests: {
        question: ({ isReady }, data) => {
          asked(isReady, data);
          // Settles after 1000 ms, while the test may leave at 500 ms, so a late result meets a
          // machine that is already in `away`.
          return new Promise((resolve, reject) =>
            setTimeout(() => (settle === "resolve" ? resolve(5) : reject(5)), 1000),
          );
        },
      },
    },
  );
  machine.send("ASK", "why");
  await vi.advanceTimersByTimeAsync(500);
  // The data sent with the event is handed on to the request of the state it leads to, and the
  // request is made once.
  expect(asked).toHaveBeenCalledExactlyOnceWith(true, "why");
  if (leaves) machine.send("LEAVE");
  await vi.advanceTimersByTimeAsync(1000);
  expect(lines).toEqual(says ? [says] : []);
  expect(machine.currentState).toBe(state);
});

it("goes on after a part that throws, and after a failed request that has no row", async () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  // Throws directly as an action or a guard, but inside the async `ask` it becomes a rejected
  // promise.
  const broken = () => {
    throw new Error("broken");
  };
  const machine = machineHandle(
    {
      id: "tough",
      initial: "asking",
      states: {
        asking: {
          entry: ["act"],
          request: "ask",
          on: { NEXT: [{ target: "wrong", guard: "test" }, { target: "right" }] },
        },
        wrong: {},
        right: {},
      },
    },
    {
      context: {},
      actions: { act: broken },
      guards: { test: broken },
      requests: { ask: async () => broken() },
    },
  );
  // Lets the request's rejection arrive while the machine is still in `asking`, where no `failed`
  // row takes it.
  await vi.advanceTimersByTimeAsync(10);
  machine.send("NEXT");
  // A guard that throws counts as one that does not hold, so the next row is taken.
  expect(machine.currentState).toBe("right");
  // The action, the request and the guard all fail, yet exactly two entries are expected.
  expect(log).toHaveBeenCalledTimes(2);
});

it("says and does nothing any more once it is stopped", async () => {
  const { lines, follow } = diary();
  const machine = machineHandle(
    { id: "done", initial: "done", states: { done: { after: { 10: { target: "never" } } }, never: {} } },
    { context: {} },
  );
  follow(machine);
  machine.stop();
  // A running machine would announce its state even for an unknown event, so the single line shows
  // that it is silent. The 100 ms that follow do the same for the delay of 10 ms.
  machine.send("ANYTHING");
  await vi.advanceTimersByTimeAsync(100);
  expect(lines).toEqual(["rests in done"]);
});

it("runs the entry actions of its first state, which may already send it on", () => {
  // The entry action runs before `machineHandle` returns, when this constant has no value yet, so
  // it must use the machine passed as its third argument.
  const machine = machineHandle(
    {
      id: "eager",
      initial: "start",
      states: { start: { entry: ["go"], on: { GO: { target: "gone" } } }, gone: {} },
    },
    { context: {}, actions: { go: (_context, _data, self) => self.send("GO") } },
  );
  expect(machine.currentState).toBe("gone");
});
