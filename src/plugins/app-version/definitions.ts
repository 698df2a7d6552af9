export interface AppVersionPlugin {
  /** The app's version and build number, as in "1.2.3.123456". */
  text(): string;
}
