import { splunkExtraData } from "../splunkExtraData";
import { setupMachine } from "./setupMachine";

/** The context of any machine */
type Context = object & {
  setupType?: string | undefined;
  eventKey?: string | undefined;
  isChild?: boolean | undefined;
  totalSetupTimeMinusInteraction?: number | undefined;
};
type Data = { sendResult?: string } & Record<string, unknown>;

/** When each step was reported first and last */
const steps = new Map<string, { first: number; last: number }>();
/** When the stretch that is being timed began */
let startedAt: number | undefined;
/** Seconds */
let total = 0;

const secondsSince = (time: number) => (Date.now() - time) / 1000;

/** Nothing for a path that leads through a list. */
const valueAt = (context: unknown, path: string): unknown =>
  path
    .split(".")
    .reduce(
      (value, name) => (Array.isArray(value) ? undefined : (value as Data | undefined)?.[name]),
      context,
    );

function event(context: Context, key: string, data: Data = {}): void {
  const fields = splunkExtraData.map((path) => [path, valueAt(context, path)]).filter(([, value]) => value);
  const name = `Nimbra Setup: ${context.setupType ?? "Unknown"}: ${key}`;
  setupMachine.sandbox.mintReport?.logEvent(name, { ...data, ...Object.fromEntries(fields) });
}

const step =
  (key: string) =>
  (context: Context, data: Data = {}): void => {
    const times = steps.get(key);
    const durations = times && {
      duration: secondsSince(times.last),
      durationRunningTotal: secondsSince(times.first),
    };
    steps.set(key, { first: times?.first ?? Date.now(), last: Date.now() });
    event(context, `${key}: ${data.sendResult ?? (times ? "NEXT" : "START")}`, { ...data, ...durations });
  };

function stopTimer(): void {
  if (startedAt === undefined) return;
  const stretch = secondsSince(startedAt);
  total += stretch;
  startedAt = undefined;
  console.log("SetupTimer: Stop", stretch, total);
}

/** Reports which steps of setup were reached, how they ended and how long they took. */
export const splunkMachineLogging = {
  event,
  logScan: step("Scan"),
  logProvision: step("Provision"),
  logChildConnectionCheck: step("XConnect"),

  /** The machine that monitors a signed-in user's connection reports nothing. */
  logInternetConnectionCheck(context: Context, data?: Data): void {
    if (context.eventKey === "setupTransition") step("InternetConnection")(context, data);
  },

  /** Screens on which the user types stop the timer, so that their time does not count. */
  startTimer(): void {
    if (startedAt !== undefined) return;
    startedAt = Date.now();
    console.log("SetupTimer: Start");
  },
  stopTimer,

  finishTimer(context: Context = {}): void {
    stopTimer();
    context.totalSetupTimeMinusInteraction = total;
    const key = context.isChild ? "Child Setup: FinishTimer" : "Setup: FinishTimer";
    event(context, key, { totalSetupTimeMinusInteraction: total });
    console.log("SetupTimer: Finish", total);
  },
};
