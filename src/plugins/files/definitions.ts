/** Texts in the app's folder outside of the app, from where a computer can take them. */
export interface FilesPlugin {
  /** Creates the file, or replaces what is in it. */
  write(name: string, text: string): Promise<void>;
  /** The whole folder as a zip archive, in Base64 */
  zip(): Promise<string>;
}
