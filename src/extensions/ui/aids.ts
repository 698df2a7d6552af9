/** What `sandbox.ui` loads with the first screen that needs it. */

import { HorizontalScrolling } from "./horizontalScrolling";
import { PullToRefresh } from "./pullToRefresh";

export { HeaderShrink } from "./headerShrink";
export const pullToRefresh = new PullToRefresh();
export const horizontalScrolling = new HorizontalScrolling();
