export interface ClipboardPlugin {
  /** Rejects when the text could not be copied. */
  copy(text: string): Promise<void>;
}
