/** The picture that the shell shows until the app can be seen. */
export interface SplashScreenPlugin {
  hide(): Promise<void>;
}
