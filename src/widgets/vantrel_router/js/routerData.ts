import { globalEvent } from "../../../runtime/globalEvent";

/** Reads what the screens show of the router anew, after a long absence. */
export async function readRouterData(): Promise<void> {
  globalEvent.emit("refreshCache");
}
