/*
 * Attaches the shared setup state to a sandbox, together with a resume method that brings an
 * interrupted setup back to a screen. The attachment happens once, so resume stays bound to the
 * first sandbox given. On resume the saved model goes into the session before the events are
 * emitted, and the timer is in place before navigation.
 */
import { globalEvent } from "../../../../runtime/globalEvent";
import { navigateUnchecked } from "../../../../runtime/navigate";
import type { Sandbox } from "../../../../runtime/sandbox";
import { session } from "../../../../runtime/store";
import { ble } from "../../../../shared/bluetooth";
import { mode, stage } from "../../../../shared/constants";
import { setupState, usualModel } from "../../../../shared/setupState";
import { Timer } from "../../../../shared/util";

declare module "../../../../runtime/sandbox" {
  interface Sandbox {
    /** On the setup widget's sandbox, from `setupInit` on */
    state?: typeof setupState & { resume(): void };
  }
}

declare module "../../../../runtime/globalEvent" {
  interface GlobalEvents {
    /** An interrupted setup of a node goes on. */
    nodesSetup: [];
  }
}

/** The seconds that a node is given to connect after the resume point */
const connectTime = { child: 240, parent: 120, least: 0.3 };

let isAttached = false;

export function init(sandbox: Sandbox): void {
  if (isAttached) return;
  isAttached = true;
  // Object.assign returns setupState itself, so changes made through either name are shared.
  sandbox.state = Object.assign(setupState, { resume: () => resume(sandbox) });
}

function resume(sandbox: Sandbox): void {
  const state = setupState.attributes;
  session.set("modelNumber", state.modelNumber || usualModel);
  session.set("imageSuffix", state.imageSuffix ?? "");
  globalEvent.emit("setupStarted");
  globalEvent.emit("nodesSetup");

  const isAtJoin = state.path === "newNodeConnect";
  if (isAtJoin && state.onboarding) session.set("timedResume", "true");
  const target = isAtJoin && !state.onboarding ? "searchNode" : state.path;
  if (state.stage === stage.RESUME || state.mode === mode.SLAVE) {
    const elapsed = (Date.now() - (state.timestamp ?? 0)) / 1000;
    // A child saved 100 seconds ago has 240 - 100 = 140 seconds left. A parent saved 200 seconds
    // ago would have -80 and gets 0.3, as does a state without a timestamp.
    const left = (state.mode === mode.SLAVE ? connectTime.child : connectTime.parent) - elapsed;
    sandbox.tempVars = { timer: new Timer(left > 0 ? left : connectTime.least) };
  }
  if (state.stage === stage.RESUME) navigateUnchecked(`vantrel_nodes_setup/${target}`);
  else ble.navigate();
}
