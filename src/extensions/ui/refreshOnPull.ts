import { reportFailure } from "../../runtime/failures";
import type { View } from "../../runtime/mvc/view";

/** Lets the user pull the screen's content down to refresh it. Call it at every opening: all screens share one gesture. */
export function refreshOnPull(screen: View, onRefresh: () => Promise<unknown>): void {
  const content = screen.$(".content");
  if (!content) return;
  screen.sandbox.ui.pullToRefresh
    .init({ content, onRefresh })
    .catch((error) => reportFailure("pull-to-refresh could not be loaded", error));
}
