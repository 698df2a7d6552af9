import { followPlugin, hasPlugin, pluginOr } from "../shell";
import type { KeyboardEvent } from "./definitions";
import { webKeyboard } from "./web";

export type * from "./definitions";

const service = "KeyboardPlugin";

export const keyboardPlugin = pluginOr(service, webKeyboard);

/** Each time the keyboard has gone up or down. */
export function followKeyboard(onChange: (event: KeyboardEvent) => void): void {
  if (hasPlugin(service)) followPlugin(service, "listen", onChange);
}
