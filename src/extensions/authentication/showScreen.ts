import { navigateUnchecked } from "../../runtime/navigate";
import type { Authentication } from "./authentication";

/**
 * While the internet connection is being mended, the dashboard has to wait: it opens when that is over. A setup that has
 * begun meanwhile keeps the screen.
 */
export function showScreen(
  { sandbox }: Authentication,
  path: string,
  options: Record<string, unknown> = {},
): boolean {
  if (sandbox.connectivity.isSetup) return false;
  const context = sandbox.connectivity.iceMachine?.context;
  if (context?.["currentState"] === "offline") {
    context["finishToHome"] = true;
    return false;
  }
  navigateUnchecked(path, options);
  return true;
}
