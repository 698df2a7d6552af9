/*
 * Looks for child nodes, joins them one at a time and sorts each result into joined, failed or
 * unsupported. A child that joined leaves for `setLocation` to get its name, and
 * `afterSetLocation` brings the loop back here while children are pending. `hasRetried` allows one
 * retry per child or search: the first error offers a restart of the router, the second gives up
 * on it.
 */
import type { Steps } from "../table";

/**
 * Has to stand before the unconditional `failed` in a list. With `resumeAt` "childName", a
 * restored setup takes the last valid child as its device and goes on with its name. `hasRetried`
 * is cleared because `setLocationError` reads the same flag and would otherwise give up on the
 * name at its first error.
 */
export const joined = {
  when: { hasJoined: true },
  target: "setLocation",
  set: { hasRetried: false, resumeAt: "childName" },
  actions: ["noteJoined"],
} as const;
/**
 * Clears `hasRetried` so that the next child gets a retry of its own.
 */
const failed = { target: "nextChild", set: { hasRetried: false }, actions: ["noteFailed"] } as const;
/**
 * Records no failed child, since none was found to blame.
 */
const foundNone = { target: "success", set: { hasFailedOnboarding: true } } as const;
/**
 * Goes to `success` instead of `nextChild`, so the children still pending are not tried; `success`
 * empties their list.
 */
const giveUp = { target: "success", actions: ["noteFailed"] } as const;

/** The screen has asked for a restart of the router, which takes minutes. */
export const onceRestarted = (returnTo: "findChildren" | "setupChildren" | "joinOne") =>
  ({ target: "waitForRestart", set: { hasRetried: true, returnTo } }) as const;

/** Children join one by one. */
export const children = {
  findChildren: {
    entry: ["runChildScan"],
    on: {
      FINISHED: [
        { guard: "hasPendingChildren", target: "setupChildren", set: { hasRetried: false } },
        // The phone may be in another room than the nodes. The parent looks as well; if it cannot, none was found.
        {
          when: { isEnabled: true },
          guard: "hasParentRadio",
          target: "findChildren",
          set: { isEnabled: false, hasRetried: true },
        },
        foundNone,
      ],
      ERROR: [
        { ...foundNone, when: { hasRetried: true } },
        { when: { isEnabled: true }, target: "checkBluetooth" },
        { target: "vrexScanError" },
      ],
      BACK: foundNone,
    },
  },
  vrexScanError: { on: { TRYAGAIN: onceRestarted("findChildren"), BACK: foundNone } },

  nextChild: { always: [{ guard: "hasNextChild", target: "setupChildren" }, { target: "success" }] },
  setupChildren: {
    set: { isChild: true, resumeAt: "children" },
    entry: ["takeNextChild"],
    request: "joinChildIfItFits",
    done: [
      { guard: "isUnknownToParent", target: "findChildren" },
      { guard: "isFalse", target: "nextChild", set: { hasRetried: false }, actions: ["noteUnsupported"] },
    ],
    failed,
    on: {
      FINISHED: [joined, failed],
      ERROR: [{ ...failed, when: { hasRetried: true } }, { target: "setupChildrenError" }],
    },
  },
  setupChildrenError: {
    on: {
      TRYAGAIN: onceRestarted("setupChildren"),
      BACK: giveUp,
    },
  },

  addChild: { on: { SETUPCHILD: { target: "joinOne" }, DONE: { target: "success" } } },
  joinOne: {
    entry: ["runGuidedJoin"],
    on: {
      FINISHED: [joined, { ...foundNone, guard: "hasNoDevice" }, failed],
      ERROR: [{ ...failed, when: { hasRetried: true } }, { target: "setupChildError" }],
      BACK: { target: "addChild" },
    },
  },
  setupChildError: { on: { TRYAGAIN: onceRestarted("joinOne"), BACK: giveUp } },

  waitForRestart: {
    request: "waitForRestart",
    done: [
      { when: { returnTo: "setupChildren" }, target: "setupChildren" },
      { when: { returnTo: "joinOne" }, target: "joinOne" },
      { target: "findChildren" },
    ],
  },
} satisfies Steps;
