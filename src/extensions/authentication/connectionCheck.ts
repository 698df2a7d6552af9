import type { Sandbox } from "../../runtime/sandbox";
import { sleep } from "../../runtime/sleep";
import { failureOf } from "../../vrex-js/failure";

/** Limits how often the password is sent while nobody answers. */
const mostRuns = 3;
/** Milliseconds without an answer after which the connection is looked into: a dead line often swallows requests. */
const patience = 8000;
/** Milliseconds between two tries while the cloud answers with failures of its own */
const pause = 5000;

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
 * Does something that a sign-in needs. When it was the connection that failed, that is looked into and the work is done
 * anew once it stands again, for as long as the sign-in is wanted. A refusal is final.
 */
export async function overConnection<T>(
  sandbox: Sandbox,
  loginType: "local" | "cloud",
  work: () => Promise<T>,
): Promise<T> {
  const { connectivity } = sandbox;
  const wasInSetup = connectivity.isSetup;
  // A setup that has begun meanwhile keeps the screen.
  const goesOn = () =>
    connectivity.getCredentials().loginType === loginType && (wasInSetup || !connectivity.isSetup);
  let isCloudIll = false;
  try {
    for (let run = 1; ; run++) {
      try {
        return await watched(sandbox, work());
      } catch (failure) {
        const { kind, status } = failureOf(failure);
        if (kind !== "lost") throw failure;
        const machine = await connectivity.loadIceMachine();
        const finished = new Promise((resolve) => machine.event.once("finished", resolve));
        machine.service.send("START");
        // Whoever answers, if only with a failure of its own, will be well again. A setup tells of it itself.
        isCloudIll ||= Boolean(status) && loginType === "cloud" && !wasInSetup;
        if (!goesOn() || (run >= mostRuns && !isCloudIll)) throw failure;
        if (run >= mostRuns) {
          connectivity.manageAlertView("cloudUnavailable");
          await sleep(pause);
        }
        await finished;
        if (!goesOn()) throw failure;
      }
    }
  } finally {
    connectivity.clearAlertUI("cloudUnavailable");
  }
}
