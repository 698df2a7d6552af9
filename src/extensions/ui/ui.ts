import type { Application } from "../../runtime/application";
import type { HeaderShrink, ShrinkOptions } from "./headerShrink";
import type { PullOptions } from "./pullToRefresh";
import type { Refresh, RefreshOptions } from "./refresh";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    ui: typeof ui;
  }
}

let loading: Promise<typeof import("./aids")> | undefined;
const aids = () => {
  loading ??= import("./aids");
  return loading;
};

/** Aids for lists and headers. Their code comes with the first screen that uses one. */
const ui = {
  /** Pulling a list down from its top reads it anew. */
  pullToRefresh: {
    init: async (options: PullOptions): Promise<void> => (await aids()).pullToRefresh.init(options),
    enable: async (): Promise<void> => (await loading)?.pullToRefresh.enable(),
    disable: async (): Promise<void> => (await loading)?.pullToRefresh.disable(),
  },
  horizontalScrolling: {
    init: async (options: { $el: HTMLElement }): Promise<void> =>
      (await aids()).horizontalScrolling.init(options),
  },
  /** Brings the screen's refresh button to life. */
  refresh: async (options: RefreshOptions): Promise<Refresh> => {
    const refresh = new (await aids()).Refresh();
    refresh.init(options);
    return refresh;
  },
  headerShrink: async (view: { readonly el: HTMLElement }, options?: ShrinkOptions): Promise<HeaderShrink> =>
    new (await aids()).HeaderShrink(view, options),
};

export const uiAids = {
  initialize(app: Application): void {
    app.sandbox.ui = ui;
  },
};
