export interface Email {
  to?: string;
  subject: string;
  /** Plain text */
  body: string;
  /** Each is "base64:", the file's name, "//" and its content in Base64. */
  attachments?: readonly string[];
}

export interface EmailComposerPlugin {
  readonly isPresent: boolean;
  /** Whether an e-mail account is set up on this phone */
  hasAccount(): Promise<boolean>;
  /** Opens a new e-mail. Settles when the user has sent it or put it away. */
  open(email: Email): Promise<void>;
}
