/*
 * Creates the connection-check machine on demand and lets callers wait for a check to end. Both
 * functions read the same ConnectivityState. The wait uses the machine that sandbox.connectivity
 * already holds; without one, only the credentials are looked at.
 */
import { vrex } from "../../corvex-lib/corvex-vrex";
import type { IceMachine } from "../../shared/machines/iceMachine";
import { setupMachine } from "../../shared/machines/setupMachine";
import { Failure } from "../../vrex-js/failure";
import type { ConnectivityState } from "./state";

/** Loads and creates the internet-connection machine. */
export async function loadIceMachine(state: ConnectivityState): Promise<IceMachine> {
  const { createIceMachine } = await import("../../shared/machines/iceMachine");
  // Read only now: a setup may have begun or ended during the load.
  const { sandbox, credentials, isSetup } = state;
  const machine = createIceMachine(sandbox, {
    device: { ...vrex.cache.deviceInfo },
    credentials: credentials.record,
  });
  const { loggedIn } = sandbox.connectivity;
  // A loggedIn of false is stored as undefined, so the context never holds false here.
  Object.assign(machine.context, { isSetup, isLoggedIn: loggedIn || undefined });
  return machine;
}

/** Rejects without usable credentials. For a signed-in user it checks the connection first. */
export async function checkConnectivity({ sandbox, credentials, isSetup }: ConnectivityState): Promise<void> {
  const { iceMachine, loggedIn } = sandbox.connectivity;
  const isSettingUp =
    isSetup || setupMachine.guard("shouldResume") || setupMachine.context.legacyRouterSetupOnly;
  if (!isSettingUp && iceMachine && loggedIn) {
    // The listener must be in place before START is sent: a machine that finishes at once would
    // otherwise leave the await pending forever.
    const isOver = new Promise((resolve) => iceMachine.event.once("finished", resolve));
    iceMachine.service.send("START");
    await isOver;
  }
  // Read after the check, so a sign-in kind stored meanwhile counts. The result of the check
  // itself is not looked at.
  if (credentials.record.loginType) return;
  const data = { kind: "refused", error: "checkConnectivity - no credentials" };
  sandbox.nativeCommunicationsManager.sendInfoToNative({ type: "error", key: "checkConnectivity", data });
  throw new Failure("refused", { error: data.error });
}
