export interface SocialSharingPlugin {
  readonly isPresent: boolean;
  /** Opens the phone's text-message app with the text filled in. Settles when the user is done there. */
  shareViaSMS(message: { message: string; subject: string }): Promise<void>;
}
