import { globalEvent } from "../../runtime/globalEvent";

/** The dashboard is shown by then. */
const delay = 1500;

/** Tells, on the dashboard that is about to open, what has become of a node. */
export function announceNode(
  herald: "heralds:successNodeBackOnline" | "heralds:successRemoveNode",
  friendlyName: string,
): void {
  globalEvent.emit("menu:on");
  setTimeout(() => globalEvent.emit(herald, { friendlyName }), delay);
}
