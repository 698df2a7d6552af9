export interface AppExitPlugin {
  /** Leaves the app. */
  exitApp(): Promise<void>;
}
