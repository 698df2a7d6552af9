import type { ClipboardPlugin } from "./definitions";

/** A browser copies on secure pages only. */
export const webClipboard: ClipboardPlugin = { copy: async (text) => navigator.clipboard.writeText(text) };
