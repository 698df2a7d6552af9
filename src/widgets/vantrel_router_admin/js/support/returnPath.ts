import type { ScreenPath } from "../../../../runtime/screenPaths";
import { shown } from "../../../../runtime/screens";

/** The screen of a setup that was shown last, if any. A setup keeps no history, so Back has to be told the way. */
export const setupScreenBefore = (): ScreenPath | undefined =>
  shown.last !== "" && shown.last.startsWith("vantrel_nodes_setup/") ? shown.last : undefined;
