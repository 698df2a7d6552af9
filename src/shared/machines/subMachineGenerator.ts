import type { MachineHandle } from "../../runtime/machine";

const results = { finished: "FINISHED", error: "ERROR", back: "BACK" } as const;

/** Lets the caller adjust the child's context before the child starts. */
const startDelay = 10;

/**
 * Runs a child machine for a parent, from one of the parent's entry actions. The context is copied in, and back after
 * `finished` and `error`. Both copies are shallow, so the two share records such as `device`.
 */
export function subMachineGenerator<Event extends string>(
  child: MachineHandle<object, Event | "START">,
  parent: { send(event: (typeof results)[keyof typeof results]): void },
  parentContext: object,
  start: NoInfer<Event> | "START" = "START",
): void {
  Object.assign(child.context, parentContext);
  const subscriptions = Object.entries(results).map(([result, event]) =>
    child.event.on(result, () => {
      for (const unsubscribe of subscriptions) unsubscribe();
      if (result !== "back") Object.assign(parentContext, child.context);
      parent.send(event);
    }),
  );
  setTimeout(() => child.send(start), startDelay);
}
