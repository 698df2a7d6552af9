import type { Application } from "../../runtime/application";
import { Lazy } from "../../runtime/lazy";
import type { HeaderShrink, ShrinkOptions } from "./headerShrink";
import type { PullOptions } from "./pullToRefresh";

declare module "../../runtime/sandbox" {
  interface Sandbox {
    ui: typeof ui;
  }
}

const aids = new Lazy(() => import("./aids"));

/** Aids for lists and headers. Their code comes with the first screen that uses one. */
const ui = {
  /** Pulling a list down from its top reads it anew. */
  pullToRefresh: {
    init: (options: PullOptions): Promise<void> =>
      aids.use(({ pullToRefresh }) => pullToRefresh.init(options)),
    enable: (): void => aids.runIfUsed(({ pullToRefresh }) => pullToRefresh.enable()),
    disable: (): void => aids.runIfUsed(({ pullToRefresh }) => pullToRefresh.disable()),
  },
  horizontalScrolling: {
    init: (options: { $el: HTMLElement }): Promise<void> =>
      aids.use(({ horizontalScrolling }) => horizontalScrolling.init(options)),
  },
  headerShrink: (view: { readonly el: HTMLElement }, options?: ShrinkOptions): Promise<HeaderShrink> =>
    aids.use(({ HeaderShrink }) => new HeaderShrink(view, options)),
};

export const uiAids = {
  initialize(app: Application): void {
    app.sandbox.ui = ui;
  },
};
