import { vrex } from "../../corvex-lib/corvex-vrex";
import { setupMachine } from "../../shared/machines/setupMachine";
import type { Connectivity } from "./connectivity";
import type { IceMachine } from "./contract";
import type { Situation } from "./situation";

/** The internet-connection machine that watches over the signed-in user. It comes after the first screen. */
export async function loadIceMachine({ sandbox, credentials, isSetup }: Situation): Promise<IceMachine> {
  const { createIceMachine } = await import("../../shared/machines/iceMachine");
  const machine = createIceMachine(sandbox, {
    eventKey: "iceMachineConnectivity",
    device: { ...vrex.cache.deviceInfo },
    credentials: credentials.record,
    maxRetries: 3,
    internetConnectionRetries: 3,
  });
  if (machine)
    Object.assign(machine.context, { isSetup, isLoggedIn: sandbox.connectivity.loggedIn || undefined });
  return machine;
}

/** Whether the app can sign in with what it has. A signed-in user's connection is looked at first. */
export async function checkConnectivity({ sandbox, credentials, isSetup }: Situation, manager: Connectivity) {
  const { iceMachine, loggedIn } = manager;
  if (!isSetup && !setupMachine.guard("shouldResume") && iceMachine && loggedIn) {
    await new Promise<void>((resolve) => {
      const stops = (["finished", "error"] as const).map((name) =>
        iceMachine.event.once(name, () => {
          for (const stop of stops) stop();
          resolve();
        }),
      );
      iceMachine.service.send("START");
    });
  }
  if (credentials.record.loginType) return;
  const data = { kind: "refused", error: "checkConnectivity - no credentials" };
  sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "error", key: "checkConnectivity", data });
  throw data;
}
