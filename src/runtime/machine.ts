import { assign, createActor, createMachine, fromPromise } from "xstate";
import { Emitter } from "./emitter";
import { reportFailure } from "./failures";

/** One transition. Of several, the first whose guard holds is taken. */
export interface Row<Context, State, Action, Guard> {
  /** Without a target the machine stays where it is. */
  target?: State;
  guard?: Guard;
  /** A guard on fields of the context. `true` and `false` ask whether a field is set. */
  when?: { [Name in keyof Context]?: Context[Name] | boolean };
  /** Fields that the context gets at once, so that the guards of a state passed through see them */
  set?: Partial<Context>;
  /** Run when the machine has come to rest, in the order in which they were passed */
  actions?: readonly Action[];
}

type Rows<Context, State, Action, Guard> =
  Row<Context, State, Action, Guard> | readonly Row<Context, State, Action, Guard>[];

interface StateTable<Context, State, Event extends string, Action, Guard, Request> {
  set?: Partial<Context>;
  entry?: readonly Action[];
  /** Emitted with the context on the handle's `event`, after the entry actions */
  emit?: string;
  exit?: readonly Action[];
  on?: { [Name in Event]?: Rows<Context, State, Action, Guard> };
  /** By the milliseconds spent here */
  after?: Record<number, Rows<Context, State, Action, Guard>>;
  /** Taken without any event */
  always?: Rows<Context, State, Action, Guard>;
  /** Starts when the machine has come to rest here. Its answer is dropped once the state is left. */
  request?: Request;
  done?: Rows<Context, State, Action, Guard>;
  failed?: Rows<Context, State, Action, Guard>;
}

/** A machine as a plain table. Its `Parts` implement the actions, guards and requests that it names. */
export interface MachineTable<Context, State extends string, Event extends string, Action, Guard, Request> {
  id: string;
  initial: NoInfer<State>;
  states: Record<
    State,
    StateTable<
      NoInfer<Context>,
      NoInfer<State>,
      NoInfer<Event>,
      NoInfer<Action>,
      NoInfer<Guard>,
      NoInfer<Request>
    >
  >;
  /** Taken in every state that does not take the event itself */
  on?: NoInfer<{ [Name in Event]?: Rows<Context, State, Action, Guard> }>;
}

/** The table for a record of parts: `TableOf<Context, State, Event, typeof parts>` */
export type TableOf<Context, State extends string, Event extends string, Given> = MachineTable<
  Context,
  State,
  Event,
  NamesOf<Given, "actions">,
  NamesOf<Given, "guards">,
  NamesOf<Given, "requests">
>;
type NamesOf<Given, Kind extends string> =
  Given extends Record<Kind, infer Named> ? keyof Named & string : never;

/** `data` came with the event: whatever was sent, or a request's answer or failure. */
export type Part<Context, Event extends string, Result> = (
  context: Context,
  // biome-ignore lint/suspicious/noExplicitAny: every event brings its own
  data: any,
  machine: MachineHandle<Context, Event>,
) => Result;

/** What the names in a table do: `const parts = { actions, guards, requests } satisfies Parts<Context, Event>` */
export interface Parts<
  Context,
  Event extends string,
  Action extends string = string,
  Guard extends string = string,
  Request extends string = string,
> {
  actions?: Record<Action, Part<Context, Event, void>>;
  guards?: Record<Guard, Part<Context, Event, boolean>>;
  requests?: Record<Request, Part<Context, Event, Promise<unknown>>>;
}

export interface MachineParts<
  Context,
  Event extends string,
  Action extends string,
  Guard extends string,
  Request extends string,
> extends Parts<Context, Event, Action, Guard, Request> {
  /** One mutable record, written by the parts and by the machine's owner. */
  context: Context;
  /** For a machine whose emitter has listeners before its table is loaded */
  event?: Emitter;
}

/** What a machine announces, and a screen gets as its `machine`. */
export interface MachineTransition<Context = unknown, Event extends string = string> {
  id: string;
  currentState: string;
  /** False when the event left the machine where it was */
  isEntered: boolean;
  context: Context;
  event: Emitter;
  service: MachineHandle<Context, Event>;
}

export interface MachineHandle<Context = unknown, Event extends string = string> {
  readonly context: Context;
  /** What the machine itself emits, such as `finished` and `error` */
  readonly event: Emitter;
  /** The current state */
  readonly currentState: string;
  send(event: Event, data?: unknown): void;
  /** Whether the present state takes the event. A screen hides a control whose event would be dropped. */
  can(event: Event): boolean;
  guard(name: string): boolean;
  /** Calls the listener with the current state at once, then after every event, even if the state is unchanged. */
  follow(listener: (transition: MachineTransition<Context, Event>) => void): () => void;
  stop(): void;
}

/** Starts a machine. All flows of the app run on this, so they share its rules. */
export function machineHandle<
  Context extends object,
  State extends string,
  Action extends string,
  Guard extends string,
  Request extends string,
  Event extends string = string,
>(
  table: MachineTable<Context, State, Event, Action, Guard, Request>,
  parts: MachineParts<Context, NoInfer<Event>, Action, Guard, Request>,
): MachineHandle<Context, Event> {
  const { context } = parts;
  const listeners = new Emitter<{ transition: [MachineTransition<Context, Event>] }>();
  /** Actions queued until the machine has reached a stable state */
  const waiting: (() => void)[] = [];
  let hasEntered = false;

  /** A part that throws must not end the machine. */
  function attempt<Result>(name: string, part: () => Result): Result | undefined {
    try {
      return part();
    } catch (error) {
      reportFailure(`"${name}" of ${table.id} failed`, error);
      return undefined;
    }
  }

  const holds = (name: string, data?: unknown): boolean =>
    attempt(name, () => parts.guards?.[name as Guard](context, data, handle)) ?? false;

  const matches = (fields: object = {}): boolean =>
    Object.entries(fields).every(([name, wanted]) => {
      const value = context[name as keyof Context];
      return typeof wanted === "boolean" ? Boolean(value) === wanted : value === wanted;
    });

  const actor = createActor(
    engineTable(table as unknown as PlainTable, {
      write: (fields) => Object.assign(context, structuredClone(fields)),
      act: (name, data) =>
        waiting.push(() => attempt(name, () => parts.actions?.[name as Action](context, data, handle))),
      enter: (emit) => {
        hasEntered = true;
        if (emit) waiting.push(() => handle.event.emit(emit, context));
      },
      holds,
      matches,
      ask: async (name, data) => parts.requests?.[name as Request](context, data, handle),
    }),
  );

  const transition = (isEntered: boolean): MachineTransition<Context, Event> => {
    const { event, currentState } = handle;
    return { id: table.id, currentState, isEntered, context, event, service: handle };
  };

  const handle: MachineHandle<Context, Event> = {
    context,
    event: parts.event ?? new Emitter(),
    get currentState() {
      return String(actor.getSnapshot().value);
    },
    send(event, data) {
      if (actor.getSnapshot().status === "active") actor.send({ type: event, data });
    },
    can(event) {
      const { on } = table.states[handle.currentState as State];
      const rows = [on?.[event] ?? [], table.on?.[event] ?? []].flat() as Row<
        Context,
        State,
        Action,
        Guard
      >[];
      return rows.some(({ guard, when }) => matches(when) && (guard === undefined || holds(guard)));
    },
    guard: (name) => holds(name),
    follow(listener) {
      listener(transition(true));
      return listeners.on("transition", listener);
    },
    stop() {
      actor.stop();
      listeners.off("transition");
    },
  };

  actor.subscribe(() => {
    const isEntered = hasEntered;
    hasEntered = false;
    for (const action of waiting.splice(0)) action();
    listeners.emit("transition", transition(isEntered));
  });
  actor.start();
  return handle;
}

type PlainRows = Rows<object, string, string, string>;
type PlainTable = MachineTable<object, string, string, string, string, string>;

/** The callbacks by which XState runs the names in a table. */
interface Names {
  write(fields: object): void;
  act(name: string, data: unknown): void;
  enter(emit: string | undefined): void;
  holds(name: string, data: unknown): boolean;
  matches(fields: object | undefined): boolean;
  ask(name: string, data: unknown): Promise<unknown>;
}

/** An XState event: one that was sent, or the end of a request. */
interface Sent {
  data?: unknown;
  output?: unknown;
  error?: unknown;
}
const dataOf = ({ data, output, error }: Sent): unknown => data ?? output ?? error;

/** Translates the table into an XState configuration. */
function engineTable(table: PlainTable, names: Names) {
  const write = (fields?: object) => (fields ? [atOnce(() => names.write(fields))] : []);
  const act = (actions: readonly string[] = []) =>
    actions.map((name) => atOnce((data) => names.act(name, data)));

  const rows = (given: PlainRows = []) =>
    [given].flat().map(({ target, guard, when, set, actions }) => ({
      ...(target === undefined ? {} : { target: `#${idOf(target)}`, reenter: true }),
      guard: ({ event }: { event: Sent }) =>
        names.matches(when) && (guard === undefined || names.holds(guard, dataOf(event))),
      actions: [...write(set), ...act(actions)],
    }));
  const allRows = (given: Partial<Record<string, PlainRows>> = {}) =>
    Object.fromEntries(Object.entries(given).map(([name, row]) => [name, rows(row)]));

  const request = (name: string) =>
    fromPromise(async ({ input, signal }) => {
      // The entry actions come first, and may leave the state again.
      await Promise.resolve();
      return signal.aborted ? undefined : names.ask(name, input);
    });

  const states = Object.entries(table.states).map(([name, state]) => [
    name,
    {
      id: idOf(name),
      entry: [...write(state.set), ...act(state.entry), atOnce(() => names.enter(state.emit))],
      exit: act(state.exit),
      on: allRows(state.on),
      after: allRows(state.after),
      always: rows(state.always),
      ...(state.request && {
        invoke: {
          src: request(state.request),
          input: ({ event }: { event: Sent }) => dataOf(event),
          onDone: rows(state.done),
          // Without a row of its own a failure changes nothing; the engine would end the machine.
          onError: rows(state.failed ?? {}),
        },
      }),
    },
  ]);

  const { id, initial, on } = table;
  const words = { id, initial, on: allRows(on), states: Object.fromEntries(states) };
  return createMachine(words as Parameters<typeof createMachine>[0]);
}

/** The prefix avoids a clash between a state and a machine of the same name. */
const idOf = (state: string) => `in ${state}`;

/** Runs during the transition, so that later guards see its effect; XState defers ordinary actions. */
const atOnce = (work: (data: unknown) => void) =>
  assign(({ event }) => {
    work(dataOf(event as Sent));
    return {};
  });
