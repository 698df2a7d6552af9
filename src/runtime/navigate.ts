import { globalEvent } from "./globalEvent";
import type { OptionsArgument, ScreenPath } from "./screenPaths";
import type { NavigationOptions } from "./screens";

declare module "./globalEvent" {
  interface GlobalEvents {
    navigate: [path: string, options?: NavigationOptions | undefined];
  }
}

/** Opens a screen. The compiler checks the path and the options against the widget's `screens.ts`. */
export function navigate<Path extends ScreenPath>(path: Path, ...options: OptionsArgument<Path>): void {
  navigateUnchecked(path, ...(options as [NavigationOptions?]));
}

/** For a path that is only known at run time: from storage, the native host, a push message or an element. */
export function navigateUnchecked(path: string, ...options: [options?: NavigationOptions | undefined]): void {
  globalEvent.emit("navigate", path, ...options);
}
