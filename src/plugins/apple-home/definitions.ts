/** The iPhone's HomeKit framework. A Home is known by its name; a user's only Home needs none. */
export interface AppleHomePlugin {
  /** Asks the user for the permission. Comes before any other call about Homes. */
  init(): Promise<"allowed" | "denied">;
  getListOfHomeManagerHomes(): Promise<string[] | undefined>;
  /** Rejects for a Home without a hub. */
  supportsAddingNetworkRouter(home?: string): Promise<void>;
  /**
   * Adds the router under the system's overlay. The failure's message holds "cancelError" when the user cancelled,
   * and "restartError" when a restart of the router's HomeKit service may help.
   */
  configureRouter(payload: string, token: string, home?: string): Promise<void>;
  openHomeApp(): Promise<void>;
  /** The plugin writes its diagnostics to these until `disableLogging`. */
  enableLogging(log: (line: string) => void, logError: (line: string) => void): void;
  disableLogging(): Promise<void>;
  atLeastOneHomeExists(): Promise<boolean>;
  addDefaultHomeWithCompletion(home: string): Promise<void>;
  hasHomekitAuthorization(): Promise<boolean>;
}
