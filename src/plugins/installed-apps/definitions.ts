export interface InstalledAppsPlugin {
  /** By the name of an Android package; undefined where the phone cannot tell. */
  isInstalled(name: string): Promise<boolean | undefined>;
}
