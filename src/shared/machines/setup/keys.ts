/** What a setup leaves behind for a later run of the app */
export const setupKeys = {
  /** Local storage: how far it has come. Reports include it. */
  progress: "setup",
  /** Secure store: its credentials and the new Wi-Fi */
  secrets: "setupSecrets",
  /** Local storage: the children that had joined but were not listed yet when it ended */
  postSetup: "postSetup",
} as const;
