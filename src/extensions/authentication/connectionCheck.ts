import type { Sandbox } from "../../runtime/sandbox";
import { failureOf } from "../../vrex-js/failure";

/** Limits how often the password is sent while the connection keeps failing. */
const mostRuns = 3;
/** Milliseconds without an answer after which the connection is looked into: a dead line often swallows requests. */
const patience = 8000;

/** Has the way to the internet looked into, behind the screens. It must not compete with the first reads. */
export function checkConnection({ connectivity }: Sandbox): void {
  void connectivity.loadIceMachine().then(({ service }) => service.send("START"));
}

async function watched<T>(sandbox: Sandbox, work: Promise<T>): Promise<T> {
  const timer = setTimeout(() => checkConnection(sandbox), patience);
  try {
    return await work;
  } finally {
    clearTimeout(timer);
  }
}

/**
 * Does something that needs the connection. When it was the connection that failed, that is looked into and the
 * work is done anew once it stands again, for as long as `mayRepeat` says so. A refusal is final.
 */
export async function overConnection<T>(
  sandbox: Sandbox,
  work: () => Promise<T>,
  mayRepeat: () => boolean,
): Promise<T> {
  const { connectivity } = sandbox;
  const wasInSetup = connectivity.isSetup;
  // A setup that has begun meanwhile keeps the screen.
  const goesOn = () => mayRepeat() && (wasInSetup || !connectivity.isSetup);
  for (let run = 1; ; run++) {
    try {
      return await watched(sandbox, work());
    } catch (failure) {
      if (failureOf(failure).kind !== "lost") throw failure;
      const machine = await connectivity.loadIceMachine();
      const finished = new Promise((resolve) => machine.event.once("finished", resolve));
      machine.service.send("START");
      if (run === mostRuns || !goesOn()) throw failure;
      await finished;
      if (!goesOn()) throw failure;
    }
  }
}
