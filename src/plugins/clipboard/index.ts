import { callPlugin, hasPlugin } from "../shell";
import type { ClipboardPlugin } from "./definitions";
import { webClipboard } from "./web";

export type * from "./definitions";

const service = "ClipboardPlugin";

export const clipboard: ClipboardPlugin = {
  copy: (text) => (hasPlugin(service) ? callPlugin(service, "copy", text) : webClipboard.copy(text)),
};
