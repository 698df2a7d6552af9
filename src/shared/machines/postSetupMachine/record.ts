import * as v from "valibot";
import { local } from "../../../runtime/store";
import type { SetupContext } from "../setup/context";
import { setupKeys } from "../setup/keys";

const text = v.optional(v.string());

/** Parsing drops the fields that are not named here, among them the node's PIN. */
const Child = v.object({
  deviceID: text,
  macAddress: text,
  deviceName: text,
  deviceLocation: text,
  model: v.optional(v.object({ modelNumber: text, hardwareVersion: text })),
});

const PostSetup = v.object({
  waitingChildren: v.array(Child),
  expectedRouterCount: v.optional(v.number()),
  finishedAt: v.number(),
  serialNumber: text,
});

/** The list of nodes draws a child only when it has an `onboardingStatus`. */
export type WaitingChild = v.InferOutput<typeof Child> & { isWaiting: true; onboardingStatus: string };

/** The app restarts at the end of a setup. */
export function keepWaitingChildren({
  waitingChildren = [],
  expectedRouterCount,
  parent,
}: SetupContext): void {
  local.set(
    setupKeys.postSetup,
    v.parse(PostSetup, {
      waitingChildren,
      expectedRouterCount,
      finishedAt: Date.now(),
      serialNumber: parent?.serialNumber,
    }),
  );
}

export const readWaitingChildren = () => local.read(setupKeys.postSetup, PostSetup);
