import type { KeyboardPlugin } from "./definitions";

const nothing = async () => {};

/** A browser looks after its keyboard itself. */
export const webKeyboard: KeyboardPlugin = {
  show: nothing,
  hide: nothing,
  hideAccessoryBar: nothing,
  disableScroll: nothing,
};
