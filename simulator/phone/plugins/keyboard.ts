import type { Phone } from "../phone";
import { type Plugin, Subscription } from "../plugin";

export const keyboard = (phone: Phone): Plugin => ({
  show: () => phone.focus(true),
  hide: () => phone.moveKeyboard(0),
  hideAccessoryBar: () => undefined,
  disableScroll: () => undefined,
  /** Each height that the keyboard takes; 0 when it is down. */
  listen: new Subscription((answer) => phone.events.on("keyboard", (height) => answer({ height }))),
});
